import type { Check, CheckFields, CheckFilters, CheckSource, CheckStatus } from '../../../shared/api/cek'
import { isCheckType, isPositiveAmount } from '../../../shared/api/rules'
import { inTransaction, statement } from '../../database/db'
import { filterList, readList } from '../../database/lists'
import { insertRow, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import { addDays, isValidCalendarDate, todayLocal } from '../../utils/dateUtils'
import { idOrNull } from '../../utils/fields'
import { createCariTransaction } from '../cari/cariService'
import { getCashAccountById } from '../kasa/cashAccountService'

export interface CheckInput extends CheckFields {
  source_type?: CheckSource | null
  related_sale_id?: number | null
  related_purchase_id?: number | null
}

/** What only the program's own services may tie to a new cheque. */
interface CheckLinks {
  requireDrawer?: boolean
  cari_transaction_id?: number | null
  cash_account_id?: number | null
  category?: string | null
}

/** The cheque details of a sale or purchase that is being edited. */
interface CheckPaymentEdit {
  payment_type?: string | null
  cari_account_id?: number | null
  check_no?: string | null
  check_bank?: string | null
  check_drawer?: string | null
  check_due_date?: string | null
}

const SETTLED_CHECK_STATUSES: readonly CheckStatus[] = ['cleared', 'bounced', 'cancelled']
const MAX_UPCOMING = 10

const SELECT_CHECKS = `
  SELECT checks.*, cari_accounts.name AS cari_account_name
  FROM checks LEFT JOIN cari_accounts ON cari_accounts.id = checks.cari_account_id
  WHERE checks.is_deleted = 0`

export function listChecks({ check_type, status, date_from, date_to }: CheckFilters = {}): Check[] {
  const { conditions, values } = filterList({
    type: [check_type, 'check_type = @type'],
    status: [status, 'status = @status'],
    from: [date_from, 'due_date >= @from'],
    to: [date_to, 'due_date <= @to'],
  })
  return readList<Check>(`${SELECT_CHECKS}${conditions} ORDER BY due_date, checks.id DESC`, values)
}

export function getCheckById(id: number): Check | null {
  return statement<Check>(`${SELECT_CHECKS} AND checks.id = ?`).get(id) ?? null
}

export function requireCheck(id: number): Check {
  const check = getCheckById(id)
  if (!check) throw new Error(t('errCore.cek_not_found'))
  return check
}

/** The pending cheques due from today on, the nearest first. */
export function getUpcomingChecks(days = 7): Check[] {
  const today = todayLocal()
  return statement<Check>(
    `${SELECT_CHECKS} AND status = 'pending' AND due_date BETWEEN ? AND ? ORDER BY due_date, checks.id LIMIT ?`,
  ).all(today, addDays(today, days), MAX_UPCOMING)
}

export function createCheck(input: CheckInput, links: CheckLinks = {}): Check {
  validateCheckFields(input, input.source_type)
  if (links.requireDrawer && !input.drawer?.trim()) throw new Error(t('errCore.cek_drawer_required'))
  if (links.cash_account_id && !getCashAccountById(links.cash_account_id)?.is_active) {
    throw new Error(t('errCore.kasahesap_not_found'))
  }
  const id = insertRow('checks', {
    ...editableColumns(input),
    source_type: input.source_type || 'manual',
    related_sale_id: input.related_sale_id || null,
    related_purchase_id: input.related_purchase_id || null,
    cari_transaction_id: links.cari_transaction_id || null,
    cash_account_id: links.cash_account_id || null,
    category: links.category || null,
  })
  return requireCheck(id)
}

export function updateCheck(id: number, fields: CheckFields): Check {
  const check = requireCheck(id)
  validateCheckFields(fields, check.source_type)
  if (idOrNull(fields.cari_account_id) !== idOrNull(check.cari_account_id)) assertAccountMayChange(check)
  if (fields.amount_kurus !== check.amount_kurus || fields.check_type !== check.check_type) {
    const isManual = !check.source_type || check.source_type === 'manual'
    if (check.status !== 'pending' || !isManual) throw new Error(t('errCore.cek_locked_edit'))
  }
  return inTransaction(() => {
    updateRow('checks', id, editableColumns(fields))
    const isCashBorn = check.source_type === 'income' || check.source_type === 'expense'
    const isNamedLate = !check.cari_account_id && fields.cari_account_id
    if (isCashBorn && isNamedLate && check.status === 'pending') postToAccount(requireCheck(id))
    return requireCheck(id)
  })
}

/**
 * Asked when a sale or purchase paid by cheque is edited. True: its cheque is settled and stays as it is. False: there
 * is no settled cheque, so the edit may replace it. An edit that would change a settled cheque is refused.
 */
export function assertSettledCheckUnchanged(
  checkId: number | null | undefined,
  edit: CheckPaymentEdit,
  totalKurus: number,
  storedCariAccountId: number | null | undefined,
): boolean {
  const check = checkId ? getCheckById(checkId) : null
  if (!check || !SETTLED_CHECK_STATUSES.includes(check.status)) return false
  const sameText = (given: string | null | undefined, stored: string | null) =>
    String(given ?? '').trim() === (stored ?? '').trim()
  const editAccount = idOrNull(edit.cari_account_id)
  const isUnchanged =
    edit.payment_type === 'cek' &&
    check.amount_kurus === totalKurus &&
    (editAccount === idOrNull(check.cari_account_id) || editAccount === idOrNull(storedCariAccountId)) &&
    sameText(edit.check_no, check.check_no) &&
    sameText(edit.check_bank, check.bank_name) &&
    sameText(edit.check_drawer, check.drawer) &&
    (!edit.check_due_date || edit.check_due_date.slice(0, 10) === check.due_date.slice(0, 10))
  if (isUnchanged) return true
  throw new Error(t(check.status === 'cleared' ? 'errCore.cek_cleared_edit_locked' : 'errCore.cek_settled_edit_locked'))
}

function validateCheckFields(fields: CheckFields, source: CheckSource | null | undefined): void {
  const { check_type, amount_kurus, issue_date, due_date } = fields
  if (!isCheckType(check_type)) throw new Error(t('errCore.cek_type_invalid'))
  if (!isPositiveAmount(amount_kurus)) throw new Error(t('errCore.cek_amount_number'))
  if (!isValidCalendarDate(issue_date) || !isValidCalendarDate(due_date))
    throw new Error(t('errCore.cek_dates_invalid'))
  // A sale or purchase brings its own dates, whatever their order.
  const isStrict = source !== 'sale' && source !== 'purchase'
  if (isStrict && due_date < issue_date) throw new Error(t('errCore.cek_due_before_issue'))
}

function assertAccountMayChange(check: Check): void {
  if (check.cari_transaction_id) throw new Error(t('errCore.cek_cari_locked'))
  const isTraded =
    check.source_type === 'sale' ||
    check.source_type === 'purchase' ||
    check.related_sale_id !== null ||
    check.related_purchase_id !== null
  if (isTraded) throw new Error(t('errCore.cek_linked_cari_locked'))
  // Its money has moved or failed to, and nothing would tell the new account of that any more.
  if (check.status === 'cleared' || check.status === 'bounced') throw new Error(t('errCore.cek_settled_cari_locked'))
}

/** Clearing a cash-born cheque tells no account, so one that is named late is told now, as the entry would have done. */
function postToAccount(check: Check): void {
  const movement = createCariTransaction({
    cari_account_id: check.cari_account_id!,
    transaction_type: check.check_type === 'received' ? 'collection' : 'payment',
    amount_kurus: check.amount_kurus,
    description: check.notes,
    transaction_date: check.issue_date,
  })
  statement('UPDATE checks SET cari_transaction_id = ? WHERE id = ?').run(movement.id, check.id)
}

function editableColumns(fields: CheckFields) {
  return {
    check_type: fields.check_type,
    amount_kurus: fields.amount_kurus,
    check_no: fields.check_no || null,
    bank_name: fields.bank_name || null,
    drawer: fields.drawer || null,
    issue_date: fields.issue_date,
    due_date: fields.due_date,
    cari_account_id: fields.cari_account_id || null,
    notes: fields.notes || null,
  } satisfies Record<keyof CheckFields, unknown>
}

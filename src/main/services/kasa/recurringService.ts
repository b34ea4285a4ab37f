import type { Done } from '../../../shared/api/contract'
import type {
  PendingTemplate,
  RecurringGenerateResult,
  RecurringTemplate,
  RecurringTemplateFilters,
  RecurringTemplateInput,
} from '../../../shared/api/kasa'
import { isPositiveAmount } from '../../../shared/api/rules'
import { inTransaction, statement } from '../../database/db'
import { filterList, readList } from '../../database/lists'
import { mergeField, mergeNullable } from '../../database/mergeField'
import { insertRow, markDeleted, timeStamp, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import { requiredText } from '../../utils/fields'
import { getCariAccountById } from '../cari/cariService'
import { getCashAccountById } from './cashAccountService'
import { createCariLinkedCashTransaction, createCashTransaction } from './cashTransactionService'
import { computeDueMonths } from './dueMonths'
import { TRANSACTION_TYPES } from './lists'

/** Incomes and expenses that repeat every month. A template posts nothing until the user confirms its due months. */

/** No cheques: each one has its own number and drawer. */
const PAYMENT_TYPES: readonly string[] = ['cash', 'card', 'transfer', 'other']

type TemplateFields = Pick<
  RecurringTemplate,
  | 'name'
  | 'transaction_type'
  | 'amount_kurus'
  | 'day_of_month'
  | 'category'
  | 'payment_type'
  | 'description'
  | 'cash_account_id'
  | 'cari_account_id'
>

const SELECT_TEMPLATES = `
  SELECT template.*, cari.name AS cari_account_name, account.name AS cash_account_name
  FROM recurring_transactions template
  LEFT JOIN cari_accounts cari ON cari.id = template.cari_account_id
  LEFT JOIN cash_accounts account ON account.id = template.cash_account_id
  WHERE template.is_deleted = 0`

export function listTemplates({ is_active, transaction_type }: RecurringTemplateFilters = {}): RecurringTemplate[] {
  if (transaction_type) assertTransactionType(transaction_type)
  const isActive = is_active === true || is_active === 1 ? 1 : is_active === false || is_active === 0 ? 0 : null
  const { conditions, values } = filterList({
    isActive: [isActive, 'template.is_active = @isActive'],
    type: [transaction_type, 'template.transaction_type = @type'],
  })
  return readList<RecurringTemplate>(
    `${SELECT_TEMPLATES}${conditions} ORDER BY template.day_of_month, template.id`,
    values,
  )
}

export function getTemplateById(id: number): RecurringTemplate | null {
  return statement<RecurringTemplate>(`${SELECT_TEMPLATES} AND template.id = ?`).get(id) ?? null
}

export function createTemplate(data: RecurringTemplateInput): RecurringTemplate {
  const fields = validFields({
    name: data.name,
    transaction_type: data.transaction_type,
    amount_kurus: data.amount_kurus,
    day_of_month: data.day_of_month,
    category: data.category || null,
    payment_type: data.payment_type || null,
    description: data.description || null,
    cash_account_id: Number(data.cash_account_id) || null,
    cari_account_id: Number(data.cari_account_id) || null,
  })
  assertCashAccountUsable(fields.cash_account_id)
  assertCariAccountExists(fields.cari_account_id)
  const isActive = data.is_active === false || data.is_active === 0 ? 0 : 1
  return requireTemplate(insertRow('recurring_transactions', { ...fields, is_active: isActive }))
}

export function updateTemplate(id: number, data: Partial<RecurringTemplateInput>): RecurringTemplate {
  const stored = requireTemplate(id)
  const given = data as Partial<RecurringTemplate>
  const fields = validFields({
    name: data.name ?? stored.name,
    transaction_type: data.transaction_type ?? stored.transaction_type,
    amount_kurus: data.amount_kurus ?? stored.amount_kurus,
    day_of_month: data.day_of_month ?? stored.day_of_month,
    category: mergeNullable(given, stored, 'category'),
    payment_type: mergeNullable(given, stored, 'payment_type'),
    description: mergeNullable(given, stored, 'description'),
    cash_account_id: Number(mergeField(given, stored, 'cash_account_id')) || null,
    cari_account_id: Number(mergeField(given, stored, 'cari_account_id')) || null,
  })
  // An account that was closed since must not keep the other fields from being edited.
  if (fields.cash_account_id !== stored.cash_account_id) assertCashAccountUsable(fields.cash_account_id)
  if (fields.cari_account_id !== stored.cari_account_id) assertCariAccountExists(fields.cari_account_id)
  updateRow('recurring_transactions', id, fields)
  return requireTemplate(id)
}

export function deleteTemplate(id: number): Done {
  requireTemplate(id)
  markDeleted('recurring_transactions', id, { is_active: 0 })
  return { success: true }
}

export function setTemplateActive(id: number, active: boolean): RecurringTemplate {
  requireTemplate(id)
  updateRow('recurring_transactions', id, { is_active: active ? 1 : 0 })
  return requireTemplate(id)
}

export function getPendingTemplates(today?: string): PendingTemplate[] {
  return listTemplates({ is_active: true })
    .map(template => {
      const { dueMonths, truncated } = computeDueMonths(template, today)
      return { ...template, due_months: dueMonths, truncated }
    })
    .filter(template => template.due_months.length > 0)
}

/** Posts every due month of the confirmed templates. One that fails posts none of its months and stops no other. */
export function generateFromTemplates(templateIds: readonly number[], today?: string): RecurringGenerateResult {
  const result: RecurringGenerateResult = { success: true, created: 0, skipped: 0, items: [], errors: [] }
  const ids = new Set(Array.isArray(templateIds) ? templateIds.map(Number).filter(Number.isInteger) : [])
  if (ids.size === 0) return result

  inTransaction(() => {
    for (const id of ids) {
      const template = getTemplateById(id)
      if (!template?.is_active) {
        result.skipped += 1
        continue
      }
      try {
        const items = inTransaction(() => postDueMonths(template, today))
        if (items.length === 0) result.skipped += 1
        result.created += items.length
        result.items.push(...items)
      } catch (error) {
        const message = error instanceof Error ? error.message : String(error)
        result.errors.push({
          template_id: id,
          message: t('recurring.err_generate_failed', { name: template.name, message }),
        })
      }
    }
  })
  return result
}

function postDueMonths(template: RecurringTemplate, today?: string): RecurringGenerateResult['items'] {
  const { dueMonths } = computeDueMonths(template, today)
  const newest = dueMonths.at(-1)
  if (!newest || !claimMonths(template.id, newest.month)) return []
  assertCashAccountUsable(template.cash_account_id)
  return dueMonths.map(({ month, date }) => {
    const entry = {
      transaction_type: template.transaction_type,
      amount_kurus: template.amount_kurus,
      category: template.category,
      payment_type: template.payment_type,
      cash_account_id: template.cash_account_id,
      description: template.description || template.name,
      transaction_date: date,
    }
    const { id } = template.cari_account_id
      ? createCariLinkedCashTransaction({ ...entry, cari_account_id: template.cari_account_id })
      : createCashTransaction(entry)
    return { template_id: template.id, month, cash_transaction_id: id }
  })
}

/** Moves the template's marker before anything is posted, so that a repeated request finds the months taken. */
function claimMonths(id: number, newestMonth: string): boolean {
  const { changes } = statement(`
    UPDATE recurring_transactions SET last_generated_month = @newestMonth, updated_at = @now
    WHERE id = @id AND is_deleted = 0 AND is_active = 1
      AND (last_generated_month IS NULL OR last_generated_month < @newestMonth)`).run({
    id,
    newestMonth,
    now: timeStamp(),
  })
  return changes === 1
}

function requireTemplate(id: number): RecurringTemplate {
  const template = getTemplateById(id)
  if (!template) throw new Error(t('recurring.err_not_found'))
  return template
}

function validFields(fields: TemplateFields): TemplateFields {
  const name = requiredText(fields.name, 'recurring.err_name_required')
  const amountKurus = Number(fields.amount_kurus)
  const dayOfMonth = Number(fields.day_of_month)
  assertTransactionType(fields.transaction_type)
  if (!isPositiveAmount(amountKurus)) throw new Error(t('recurring.err_amount_invalid'))
  if (!Number.isInteger(dayOfMonth) || dayOfMonth < 1 || dayOfMonth > 31)
    throw new Error(t('recurring.err_day_invalid'))
  if (fields.payment_type && !PAYMENT_TYPES.includes(fields.payment_type)) {
    throw new Error(t('recurring.err_payment_type_invalid'))
  }
  return { ...fields, name, amount_kurus: amountKurus, day_of_month: dayOfMonth }
}

function assertTransactionType(type: string): void {
  if (!TRANSACTION_TYPES.includes(type)) throw new Error(t('recurring.err_type_invalid'))
}

function assertCashAccountUsable(id: number | null): void {
  if (id && !getCashAccountById(id)?.is_active) throw new Error(t('recurring.err_cash_account_invalid'))
}

function assertCariAccountExists(id: number | null): void {
  if (id && !getCariAccountById(id)) throw new Error(t('recurring.err_cari_not_found'))
}

import type { CashTransaction } from '../../../../shared/api/kasa'
import type { ParentColumn } from '../../../../shared/api/turizm'
import { sumOf } from '../../../../shared/arithmetic'
import { statement } from '../../../database/db'
import { type TextKey, t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { bulkCancelCashTransactions, renameCashTransaction } from '../../kasa/cashService'
import { writeIncome } from '../../recordMoney/incomes'
import { hasParticipants, IS_LIVE } from './paid'

/**
 * The automatic income: the one cash row that stands for a tour's sold seats, or for what was still open on a record
 * when it was marked as paid. Only its text is ever edited; for the rest it is cancelled and written anew.
 */

export interface IncomeOwner {
  column: ParentColumn
  id: number
  /** What tells its automatic income from its other rows; null where it never has one. */
  autoCategory: string | null
}

interface ExpectedIncome {
  amountKurus: number
  description: string
  /** The account that gets the income's collection. */
  cariId: number | null
  /** Without one, the income stays on its day; a first one is today's. */
  paidDate: string | null
}

export function syncAutoIncome(owner: IncomeOwner, expected: ExpectedIncome): void {
  const rows = listAutoRows(owner)
  const { amountKurus, description, cariId, paidDate } = expected
  // Participants bring their own money.
  if (amountKurus <= 0 || hasParticipants(owner.column, owner.id)) {
    cancel(rows)
    return
  }
  const [oldest] = rows
  const date = paidDate || oldest?.transaction_date || todayLocal()
  const hasSameFigures =
    rows.length === 1 &&
    oldest?.amount_kurus === amountKurus &&
    oldest.transaction_date === date &&
    oldest.related_cari_account_id === cariId &&
    (!cariId || oldest.related_cari_transaction_id)
  if (hasSameFigures) {
    renameCashTransaction(oldest.id, description)
    return
  }
  cancel(rows)
  writeIncome({
    [owner.column]: owner.id,
    category: owner.autoCategory,
    amount_kurus: amountKurus,
    transaction_date: date,
    description,
    cari_account_id: cariId,
    // The user may have moved the money to the bank; a new name must not move it back.
    cash_account_id: oldest?.cash_account_id,
    // An edit can name a cheque on a row, but a new entry that does so leaves the cash book for the cheque register.
    payment_type: oldest?.payment_type === 'cek' ? null : oldest?.payment_type,
  })
}

export function sumAutoIncome(owner: IncomeOwner): number {
  return sumOf(listAutoRows(owner), row => (row.transaction_type === 'income' ? row.amount_kurus : 0))
}

/** Every live row of the owner but its automatic income, expenses too. */
export function countManualRows(owner: IncomeOwner): number {
  const { count } = statement<{ count: number }>(`
    SELECT COUNT(*) AS count FROM cash_transactions cash WHERE ${owner.column} = ? AND ${IS_LIVE}`).get(owner.id)!
  return count - listAutoRows(owner).length
}

/** No live row may be left pointing at a deleted record, and only the automatic income goes without being asked for. */
export function cancelAutoCashForDelete(owner: IncomeOwner, label: TextKey): void {
  const count = countManualRows(owner)
  if (count > 0) throw new Error(t('errTravel.turizmAutoCash_has_manual_cash', { label: t(label), count }))
  cancel(listAutoRows(owner))
}

function listAutoRows(owner: IncomeOwner): CashTransaction[] {
  if (!owner.autoCategory) return []
  return statement<CashTransaction>(`
    SELECT * FROM cash_transactions cash WHERE ${owner.column} = ? AND category = ? AND ${IS_LIVE}
    ORDER BY id`).all(owner.id, owner.autoCategory)
}

function cancel(rows: CashTransaction[]): void {
  bulkCancelCashTransactions(rows.map(row => row.id))
}

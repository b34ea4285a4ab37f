import assert from 'node:assert/strict'
import type {
  CariTransaction,
  CariTransactionFilters,
  CariTransactionInput,
  CariTransactionType,
} from '../../../shared/api/cari'
import { isPositiveAmount } from '../../../shared/api/rules'
import { inTransaction, statement } from '../../database/db'
import { filterList, readList } from '../../database/lists'
import { t } from '../../i18n'
import { endOf, todayLocal } from '../../utils/dateUtils'
import { requireCariAccount } from './balances'
import { findCariTransactionSource } from './owners'
import { absorbAdvanceIntoNewItem, applySettlement, recalculateSettlements, SIDE_BY_SETTLER } from './settlement'

const TRANSACTION_TYPES: readonly CariTransactionType[] = [
  'debt',
  'credit',
  'collection',
  'payment',
  'opening',
  'adjustment',
]

export function listCariTransactions(
  cariAccountId: number,
  { date_from, date_to, status }: CariTransactionFilters = {},
): CariTransaction[] {
  const { conditions, values } = filterList({
    from: [date_from?.slice(0, 10), 'transaction_date >= @from'],
    to: [date_to && endOf(date_to.slice(0, 10)), 'transaction_date < @to'],
    isCancelled: [status === 'active' ? 0 : status === 'cancelled' ? 1 : null, 'is_cancelled = @isCancelled'],
  })
  return readList<CariTransaction>(
    `SELECT * FROM cari_transactions WHERE cari_account_id = @cariAccountId AND is_deleted = 0${conditions}
     ORDER BY transaction_date DESC, id DESC`,
    { ...values, cariAccountId },
  )
}

/**
 * Posts a movement and settles it: a collection or payment closes open items, a new item takes up an advance.
 * `cashTransactionId` is for a credit that stands and falls with a cash row.
 */
export function createCariTransaction(
  input: CariTransactionInput,
  { cashTransactionId = null }: { cashTransactionId?: number | null } = {},
): CariTransaction {
  const account = requireCariAccount(input.cari_account_id)
  const { transaction_type: type } = input
  if (!TRANSACTION_TYPES.includes(type)) throw new Error(t('errCore.cari_movement_type_invalid'))
  const amountKurus = Number(input.amount_kurus)
  if (!isPositiveAmount(amountKurus)) throw new Error(t('errCore.cari_amount_number'))

  return inTransaction(() => {
    const id = insertCariTransaction({
      cariAccountId: account.id,
      type,
      amountKurus,
      description: input.description || null,
      date: input.transaction_date || todayLocal(),
      dueDate: input.due_date || null,
      cashTransactionId,
    })
    const side = SIDE_BY_SETTLER[type]
    const allocations = Array.isArray(input.allocations) ? input.allocations : null
    if (side) applySettlement(account.id, side, amountKurus, allocations)
    else absorbAdvanceIntoNewItem(account.id, type, id, amountKurus)
    return getCariTransaction(id)!
  })
}

/** For movements of one account that follow an edited record to its new date. */
export function moveCariTransactions(
  cariAccountId: number,
  ids: readonly number[],
  { date, description }: { date: string; description: string | null },
): void {
  const move = statement(
    'UPDATE cari_transactions SET transaction_date = ?, description = ?, updated_at = ? WHERE id = ?',
  )
  for (const id of ids) move.run(date, description, new Date().toISOString(), id)
  if (ids.length > 0) recalculateSettlements(cariAccountId)
}

/** Settles nothing anew, so allocations that were chosen by hand stay. */
export function renameCariTransaction(id: number, description: string): void {
  const rename = statement('UPDATE cari_transactions SET description = ?, updated_at = ? WHERE id = ?')
  assert(rename.run(description, new Date().toISOString(), id).changes === 1, 'renameCariTransaction: one row')
}

/**
 * Takes a movement back and settles its account again. `rejectSourced` is for the user's own cancel: a movement that
 * belongs to a sale, a cheque or another record is taken back with that record.
 */
export function cancelCariTransaction(id: number, { rejectSourced = false } = {}): { success: true } {
  const movement = getCariTransaction(id)
  if (!movement) throw new Error(t('errCore.cari_movement_not_found'))
  if (movement.is_cancelled) return { success: true }
  const source = rejectSourced ? findCariTransactionSource(id) : null
  if (source) throw new Error(t('errCore.cari_sourced_cancel', { source }))

  return inTransaction(() => {
    const now = new Date().toISOString()
    const { changes } = statement(`
      UPDATE cari_transactions SET is_cancelled = 1, cancelled_at = ?, updated_at = ?, settled_amount_kurus = 0
      WHERE id = ?`).run(now, now, id)
    assert(changes === 1, 'cancelCariTransaction: one row')
    if (movement.transaction_type !== 'opening') recalculateSettlements(movement.cari_account_id)
    return { success: true }
  })
}

/** The one insert into the ledger of accounts. */
export function insertCariTransaction(movement: {
  cariAccountId: number
  type: CariTransactionType
  amountKurus: number
  description: string | null
  date: string
  dueDate: string | null
  cashTransactionId: number | null
}): number {
  const now = new Date().toISOString()
  const { lastInsertRowid } = statement(`
    INSERT INTO cari_transactions (
      cari_account_id, transaction_type, amount_kurus, description, transaction_date, due_date,
      related_cash_transaction_id, created_at, updated_at
    ) VALUES (@cariAccountId, @type, @amountKurus, @description, @date, @dueDate, @cashTransactionId, @now, @now)`).run(
    {
      ...movement,
      now,
    },
  )
  return Number(lastInsertRowid)
}

export function getCariTransaction(id: number): CariTransaction | undefined {
  return statement<CariTransaction>('SELECT * FROM cari_transactions WHERE id = ? AND is_deleted = 0').get(id)
}

import type {
  CariAccount,
  CariTransaction,
  CariTransactionFilters,
  CariTransactionInput,
} from '../../../shared/api/cari'
import type { Done } from '../../../shared/api/contract'
import { isPositiveAmount } from '../../../shared/api/rules'
import { CARI_TRANSACTION_TYPE_KEYS } from '../../../shared/labels'
import { inTransaction, statement } from '../../database/db'
import { cancelStatus, dayRange, filterList, readList } from '../../database/lists'
import { insertRow, markCancelled, timeStamp, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import { todayLocal } from '../../utils/dateUtils'
import { LIVE, requireCariAccount } from './balances'
import { findCariTransactionSource } from './owners'
import { absorbAdvanceIntoNewItem, applySettlement, recalculateSettlements, SIDE_BY_SETTLER } from './settlement'

export function listCariTransactions(
  cariAccountId: number,
  { status, ...range }: CariTransactionFilters = {},
): CariTransaction[] {
  const { conditions, values } = filterList({
    ...dayRange('transaction_date', range),
    ...cancelStatus('is_cancelled', status),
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
  if (!Object.keys(CARI_TRANSACTION_TYPE_KEYS).includes(type)) throw new Error(t('errCore.cari_movement_type_invalid'))
  const amountKurus = Number(input.amount_kurus)
  if (!isPositiveAmount(amountKurus)) throw new Error(t('errCore.cari_amount_number'))

  return inTransaction(() => {
    const id = insertRow('cari_transactions', {
      cari_account_id: account.id,
      transaction_type: type,
      amount_kurus: amountKurus,
      description: input.description || null,
      transaction_date: input.transaction_date || todayLocal(),
      due_date: input.due_date || null,
      related_cash_transaction_id: cashTransactionId,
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
  for (const id of ids) updateRow('cari_transactions', id, { transaction_date: date, description })
  if (ids.length > 0) recalculateSettlements(cariAccountId)
}

/** Settles nothing anew, so allocations that were chosen by hand stay. */
export function renameCariTransaction(id: number, description: string): void {
  updateRow('cari_transactions', id, { description })
}

/**
 * Takes a movement back and settles its account again. `byUser` is for the user's own cancel: a movement that
 * belongs to a sale, a cheque or another record is taken back with that record, the opening balance on the card.
 */
export function cancelCariTransaction(id: number, { byUser = false } = {}): Done {
  const movement = getCariTransaction(id)
  if (!movement) throw new Error(t('errCore.cari_movement_not_found'))
  if (movement.is_cancelled) return { success: true }
  if (byUser && movement.transaction_type === 'opening') throw new Error(t('errCore.cari_opening_cancel'))
  const source = byUser ? findCariTransactionSource(id) : null
  if (source) throw new Error(t('errCore.cari_sourced_cancel', { source }))

  return inTransaction(() => {
    markCancelled('cari_transactions', id, { settled_amount_kurus: 0 })
    if (movement.transaction_type !== 'opening') recalculateSettlements(movement.cari_account_id)
    return { success: true }
  })
}

/** Keeps one opening row in the history for as long as the card has an opening balance. */
export function syncOpeningTransaction(
  cariAccountId: number,
  card: Pick<CariAccount, 'opening_balance_kurus' | 'opening_balance_type'>,
): void {
  // Without the plus, the whole account would be read in the order of its ids.
  const row = statement<{ id: number }>(`
    SELECT id FROM cari_transactions WHERE cari_account_id = ? AND transaction_type = 'opening' AND ${LIVE}
    ORDER BY +id DESC LIMIT 1`).get(cariAccountId)
  const amount_kurus = card.opening_balance_kurus
  const hasOpening = amount_kurus > 0 && card.opening_balance_type !== 'none'

  if (row) updateRow('cari_transactions', row.id, hasOpening ? { amount_kurus } : { is_deleted: 1 })
  else if (hasOpening) {
    insertRow('cari_transactions', {
      cari_account_id: cariAccountId,
      transaction_type: 'opening',
      amount_kurus,
      description: t('errCore.desc_opening_balance'),
      transaction_date: timeStamp(),
    })
  }
}

export function getCariTransaction(id: number): CariTransaction | undefined {
  return statement<CariTransaction>('SELECT * FROM cari_transactions WHERE id = ? AND is_deleted = 0').get(id)
}

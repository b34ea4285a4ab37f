import type { CariTransaction } from '../../../shared/api/cari'
import { statement } from '../../database/db'
import { hasRow } from '../../database/rows'
import {
  cancelCariTransaction,
  createCariTransaction,
  getCariTransaction,
  renameCariTransaction,
  settleAccountsOnce,
} from '../cari/cariService'

/**
 * A travel record or a property keeps no money of its own: its price is one debt on an account, and what it shows as
 * paid is the sum of its live cash rows.
 */

/** What a record says its customer owes. Without an account or an amount, that is no debt. */
export interface WantedDebt {
  cariId: number | null
  amountKurus: number
  description: string
  date: string
  dueDate?: string | null
}

/**
 * Keeps, replaces or cancels the debt that a record names, and answers the id that the record must name from now on.
 * `followsDates` is whether another date or due date alone replaces it.
 */
export function keepDebt(
  debtId: number | null,
  wanted: WantedDebt | null,
  { followsDates = true } = {},
): number | null {
  if (!wanted?.cariId || wanted.amountKurus <= 0) {
    cancelDebt(debtId)
    return null
  }
  const { cariId, amountKurus, description, date, dueDate = null } = wanted
  const old = findLiveDebt(debtId)
  const hasSameFigures =
    old?.cari_account_id === cariId &&
    old.amount_kurus === amountKurus &&
    (!followsDates || (old.transaction_date === date && old.due_date === dueDate))

  if (hasSameFigures) {
    renameCariTransaction(old.id, description)
    return old.id
  }
  // Settled between the old debt and the new one, the account's collections would move on to its other debts.
  return settleAccountsOnce(() => {
    // By its wording, `findFirstDebt` will know it for the same debt.
    if (old?.cari_account_id === cariId) renameCariTransaction(old.id, description)
    if (old) cancelCariTransaction(old.id)
    return createCariTransaction({
      cari_account_id: cariId,
      transaction_type: 'debt',
      amount_kurus: amountKurus,
      description,
      transaction_date: date,
      due_date: dueDate,
    }).id
  })
}

export function cancelDebt(debtId: number | null): void {
  const debt = findLiveDebt(debtId)
  if (debt) cancelCariTransaction(debt.id)
}

/**
 * What the account has paid of it stays owed there; without its debt, the payment would become a credit. A collection
 * closes the oldest debt, also one that it wasn't for, so a settled amount alone doesn't tell. It may be older than the
 * debt: a rent that was paid on the account is charged there only when its tenant leaves.
 */
export function cancelUnpaidDebt(debtId: number | null): void {
  const debt = findLiveDebt(debtId)
  if (debt && !(debt.settled_amount_kurus > 0 && hasPaidSince(debt, 0))) cancelCariTransaction(debt.id)
}

/** Not for a certain property. `since` is a movement's id, usually the debt's own: an advance wasn't meant for it. */
export function hasPaidSince({ id, cari_account_id }: CariTransaction, since = id): boolean {
  const payments = `
    cari_transactions AS payment
    WHERE cari_account_id = ? AND id > ? AND transaction_type = 'collection' AND is_cancelled = 0 AND NOT EXISTS (
      SELECT 1 FROM cash_transactions WHERE related_cari_transaction_id = payment.id AND property_id IS NOT NULL)`
  return hasRow(payments, cari_account_id, since)
}

/** Since when it is owed: a corrected amount brings a new debt of the same wording. */
export function findFirstDebt(debt: CariTransaction): CariTransaction {
  return statement<CariTransaction>(`
    SELECT * FROM cari_transactions
    WHERE cari_account_id = @cari_account_id AND transaction_type = 'debt' AND description IS @description
    ORDER BY id LIMIT 1`).get(debt)!
}

export function findLiveDebt(debtId: number | null): CariTransaction | null {
  const movement = debtId ? getCariTransaction(debtId) : undefined
  return movement?.transaction_type === 'debt' && !movement.is_cancelled ? movement : null
}

import assert from 'node:assert/strict'
import type { CashEntryInput, CashTransaction } from '../../../shared/api/kasa'
import { createCariTransaction } from '../cari/cariService'
import { createCariLinkedCashTransaction, createCashTransaction, linkToCariTransaction } from '../kasa/cashService'

/** Money received for a record: with an account, together with the account's collection; without one, as plain cash. */
export function writeIncome(
  income: Omit<CashEntryInput, 'transaction_type'>,
  { participantId = null }: { participantId?: number | null } = {},
): CashTransaction {
  const create = income.cari_account_id ? createCariLinkedCashTransaction : createCashTransaction
  const row = create({ ...income, transaction_type: 'income' }, { participantId })
  assert('transaction_type' in row, 'writeIncome: a cash row, never a cheque')
  return row
}

/** For incomes taken before the record had an account: each gets its collection, so the account owes only the rest. */
export function linkIncomesToAccount(incomes: readonly CashTransaction[], cariId: number): void {
  for (const income of incomes) {
    if (income.related_cari_transaction_id) continue
    const collection = createCariTransaction({
      cari_account_id: cariId,
      transaction_type: 'collection',
      amount_kurus: income.amount_kurus,
      description: income.description,
      transaction_date: income.transaction_date,
    })
    linkToCariTransaction(income.id, collection.id)
  }
}

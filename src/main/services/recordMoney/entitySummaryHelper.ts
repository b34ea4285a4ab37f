import type { CashTransactionType, CashTransactionWithCari, EntitySummary } from '../../../shared/api/kasa'
import { type CashLink, listCashTransactionsByRef } from '../kasa/cashService'

/** A record's cash rows for its detail page. Cancelled ones are listed and count for nothing. */
export function buildEntitySummary(link: CashLink, id: number): EntitySummary {
  return summarize(listCashTransactionsByRef(link, id))
}

export function summarize(transactions: CashTransactionWithCari[]): EntitySummary {
  const total = (type: CashTransactionType) =>
    transactions.reduce(
      (sum, row) => (row.transaction_type === type && !row.is_cancelled ? sum + row.amount_kurus : sum),
      0,
    )
  return { transactions, incomeKurus: total('income'), expenseKurus: total('expense') }
}

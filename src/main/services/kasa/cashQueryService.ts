import type {
  CashBalanceSummary,
  CashTotals,
  DailyCashSummary,
  MonthlyCashSummary,
  NetCashTotals,
} from '../../../shared/api/kasa'
import { statement } from '../../database/db'
import { endOf, monthKey, monthOrCurrent, todayLocal } from '../../utils/dateUtils'

/** What came in and went out, as columns of any query on cash rows. */
export const INCOME_AND_EXPENSE = `
  TOTAL(amount_kurus) FILTER (WHERE transaction_type = 'income') AS incomeKurus,
  TOTAL(amount_kurus) FILTER (WHERE transaction_type = 'expense') AS expenseKurus`

export function getDailyCashSummary(date?: string | null, cashAccountId?: number | null): DailyCashSummary {
  const day = date || todayLocal()
  return { date: day, ...withNet(sumLiveRows(cashAccountId, day)) }
}

export function getMonthlyCashSummary(
  year?: number | null,
  month?: number | null,
  cashAccountId?: number | null,
): MonthlyCashSummary {
  const period = monthOrCurrent(year, month)
  return { ...period, ...withNet(sumLiveRows(cashAccountId, monthKey(period.year, period.month))) }
}

/** Opening balances enter here only, so that no summary or report takes them for income. */
export function getCashBalance(cashAccountId?: number | null): CashBalanceSummary {
  const openingKurus = sumOpeningKurus(cashAccountId)
  const { incomeKurus, expenseKurus } = sumLiveRows(cashAccountId)
  return { balanceKurus: openingKurus + incomeKurus - expenseKurus, openingKurus, incomeKurus, expenseKurus }
}

function sumLiveRows(cashAccountId: number | null | undefined, period?: string): CashTotals {
  const conditions = ['is_deleted = 0', 'is_cancelled = 0']
  if (period) conditions.push('transaction_date >= @period', 'transaction_date < @end')
  // The plus keeps the account's index out: it would read the account's rows of all years for one day.
  if (cashAccountId) conditions.push(`${period ? '+' : ''}cash_account_id = @cashAccountId`)
  return statement<CashTotals>(`
    SELECT ${INCOME_AND_EXPENSE} FROM cash_transactions WHERE ${conditions.join(' AND ')}`).get({
    period,
    end: period && endOf(period),
    cashAccountId: Number(cashAccountId),
  })!
}

function sumOpeningKurus(cashAccountId: number | null | undefined): number {
  const total = 'SELECT TOTAL(opening_balance_kurus) AS kurus FROM cash_accounts WHERE is_deleted = 0'
  const { kurus } = cashAccountId
    ? statement<{ kurus: number }>(`${total} AND id = ?`).get(Number(cashAccountId))!
    : statement<{ kurus: number }>(total).get()!
  return kurus
}

export function withNet(totals: CashTotals): NetCashTotals {
  return { ...totals, netKurus: totals.incomeKurus - totals.expenseKurus }
}

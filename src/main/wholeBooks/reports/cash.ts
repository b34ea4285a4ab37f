import assert from 'node:assert/strict'
import type { CashTransaction } from '../../../shared/api/kasa'
import { monthKey } from '../../utils/dateUtils'
import { all, dayIn, isLive, shown, totalKurus } from '../choices'
import { page } from '../page'

export async function checkCashOfToday(): Promise<void> {
  const rows = liveRows()
  const home = await page.dashboard.summary()
  const today = totalsOf(rows, dayIn(0))
  assert.equal(home.cashBalanceKurus, (await page.kasa.balance()).balanceKurus, 'the cash on the home page')
  assert.deepEqual([home.todayIncomeKurus, home.todayExpenseKurus], [today.incomeKurus, today.expenseKurus], 'today')
  assert.partialDeepStrictEqual(await page.rapor.dailyCash(dayIn(0)), today)

  const trend = Array.from({ length: 30 }, (_, index) => {
    const date = dayIn(index - 29)
    const { incomeKurus, expenseKurus } = totalsOf(rows, date)
    return { date, incomeKurus, expenseKurus }
  })
  assert.deepEqual(await page.dashboard.trend(30), trend)
}

export async function checkCashOfYear(year: number): Promise<void> {
  const rows = liveRows()
  const { cashSummary, monthlyBreakdown } = await page.rapor.yearEnd(year)
  assert.deepEqual(cashSummary, totalsOf(rows, `${year}`))
  for (let month = 1; month <= 12; month++) {
    const totals = totalsOf(rows, monthKey(year, month))
    const report = await page.rapor.monthlyCash(year, month)
    assert.partialDeepStrictEqual(monthlyBreakdown[month - 1], totals)
    assert.partialDeepStrictEqual(report, totals)
    for (const { date, ...day } of report.days) assert.deepEqual(day, totalsOf(rows, date))
  }
  for (const cash_account_id of [null, ...shown('cash_accounts')]) {
    const own = rows.filter(row => !cash_account_id || row.cash_account_id === cash_account_id)
    const report = await page.rapor.cashRange({ date_from: `${year}-01-01`, date_to: `${year}-12-31`, cash_account_id })
    assert.partialDeepStrictEqual(report, totalsOf(own, `${year}`))
  }
}

function liveRows(): CashTransaction[] {
  return all<CashTransaction>('SELECT * FROM cash_transactions').filter(isLive)
}

/** `period` is how its dates begin: a year, a month or a day. */
function totalsOf(rows: CashTransaction[], period: string) {
  const own = rows.filter(row => row.transaction_date.startsWith(period))
  const incomeKurus = totalKurus(own.filter(row => row.transaction_type === 'income'))
  const expenseKurus = totalKurus(own.filter(row => row.transaction_type === 'expense'))
  return { incomeKurus, expenseKurus, netKurus: incomeKurus - expenseKurus }
}

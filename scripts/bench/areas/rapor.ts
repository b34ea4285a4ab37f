/*
 * Times the home page and the reports, giving each request a plain SQL query as its yardstick. It
 * writes no rows of its own: it names trade in needs and borrows the account and cash queries from
 * the cari and kasa areas, so a change to those queries moves the yardsticks here too. The same
 * request is often timed twice, once as figures and once as a workbook, against the same SQL.
 */
import type { BenchArea } from '../area'
import { A_MONTH, A_YEAR, LAST_YEAR, TEN_YEARS, TODAY } from '../periods'
import { HOME_FIGURES } from '../stopwatch'
import { ACCOUNTS } from './cari'
import { CASH_BALANCE, CASH_ROWS } from './kasa'
import { measureSearch, measureTradeReports, STOCK_ON_HAND } from './rapor/trade'

/**
 * A debt stays in while less than its amount is settled: 10000 with 4000 settled counts, 10000
 * with 10000 does not. A NULL due date fails the comparison and drops the row.
 */
const OPEN_DEBTS = 'SELECT * FROM cari_transactions WHERE due_date > 0 AND settled_amount_kurus < amount_kurus'
/**
 * STOCK_ON_HAND refers to products.id, so it only works inside a query over products. A product
 * without live movements sums to NULL and is not counted as critical.
 */
const HOME = [
  `SELECT TOTAL(net) FROM (${ACCOUNTS})`,
  CASH_BALANCE,
  `SELECT COUNT(*) FROM products WHERE ${STOCK_ON_HAND} <= critical_stock_milliunit`,
]
const CASH_BY_DAY = `
  SELECT transaction_date, transaction_type, SUM(amount_kurus) FROM (${CASH_ROWS})
  WHERE is_deleted = 0 AND is_cancelled = 0 GROUP BY 1, 2`

export default {
  needs: ['trade'],

  async measure(bench) {
    await bench.page('menu.dashboard', HOME_FIGURES, HOME)
    // It reads nothing until a report is asked for.
    await bench.page('menu.reports', '.page button[type=submit]')
    await bench.reading('figures of the home page', ['dashboard.summary'], HOME)
    await bench.reading('account balances', ['rapor.cariBalance', {}], ACCOUNTS)
    await bench.reading('due tracking', ['rapor.vadeTakibi'], OPEN_DEBTS)
    await bench.reading("a day's cash", ['rapor.dailyCash', TODAY], CASH_ROWS, { date_from: TODAY, date_to: TODAY })
    // The request takes year and month as separate arguments, while the plain query is bound to
    // A_MONTH. Both have to mean the same month, or the two times are not comparable.
    await bench.reading("a month's cash", ['rapor.monthlyCash', LAST_YEAR, 12], CASH_BY_DAY, A_MONTH)
    await bench.reading("a year's cash", ['rapor.cashRange', A_YEAR], CASH_ROWS, A_YEAR)
    await bench.reading("ten years' cash", ['rapor.cashRange', TEN_YEARS], CASH_ROWS, TEN_YEARS)
    await bench.reading('workbook: account balances', ['rapor.exportExcel', 'cariBalance', {}], ACCOUNTS)
    await bench.reading('workbook: due tracking', ['rapor.exportExcel', 'vadeTakibi', {}], OPEN_DEBTS)
    await bench.reading("workbook: a year's cash", ['rapor.exportExcel', 'cashRange', A_YEAR], CASH_ROWS, A_YEAR)
    await measureTradeReports(bench)
    await measureSearch(bench)
  },
} satisfies BenchArea

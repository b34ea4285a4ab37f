import type { BenchArea } from '../area'
import { A_MONTH, A_YEAR, LAST_YEAR, TEN_YEARS, TODAY } from '../periods'
import { TABS } from '../stopwatch'
import { ACCOUNTS } from './cari'
import { CASH_ROWS } from './kasa'
import { measureSearch, measureTradeReports } from './rapor/trade'

const OPEN_DEBTS = 'SELECT * FROM cari_transactions WHERE due_date > 0 AND settled_amount_kurus < amount_kurus'

export default {
  needs: ['trade'],

  async measure(bench) {
    await bench.page('menu.dashboard', '.stack:not(.arriving) .figures b', ACCOUNTS)
    await bench.page('menu.reports', TABS)
    await bench.reading('figures of the home page', ['dashboard.summary'], ACCOUNTS)
    await bench.reading('account balances', ['rapor.cariBalance', {}], ACCOUNTS)
    await bench.reading('due tracking', ['rapor.vadeTakibi'], OPEN_DEBTS)
    await bench.reading("a day's cash", ['rapor.dailyCash', TODAY], CASH_ROWS, { date_from: TODAY, date_to: TODAY })
    await bench.reading("a month's cash", ['rapor.monthlyCash', LAST_YEAR, 12], CASH_ROWS, A_MONTH)
    await bench.reading("a year's cash", ['rapor.cashRange', A_YEAR], CASH_ROWS, A_YEAR)
    await bench.reading("ten years' cash", ['rapor.cashRange', TEN_YEARS], CASH_ROWS, TEN_YEARS)
    await bench.reading('workbook: account balances', ['rapor.exportExcel', 'cariBalance', {}], ACCOUNTS)
    await bench.reading('workbook: due tracking', ['rapor.exportExcel', 'vadeTakibi', {}], OPEN_DEBTS)
    await bench.reading("workbook: a year's cash", ['rapor.exportExcel', 'cashRange', A_YEAR], CASH_ROWS, A_YEAR)
    await measureTradeReports(bench)
    await measureSearch(bench)
  },
} satisfies BenchArea

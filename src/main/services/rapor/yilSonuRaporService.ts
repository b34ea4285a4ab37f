import type { YearEndReport } from '../../../shared/api/rapor/yearEnd'
import { sumOf } from '../../../shared/arithmetic'
import { getDateLocale } from '../../i18n'
import { monthKey } from '../../utils/dateUtils'
import { getMonthlyCashSummary } from '../kasa/cashService'
import { PURCHASE, SALE } from '../trade/kinds'
import { getTotalsByMonth } from '../trade/satisAlisRaporService'

/** Without a year, the one that has ended last. A cheque counts in its document's year, its cash where it was cleared. */
export function getYearEndReport(askedYear?: number | null): YearEndReport {
  const year = askedYear || new Date().getFullYear() - 1
  const period = { date_from: `${year}-01-01`, date_to: `${year}-12-31` }
  const sales = getTotalsByMonth(SALE, period)
  const purchases = getTotalsByMonth(PURCHASE, period)
  const monthlyBreakdown = getMonthLabels().map((label, index) => {
    const { month, incomeKurus, expenseKurus, netKurus } = getMonthlyCashSummary(year, index + 1)
    const salesKurus = sales.kurusByMonth.get(monthKey(year, month)) ?? 0
    const purchasesKurus = purchases.kurusByMonth.get(monthKey(year, month)) ?? 0
    return { month, label, incomeKurus, expenseKurus, netKurus, salesKurus, purchasesKurus }
  })
  const total = (field: keyof YearEndReport['cashSummary']) => sumOf(monthlyBreakdown, month => month[field])
  return {
    year,
    cashSummary: {
      incomeKurus: total('incomeKurus'),
      expenseKurus: total('expenseKurus'),
      netKurus: total('netKurus'),
    },
    salesSummary: sales.totals,
    purchaseSummary: purchases.totals,
    monthlyBreakdown,
  }
}

function getMonthLabels(): string[] {
  const names = new Intl.DateTimeFormat(getDateLocale(), { month: 'long', timeZone: 'UTC' })
  return Array.from({ length: 12 }, (_, month) => names.format(Date.UTC(2000, month, 15)))
}

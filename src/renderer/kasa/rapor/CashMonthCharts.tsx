/*
 * Draws one month's cash report as figures, daily bars and four insights, from a report that
 * already carries its sums. CashMonthCharts hands the totals to ChartFigures and a pair of sums
 * per day to BarsWithLegend, then fills Insights, asking peakDay once for income and once for
 * expense. It holds no state of its own, so a new report simply redraws it.
 */
import type { MonthlyCashReport } from '../../../shared/api/kasa'
import { percentOf } from '../../../shared/cashStatistics'
import { type TextKey, useT } from '../../i18n'
import { formatDate } from '../../utils/dates'
import { formatCurrency } from '../../utils/money'
import { formatPercent } from '../../utils/parseNumber'
import { BarsWithLegend, ChartFigures, type Insight, Insights } from './chartParts'

/** One month by its days. */
export function CashMonthCharts({ report }: { report: MonthlyCashReport }) {
  const t = useT()
  const { days, month, incomeKurus, netKurus } = report
  // A day with both income and expense counts once.
  const activeDays = days.filter(day => day.incomeKurus > 0 || day.expenseKurus > 0).length
  return (
    <>
      <ChartFigures report={report} incomeNote={t('raporlar.active_days_count', { count: activeDays })} />
      <BarsWithLegend
        title={t('raporlar.daily_income_expense', { month: t(`raporlar.month_long_${month}` as TextKey) })}
        periods={days.map(({ date, incomeKurus, expenseKurus }) => ({
          name: formatDate(date),
          label: date.slice(-2),
          tooltipStart: `${formatDate(date)} `,
          incomeKurus,
          expenseKurus,
        }))}
      />
      <Insights
        insights={[
          { label: t('raporlar.peak_income_day'), found: peakDay(report, 'incomeKurus') },
          { label: t('raporlar.peak_expense_day'), found: peakDay(report, 'expenseKurus') },
          {
            label: t('raporlar.active_day'),
            found: { value: activeDays, note: t('raporlar.out_of_days', { total: days.length }) },
          },
          {
            label: t('raporlar.profit_margin'),
            found: { value: formatPercent(percentOf(netKurus, incomeKurus)) },
          },
        ]}
      />
    </>
  )
}

/** The earliest of the days with the highest sum. */
function peakDay({ days }: MonthlyCashReport, side: 'incomeKurus' | 'expenseKurus'): Insight['found'] {
  // With no days Math.max gives -Infinity, which the check below turns into no insight, just as it
  // does a side that is 0 throughout.
  const highestKurus = Math.max(...days.map(day => day[side]))
  // The first match wins, so "earliest" holds as long as the days come in date order.
  const peak = days.find(day => day[side] === highestKurus)
  return highestKurus > 0 && peak ? { value: peak.date, note: formatCurrency(highestKurus) } : undefined
}

/*
 * Holds the pieces that the month and range charts share: the row of totals, the income and
 * expense bars with their legend, and the row of insights. The callers do the summing and wording;
 * these components lay the results out and keep no state, apart from the margin, which is worked
 * out here.
 */
import { percentOf } from '../../../shared/cashStatistics'
import { useT } from '../../i18n'
import { Facts } from '../../kit/Facts'
import { Figures } from '../../kit/Figures'
import { type ChartPeriod, IncomeExpenseChart } from '../../kit/IncomeExpenseChart'
import type { CashSums } from '../../rapor/CashTotals'
import { formatCurrency } from '../../utils/money'

interface ChartFiguresProps {
  report: CashSums
  incomeNote: string
  expenseNote?: string
}

/**
 * A net of exactly 0 takes the income tone; only a loss takes the expense one. The margin is net
 * as a share of income, and a month without income comes out at 0.
 */
export function ChartFigures({ report, incomeNote, expenseNote }: ChartFiguresProps) {
  const t = useT()
  const { incomeKurus, expenseKurus, netKurus } = report
  return (
    <Figures
      small
      figures={[
        { label: t('raporlar.total_income'), value: formatCurrency(incomeKurus), tone: 'in', note: incomeNote },
        { label: t('raporlar.total_expense'), value: formatCurrency(expenseKurus), tone: 'out', note: expenseNote },
        {
          label: t('raporlar.net_profit'),
          value: formatCurrency(netKurus),
          tone: netKurus < 0 ? 'out' : 'in',
          isTotal: true,
          note: t('raporlar.margin_pct', { pct: percentOf(netKurus, incomeKurus) }),
        },
      ]}
    />
  )
}

/**
 * The title serves twice, as the visible heading and as the chart's own title.
 */
export function BarsWithLegend({ title, periods }: { title: string; periods: readonly ChartPeriod[] }) {
  const t = useT()
  return (
    <section className="block">
      <h3>{title}</h3>
      <IncomeExpenseChart title={title} periods={periods} height={120} />
      <p className="legend">
        <span>
          <i className="dot in" />
          {t('raporlar.income_legend')}
        </span>
        <span>
          <i className="dot out" />
          {t('raporlar.expense_legend')}
        </span>
      </p>
    </section>
  )
}

export interface Insight {
  label: string
  /** Absent when there is nothing to tell. */
  found?: { value: string | number; note?: string }
}

/**
 * The check is on found, not on its value, so an active-day count of 0 is shown as 0 while an
 * absent result becomes a dash. Callers can therefore pass undefined and keep the row at its full
 * length.
 */
export function Insights({ insights }: { insights: readonly Insight[] }) {
  return (
    // All four side by side in every window.
    <div className="block" style={{ '--col': 'max(160px, 20%)' }}>
      <Facts
        facts={insights.map(({ label, found }) => [
          label,
          found ? (
            <>
              {found.value}
              {found.note && <p className="hint">{found.note}</p>}
            </>
          ) : (
            '—'
          ),
        ])}
      />
    </div>
  )
}

/*
 * Turns the entries of a date range into totals, a warning, monthly bars, category shares and four
 * insights. The raw transactions are summed here by month and by category label, while the overall
 * totals come ready in the report. The same label sums feed the warning, the share bars and the
 * highest-income and biggest-expense insights, so they agree with each other. The small functions
 * below the components pick or word one result each and keep no state.
 */
import { memo } from 'react'
import type { CashRangeReport, CashReportRow } from '../../../shared/api/kasa'
import { type LabelledSum, type MonthSum, percentOf, sumByLabel, sumByMonth } from '../../../shared/cashStatistics'
import { type TextKey, t, useT } from '../../i18n'
import { MessageLine } from '../../kit/MessageLine'
import { cashTransactionCategoryLabel } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { formatPercent } from '../../utils/parseNumber'
import { BarsWithLegend, ChartFigures, Insights } from './chartParts'

/**
 * Cuts the bars only; the warning and the insights read the full lists.
 */
const CATEGORIES_SHOWN = 8

/** A range by its months and categories. Ten years of entries are summed once, not at every key typed beside them. */
export const CashRangeCharts = memo(function CashRangeCharts({ report }: { report: CashRangeReport }) {
  const t = useT()
  const { transactions, incomeKurus, expenseKurus } = report
  // These passes run at each render. The memo skips them while the parent hands over the same
  // report object, so a report has to be replaced, not changed in place.
  const months = sumByMonth(transactions)
  const incomes = sumByLabel(transactions, 'income', categoryLabel)
  const expenses = sumByLabel(transactions, 'expense', categoryLabel)
  // Every row that is not income is counted as an expense. The count also divides the average
  // below, which is rounded to whole kurus: 20001 over 2 entries is 10000.5 and shows as 10001.
  const incomeCount = transactions.filter(row => row.transaction_type === 'income').length
  const countText = (count: number) => t('raporlar.transaction_count', { count })
  const best = bestMonth(months)
  return (
    <>
      <ChartFigures
        report={report}
        incomeNote={countText(incomeCount)}
        expenseNote={countText(transactions.length - incomeCount)}
      />
      <MessageLine warning={highExpenseWarning(expenses, expenseKurus)} />
      <BarsWithLegend
        title={t('raporlar.monthly_income_expense')}
        periods={months.map(({ month, ...sums }, index) => ({
          name: shortMonthLabel(month),
          label: hasLabel(month, index, months.length) ? shortMonthLabel(month) : '',
          ...sums,
        }))}
      />
      <div className="columns" style={{ '--min': '280px' }}>
        <CategoryShares title={t('raporlar.income_categories')} tone="in" sums={incomes} totalKurus={incomeKurus} />
        <CategoryShares title={t('raporlar.expense_categories')} tone="out" sums={expenses} totalKurus={expenseKurus} />
      </div>
      <Insights
        insights={[
          {
            label: t('raporlar.best_month'),
            found: best && { value: shortMonthLabel(best.month), note: formatCurrency(netOf(best)) },
          },
          { label: t('raporlar.highest_income'), found: largest(incomes) },
          { label: t('raporlar.biggest_expense'), found: largest(expenses) },
          {
            label: t('raporlar.avg_income_per_tx'),
            found:
              incomeCount > 0
                ? { value: formatCurrency(Math.round(incomeKurus / incomeCount)), note: countText(incomeCount) }
                : undefined,
          },
        ]}
      />
    </>
  )
})

interface CategorySharesProps {
  title: string
  tone: 'in' | 'out'
  sums: readonly LabelledSum[]
  totalKurus: number
}

/**
 * The label is the React key, so sums must hold each label once. They are drawn in the order
 * given, and without any the heading is left out too.
 */
function CategoryShares({ title, tone, sums, totalKurus }: CategorySharesProps) {
  if (sums.length === 0) return null
  return (
    <section className="block">
      <h3>{title}</h3>
      {sums.slice(0, CATEGORIES_SHOWN).map(({ label, kurus }) => (
        <CategoryShareBar key={label} label={label} tone={tone} kurus={kurus} percent={percentOf(kurus, totalKurus)} />
      ))}
    </section>
  )
}

interface CategoryShareBarProps {
  label: string
  tone: 'in' | 'out'
  kurus: number
  percent: number
}

/**
 * The two flex values split the strip: at 25 percent the coloured part takes 25 and the rest 75,
 * so percent has to stay within 0 to 100. The strip is hidden from screen readers because the text
 * above it already gives the share.
 */
function CategoryShareBar({ label, tone, kurus, percent }: CategoryShareBarProps) {
  return (
    <div>
      <div className="rows">
        <div>
          <span>{label}</span>
          <span>
            {formatCurrency(kurus)} · {formatPercent(percent)}
          </span>
        </div>
      </div>
      <div className="share" aria-hidden="true">
        <i className={tone} style={{ flex: percent }} />
        <i style={{ flex: 100 - percent }} />
      </div>
    </div>
  )
}

/** Names each category that takes more than a quarter of all expenses. */
function highExpenseWarning(expenses: readonly LabelledSum[], expenseKurus: number): string | undefined {
  // Multiplying keeps the test in whole kurus, free of rounding and of a division by zero. Of
  // 10000 in expenses, 2501 gives 10004 and is named, while exactly 2500 gives 10000 and is not.
  const high = expenses.filter(({ kurus }) => kurus * 4 > expenseKurus)
  if (high.length === 0) return undefined
  const parts = high.map(({ label, kurus }) =>
    t('raporlar.expense_pct_warning', { cat: label, pct: percentOf(kurus, expenseKurus) }),
  )
  return `⚠ ${t('raporlar.high_expense_warning')} ${parts.join('; ')}`
}

/**
 * Runs outside a component, so it uses the plain t instead of the hook. Rows without a category
 * share one label and are therefore summed together.
 */
function categoryLabel(row: CashReportRow): string {
  return row.category ? cashTransactionCategoryLabel(row) : t('kasa_category.other')
}

/** "Mar 26" */
function shortMonthLabel(month: string): string {
  // Expects "YYYY-MM": "2025-03" gives month 3, with the leading zero dropped to fit the text key,
  // and the year "25".
  return `${t(`raporlar.month_short_${Number(month.slice(5))}` as TextKey)} ${month.slice(2, 4)}`
}

/** Twelve labels fit side by side in a small window; over several years each January has one. */
function hasLabel(month: string, index: number, monthCount: number): boolean {
  // More than 24 months in a row include at least two Januaries, so the axis is not left bare.
  if (monthCount > 24) return month.endsWith('-01')
  // From 13 to 24 months every other one is labelled, starting with the first: 24 months get 12
  // labels.
  return monthCount <= 12 || index % 2 === 0
}

/** The earliest of the months with the highest net. */
function bestMonth(months: readonly MonthSum[]): MonthSum | undefined {
  // The highest net may be below zero, so a range of losses still has a best month. Without months
  // the maximum is -Infinity, nothing matches and the result is undefined.
  const highestKurus = Math.max(...months.map(netOf))
  return months.find(month => netOf(month) === highestKurus)
}

function netOf({ incomeKurus, expenseKurus }: MonthSum): number {
  return incomeKurus - expenseKurus
}

/**
 * Takes the first sum without comparing, so it relies on the list coming largest first. An empty
 * list gives undefined, which Insights shows as a dash.
 */
function largest([first]: readonly LabelledSum[]) {
  return first && { value: first.label, note: formatCurrency(first.kurus) }
}

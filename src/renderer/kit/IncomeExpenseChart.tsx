import { useT } from '../i18n'
import { formatCurrency } from '../utils/money'

export interface ChartPeriod {
  /** The day or month in full, for screen readers. */
  name: string
  /** Stands under the bars; empty where it wouldn't fit. */
  label: string
  /** Begins the tooltips of the bars, where the label alone doesn't tell the period. */
  tooltipStart?: string
  incomeKurus: number
  expenseKurus: number
}

interface IncomeExpenseChartProps {
  title: string
  /** The earliest first. */
  periods: readonly ChartPeriod[]
  /** The highest bar, in pixels. */
  height: number
  amountText?: (kurus: number) => string
}

/** Two bars for each day or month. Screen readers get a table of the same figures. */
export function IncomeExpenseChart({ title, periods, height, amountText = formatCurrency }: IncomeExpenseChartProps) {
  const t = useT()
  const highestKurus = periods.reduce((most, period) => Math.max(most, period.incomeKurus, period.expenseKurus), 1)
  const width = Math.min(14, Math.max(1, Math.floor(250 / periods.length)))
  return (
    <>
      <svg className="chart" height={height + 20} aria-hidden="true">
        <line className="axis" x2="100%" y1={height + 0.5} y2={height + 0.5} />
        {periods.map(({ name, label, tooltipStart = '', incomeKurus, expenseKurus }, index) => {
          const x = `${((index + 0.5) * 100) / periods.length}%`
          const bars = [
            { tone: 'in', kurus: incomeKurus, shift: -width - 0.5, text: 'dashboard.income_label' },
            { tone: 'out', kurus: expenseKurus, shift: 0.5, text: 'dashboard.expense_label' },
          ] as const
          return (
            <g key={name}>
              {bars.map(({ tone, kurus, shift, text }) => {
                const barHeight = Math.max(2, Math.round((kurus / highestKurus) * height))
                return (
                  <rect
                    key={tone}
                    className={tone}
                    x={x}
                    y={height - barHeight}
                    width={width}
                    height={barHeight}
                    transform={`translate(${shift})`}
                  >
                    <title>{tooltipStart + t(text, { amount: amountText(kurus) })}</title>
                  </rect>
                )
              })}
              <text x={x} y={height + 16} textAnchor="middle">
                {label}
              </text>
            </g>
          )
        })}
      </svg>
      <div className="hidden-text">
        <table>
          <caption>{title}</caption>
          <thead>
            <tr>
              <th>{t('common.date')}</th>
              <th>{t('common.income')}</th>
              <th>{t('common.expense')}</th>
            </tr>
          </thead>
          <tbody>
            {periods.map(({ name, incomeKurus, expenseKurus }) => (
              <tr key={name}>
                <th scope="row">{name}</th>
                <td>{amountText(incomeKurus)}</td>
                <td>{amountText(expenseKurus)}</td>
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </>
  )
}

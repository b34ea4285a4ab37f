import type { TrendDay } from '../../shared/api/dashboard'
import { monthsShort } from '../../shared/translator'
import { useLanguage, useT } from '../i18n'
import { formatDate } from '../utils/dates'
import type { DisplayAmount } from './Dashboard'

export type TrendDays = 7 | 30

interface TrendBlockProps {
  trend: readonly TrendDay[]
  days: TrendDays
  onDaysChange: (days: TrendDays) => void
  displayAmount: DisplayAmount
}

export function TrendBlock({ trend, days, onDaysChange, displayAmount }: TrendBlockProps) {
  const t = useT()
  const total = (field: 'incomeKurus' | 'expenseKurus') => trend.reduce((sum, day) => sum + day[field], 0)
  return (
    <section className="block">
      <header>
        <h2>{t('dashboard.income_expense_trend')}</h2>
        {trend.length > 0 && (
          <p className="legend">
            <span>
              <i className="dot in" />
              {t('common.income')} <b>{displayAmount(total('incomeKurus'))}</b>
            </span>
            <span>
              <i className="dot out" />
              {t('common.expense')} <b>{displayAmount(total('expenseKurus'))}</b>
            </span>
          </p>
        )}
        <div className="seg">
          {([7, 30] as const).map(choice => (
            <button
              key={choice}
              type="button"
              className="btn small"
              aria-pressed={choice === days}
              onClick={() => onDaysChange(choice)}
            >
              {t(`dashboard.days_${choice}`)}
            </button>
          ))}
        </div>
      </header>
      <TrendChart trend={trend} displayAmount={displayAmount} />
    </section>
  )
}

const BAR_HEIGHT = 80
const WEEK = 7

function TrendChart({ trend, displayAmount }: Pick<TrendBlockProps, 'trend' | 'displayAmount'>) {
  const t = useT()
  const months = monthsShort(useLanguage())
  const highestKurus = Math.max(1, ...trend.flatMap(day => [day.incomeKurus, day.expenseKurus]))
  const barWidth = trend.length <= WEEK ? 14 : 8
  return (
    <>
      {/* The height stays while the first answer is on its way, so nothing below jumps. */}
      <svg className="chart" height="100" aria-hidden="true">
        <line className="axis" x2="100%" y1={BAR_HEIGHT + 0.5} y2={BAR_HEIGHT + 0.5} />
        {trend.map(({ date, incomeKurus, expenseKurus }, index) => {
          const x = `${((index + 0.5) * 100) / trend.length}%`
          const bar = { x, width: barWidth, highestKurus }
          const isLabelled = trend.length <= WEEK || index === 0 || (index + 1) % 5 === 0
          return (
            <g key={date}>
              <Bar {...bar} tone="in" kurus={incomeKurus} shift={-barWidth - 1}>
                {t('dashboard.income_label', { amount: displayAmount(incomeKurus) })}
              </Bar>
              <Bar {...bar} tone="out" kurus={expenseKurus} shift={1}>
                {t('dashboard.expense_label', { amount: displayAmount(expenseKurus) })}
              </Bar>
              {isLabelled && (
                <text x={x} y="96" textAnchor="middle">
                  {Number(date.slice(8))} {months[Number(date.slice(5, 7)) - 1]}
                </text>
              )}
            </g>
          )
        })}
      </svg>
      <table className="hidden-text">
        <caption>{t('dashboard.income_expense_trend')}</caption>
        <thead>
          <tr>
            <th>{t('common.date')}</th>
            <th>{t('common.income')}</th>
            <th>{t('common.expense')}</th>
          </tr>
        </thead>
        <tbody>
          {trend.map(({ date, incomeKurus, expenseKurus }) => (
            <tr key={date}>
              <th scope="row">{formatDate(date)}</th>
              <td>{displayAmount(incomeKurus)}</td>
              <td>{displayAmount(expenseKurus)}</td>
            </tr>
          ))}
        </tbody>
      </table>
    </>
  )
}

interface BarProps {
  tone: 'in' | 'out'
  x: string
  width: number
  shift: number
  kurus: number
  highestKurus: number
  children: string
}

function Bar({ tone, x, width, shift, kurus, highestKurus, children }: BarProps) {
  const height = Math.max(2, Math.round((kurus / highestKurus) * BAR_HEIGHT))
  return (
    <rect
      className={tone}
      x={x}
      y={BAR_HEIGHT - height}
      width={width}
      height={height}
      transform={`translate(${shift})`}
    >
      <title>{children}</title>
    </rect>
  )
}

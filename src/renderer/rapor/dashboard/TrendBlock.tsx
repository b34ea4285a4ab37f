import type { TrendDay } from '../../../shared/api/rapor/dashboard'
import { sumOf } from '../../../shared/arithmetic'
import { monthsShort } from '../../../shared/translator'
import { useLanguage, useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { IncomeExpenseChart } from '../../kit/IncomeExpenseChart'
import { formatDate } from '../../utils/dates'
import type { DisplayAmount, TrendDays } from './useDashboardData'

interface TrendBlockProps extends TrendChartProps {
  days: TrendDays
  onDaysChange: (days: TrendDays) => void
}

export function TrendBlock({ data, days, onDaysChange, displayAmount }: TrendBlockProps) {
  const t = useT()
  const total = (side: 'incomeKurus' | 'expenseKurus') => sumOf(data, day => day[side])
  return (
    <Block
      title={t('dashboard.income_expense_trend')}
      aside={
        <>
          {data.length > 0 && (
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
        </>
      }
    >
      {data.length > 0 && <TrendChart data={data} displayAmount={displayAmount} />}
    </Block>
  )
}

interface TrendChartProps {
  data: readonly TrendDay[]
  displayAmount: DisplayAmount
}

const WEEK = 7

function TrendChart({ data, displayAmount }: TrendChartProps) {
  const t = useT()
  const months = monthsShort(useLanguage())
  return (
    <IncomeExpenseChart
      title={t('dashboard.income_expense_trend')}
      height={80}
      amountText={displayAmount}
      periods={data.map(({ date, ...sums }, index) => {
        const isLabelled = data.length <= WEEK || index === 0 || (index + 1) % 5 === 0
        return {
          name: formatDate(date),
          label: isLabelled ? `${Number(date.slice(8))} ${months[Number(date.slice(5, 7)) - 1]}` : '',
          ...sums,
        }
      })}
    />
  )
}

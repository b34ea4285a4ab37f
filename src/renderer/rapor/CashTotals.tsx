import { type TextKey, useT } from '../i18n'
import { Figures } from '../kit/Figures'
import { formatCurrency } from '../utils/money'

export interface CashSums {
  incomeKurus: number
  expenseKurus: number
  netKurus: number
}

/** A period's income, its expense and what is left of them. */
export function CashTotals({ sums, netLabel }: { sums: CashSums; netLabel: TextKey }) {
  const t = useT()
  const { incomeKurus, expenseKurus, netKurus } = sums
  return (
    <Figures
      small
      figures={[
        { label: t('raporlar.total_income'), value: formatCurrency(incomeKurus), tone: 'in' },
        { label: t('raporlar.total_expense'), value: formatCurrency(expenseKurus), tone: 'out' },
        { label: t(netLabel), value: formatCurrency(netKurus), tone: netKurus < 0 ? 'out' : undefined, isTotal: true },
      ]}
    />
  )
}

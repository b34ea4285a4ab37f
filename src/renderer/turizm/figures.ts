import { type TextKey, t } from '../i18n'
import type { Fact } from '../kit/Facts'
import { formatCurrency } from '../utils/money'
import { formatPercent } from '../utils/parseNumber'

/** The pieces that the travel office's figure rows and facts are put together from. */

export function moneyFigure(label: TextKey, kurus: number) {
  return { label: t(label), value: formatCurrency(kurus) }
}

/** Income, expense and what is left of them. */
export function resultFigures(totals: { incomeKurus: number; expenseKurus: number }, netLabel: TextKey) {
  const netKurus = totals.incomeKurus - totals.expenseKurus
  return [
    moneyFigure('turizm.total_income', totals.incomeKurus),
    moneyFigure('turizm.total_expense', totals.expenseKurus),
    { ...moneyFigure(netLabel, netKurus), tone: netKurus < 0 ? 'out' : 'in', isTotal: true } as const,
  ]
}

/** "Price: 900,00 ₺ · Paid: 300,00 ₺" */
export function amountsLine(...amounts: [label: TextKey, kurus: number][]): string {
  return amounts.map(([label, kurus]) => `${t(label)}: ${formatCurrency(kurus)}`).join(' · ')
}

export function commissionRateText(basisPoints: number): string {
  return `(${formatPercent(basisPoints / 100)})`
}

/** A fact that is left out while it is empty; to be spread into the others. */
export function optionalFact(label: TextKey, value: string | null): Fact[] {
  return value ? [[t(label), value]] : []
}

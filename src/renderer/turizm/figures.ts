import { type TextKey, t } from '../i18n'
import type { Column } from '../kit/DataTable'
import type { Fact } from '../kit/Facts'
import { formatDate } from '../utils/dates'
import { formatCurrency } from '../utils/money'
import { formatRate } from '../utils/parseNumber'

/** The pieces that the travel office's tables and figure rows are put together from. */

type FieldOf<Row, Value> = { [Field in keyof Row]-?: Row[Field] extends Value ? Field : never }[keyof Row] & string
type Header<Row> = Column<Row>['header']

/** Columns that show one field of a row: `const { text, date, money } = columnsOf<Tour>()`. */
export function columnsOf<Row>() {
  return {
    text: (key: FieldOf<Row, string | null>, header: Header<Row>, kind?: Column<Row>['kind']): Column<Row> => ({
      key,
      header,
      cell: row => row[key] as string | null,
      kind,
    }),
    date: (key: FieldOf<Row, string | null>, header: Header<Row>): Column<Row> => ({
      key,
      header,
      cell: row => formatDate(row[key] as string | null),
    }),
    money: (
      key: FieldOf<Row, number | null | undefined>,
      header: Header<Row>,
      kind: 'number' | 'amount' = 'number',
    ): Column<Row> => ({ key, header, cell: row => formatCurrency(row[key] as number), kind }),
  }
}

/** Two columns in one cell of a wide table. */
export function over<Row>(upper: Column<Row>, lower: Column<Row>): Column<Row> {
  return { ...upper, below: lower }
}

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
  return `(${t('common.percent_value', { value: formatRate(basisPoints / 100) })})`
}

export function sumOf<Row>(rows: readonly Row[], amountOf: (row: Row) => number | undefined): number {
  return rows.reduce((sum, row) => sum + (amountOf(row) ?? 0), 0)
}

/** A fact that is left out while it is empty; to be spread into the others. */
export function optionalFact(label: TextKey, value: string | null): Fact[] {
  return value ? [[t(label), value]] : []
}

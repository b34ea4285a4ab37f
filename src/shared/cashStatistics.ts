/** Sums over the rows of a cash report, for its charts and for its workbook alike. */

interface ReportedRow {
  transaction_date: string
  transaction_type: 'income' | 'expense'
  amount_kurus: number
}

export interface LabelledSum {
  label: string
  kurus: number
}

export interface MonthSum {
  /** YYYY-MM */
  month: string
  incomeKurus: number
  expenseKurus: number
}

/** Whole per cent, halves upwards; 0 when there is nothing to take a share of. */
export function percentOf(part: number, whole: number): number {
  return whole > 0 ? Math.round((part / whole) * 100) : 0
}

/** Largest first. Equal sums stay in the order in which their labels first occur. */
export function sumByLabel<Row extends ReportedRow>(
  rows: readonly Row[],
  type: ReportedRow['transaction_type'],
  labelOf: (row: Row) => string,
): LabelledSum[] {
  const sums = new Map<string, number>()
  for (const row of rows) {
    if (row.transaction_type !== type) continue
    const label = labelOf(row)
    sums.set(label, (sums.get(label) ?? 0) + row.amount_kurus)
  }
  return [...sums].map(([label, kurus]) => ({ label, kurus })).sort((a, b) => b.kurus - a.kurus)
}

/** The months that have rows, the earliest first. */
export function sumByMonth(rows: readonly ReportedRow[]): MonthSum[] {
  const months = new Map<string, MonthSum>()
  for (const { transaction_date, transaction_type, amount_kurus } of rows) {
    const month = transaction_date.slice(0, 7)
    const sum = months.get(month) ?? { month, incomeKurus: 0, expenseKurus: 0 }
    if (transaction_type === 'income') sum.incomeKurus += amount_kurus
    else sum.expenseKurus += amount_kurus
    months.set(month, sum)
  }
  return [...months.values()].sort((a, b) => (a.month < b.month ? -1 : 1))
}

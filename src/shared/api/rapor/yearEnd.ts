import type { DocumentTotals } from './trade'

interface CashTotals {
  incomeKurus: number
  expenseKurus: number
  netKurus: number
}

export interface YearEndMonth extends CashTotals {
  /** 1 to 12. */
  month: number
  label: string
  salesKurus: number
  purchasesKurus: number
}

export interface YearEndReport {
  year: number
  cashSummary: CashTotals
  salesSummary: DocumentTotals
  purchaseSummary: DocumentTotals
  /** January to December. */
  monthlyBreakdown: YearEndMonth[]
}

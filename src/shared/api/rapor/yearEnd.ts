import type { NetCashTotals } from '../kasa'
import type { DocumentTotals } from './trade'

export interface YearEndMonth extends NetCashTotals {
  /** 1 to 12. */
  month: number
  label: string
  salesKurus: number
  purchasesKurus: number
}

export interface YearEndReport {
  year: number
  cashSummary: NetCashTotals
  salesSummary: DocumentTotals
  purchaseSummary: DocumentTotals
  /** January to December. */
  monthlyBreakdown: YearEndMonth[]
}

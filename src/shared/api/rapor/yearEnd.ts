interface TradeYearSummary {
  totalKurus: number
  /** Money that reached or left the cash book, cleared cheques included. */
  cashKurus: number
  /** Cheques that are not cleared. */
  checkKurus?: number
  /** On account. */
  cariKurus: number
  count: number
}

export interface YearEndReport {
  year: number
  cashSummary: { incomeKurus: number; expenseKurus: number; netKurus: number }
  salesSummary: TradeYearSummary
  purchaseSummary: TradeYearSummary
  /** January to December. */
  monthlyBreakdown: {
    label: string
    incomeKurus: number
    expenseKurus: number
    netKurus: number
    salesKurus: number
    purchasesKurus: number
  }[]
}

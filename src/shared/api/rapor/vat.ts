import type { DateRange } from '../contract'

/** A month, or else a period with both ends. */
export interface VatFilters extends DateRange {
  year?: number | null
  month?: number | null
}

export interface VatAmounts {
  sales_base_kurus: number
  sales_vat_kurus: number
  purchase_base_kurus: number
  purchase_vat_kurus: number
}

export interface VatRateRow extends VatAmounts {
  rate: number
}

export interface VatSummary extends Required<DateRange> {
  /** While VAT is not tracked, the summary is empty. */
  enabled: boolean
  /** The highest rate first. */
  rows: VatRateRow[]
  /** Below zero, `payable_kurus` is carried forward. */
  totals: VatAmounts & { payable_kurus: number }
}

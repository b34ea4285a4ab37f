import type { CheckStatus } from '../cek'
import type { DateRange } from '../contract'
import type { Product, ProductFilters } from '../stok'
import type { DocumentHeader, PaymentType, Purchase, Sale } from '../trade'

/** How a sum was paid. The three parts add up to it, and so do the seven types. */
export interface PaymentSplit {
  /** Money that reached or left the cash book, cleared cheques included. */
  cashKurus: number
  /** On account. */
  cariKurus: number
  /** Cheques that are not cleared: pending, bounced, cancelled or deleted. */
  checkKurus: number
  byPaymentType: Record<PaymentType | 'cek_cleared', number>
}

export interface PaymentPart {
  payment_type: PaymentType
  amount_kurus: number
}

export interface DocumentTotals extends PaymentSplit {
  count: number
  totalKurus: number
}

/** What a summary tells of a document. It lists whole years, where every further column is felt. */
interface ListedDocument
  extends Pick<
    DocumentHeader,
    'id' | 'payment_type' | 'total_kurus' | 'vat_total_kurus' | 'is_cancelled' | 'cari_account_name'
  > {
  check_status: CheckStatus | null
}

export interface SummarySale extends ListedDocument, Pick<Sale, 'sale_no' | 'sale_date'> {
  /** What a tab's guests had paid before it became this sale. */
  prepaid_kurus: number
  /** Null without deposits: all of it was paid in its own type. */
  payment_parts: PaymentPart[] | null
}

export interface SummaryPurchase extends ListedDocument, Pick<Purchase, 'purchase_no' | 'purchase_date'> {}

export type SummaryDocument = SummarySale | SummaryPurchase

export interface SummaryFigures extends DocumentTotals, Required<DateRange> {
  /** Of all lines, whatever their units. */
  totalQuantityMilliunit: number
}

export interface SalesSummaryReport extends SummaryFigures {
  sales: SummarySale[]
}

export interface PurchaseSummaryReport extends SummaryFigures {
  purchases: SummaryPurchase[]
}

export type SummaryReport = SalesSummaryReport | PurchaseSummaryReport

/** Newest first. */
export const listedDocuments = (report: SummaryReport): SummaryDocument[] =>
  'sales' in report ? report.sales : report.purchases

export interface TopSellingFilters extends DateRange {
  limit?: number | string | null
}

export interface TopSellingRow {
  product_id: number
  product_name: string
  unit: string
  quantity_milliunit: number
  /** Less discounts and without VAT. */
  total_kurus: number
  sale_count: number
}

export type StockReportFilters = Pick<ProductFilters, 'search' | 'category'>

export interface StockStatusRow extends Product {
  /** In the core's language. */
  status: string
}

import type { DateRange } from '../../../shared/api/contract'
import type {
  DocumentTotals,
  PaymentPart,
  PurchaseSummaryReport,
  SalesSummaryReport,
  SummaryDocument,
  SummaryFigures,
  SummaryPurchase,
  SummarySale,
  TopSellingFilters,
  TopSellingRow,
} from '../../../shared/api/rapor/trade'
import { readList } from '../../database/lists'
import { type DocumentKind, PURCHASE, SALE } from './kinds'
import { fromLinesOf, JOIN_CHECK, liveDocumentsOf } from './rapor/liveDocuments'
import { addToPaymentSplit, newPaymentSplit } from './rapor/paymentSplit'
import { loadDepositPartsBySale, paymentPartsOf, sumOfParts } from './rapor/salePaymentParts'

export { fromLinesOf, liveDocumentsOf, paymentPartsOf }

const TOP_SELLERS = 10

type PaidDocument = Pick<SummaryDocument, 'id' | 'payment_type' | 'total_kurus' | 'check_status'>
type Deposits = ReadonlyMap<number, PaymentPart[]>

export function getSalesSummaryReport(period: DateRange = {}): SalesSummaryReport {
  const sales = listLiveDocuments<SummarySale>(SALE, period)
  const deposits = depositsOf(SALE, period)
  for (const sale of sales) {
    const paidBefore = deposits.get(sale.id)
    sale.prepaid_kurus = sumOfParts(paidBefore)
    sale.payment_parts = paidBefore ? paymentPartsOf(sale, paidBefore) : null
  }
  return { ...figuresOf(SALE, period, totalsOf(sales, deposits)), sales }
}

export function getPurchaseSummaryReport(period: DateRange = {}): PurchaseSummaryReport {
  const purchases = listLiveDocuments<SummaryPurchase>(PURCHASE, period)
  return { ...figuresOf(PURCHASE, period, totalsOf(purchases)), purchases }
}

/** The totals of a summary without its list, and what each month (YYYY-MM) adds to them. */
export function getTotalsByMonth(
  kind: DocumentKind,
  period: DateRange,
): { totals: DocumentTotals; kurusByMonth: Map<string, number> } {
  const { condition, values } = liveDocumentsOf(kind, period)
  const documents = readList<PaidDocument & { month: string }>(
    `SELECT doc.id, doc.payment_type, doc.total_kurus, cheque.status AS check_status,
       substr(doc.${kind.dateColumn}, 1, 7) AS month
     FROM ${kind.table} doc ${JOIN_CHECK} WHERE ${condition}`,
    values,
  )
  const kurusByMonth = new Map<string, number>()
  for (const { month, total_kurus } of documents) kurusByMonth.set(month, (kurusByMonth.get(month) ?? 0) + total_kurus)
  return { totals: totalsOf(documents, depositsOf(kind, period)), kurusByMonth }
}

/** Under their present names, also where they have been deleted since. */
export function getTopSellingProductsReport({ limit, ...period }: TopSellingFilters = {}): TopSellingRow[] {
  const sales = liveDocumentsOf(SALE, period)
  return readList<TopSellingRow>(
    `SELECT product_id, name AS product_name, unit, quantity_milliunit, total_kurus, sale_count
     FROM (
       SELECT line.product_id, TOTAL(line.quantity_milliunit) AS quantity_milliunit,
         TOTAL(line.line_total_kurus) AS total_kurus, COUNT(DISTINCT line.sale_id) AS sale_count
       ${fromLinesOf(SALE, sales)} GROUP BY line.product_id
     ) JOIN products ON products.id = product_id
     ORDER BY total_kurus DESC, product_id LIMIT @limit`,
    { ...sales.values, limit: rowLimitOf(Number(limit)) },
  )
}

function listLiveDocuments<Row extends SummaryDocument>(kind: DocumentKind, period: DateRange): Row[] {
  const { condition, values } = liveDocumentsOf(kind, period)
  return readList<Row>(
    `SELECT doc.id, doc.${kind.numberColumn}, doc.${kind.dateColumn}, doc.payment_type, doc.total_kurus,
       doc.vat_total_kurus, doc.is_cancelled, cari.name AS cari_account_name, cheque.status AS check_status
     FROM ${kind.table} doc LEFT JOIN cari_accounts cari ON cari.id = doc.cari_account_id ${JOIN_CHECK}
     WHERE ${condition} ORDER BY doc.${kind.dateColumn} DESC, doc.id DESC`,
    values,
  )
}

function depositsOf(kind: DocumentKind, period: DateRange): Deposits {
  return kind === SALE ? loadDepositPartsBySale(liveDocumentsOf(SALE, period)) : new Map()
}

function totalsOf(documents: readonly PaidDocument[], deposits?: Deposits): DocumentTotals {
  const totals = { count: documents.length, totalKurus: 0, ...newPaymentSplit() }
  for (const document of documents) {
    totals.totalKurus += document.total_kurus
    for (const part of paymentPartsOf(document, deposits?.get(document.id))) {
      addToPaymentSplit(totals, part.payment_type, part.amount_kurus, document.check_status)
    }
  }
  return totals
}

function figuresOf(kind: DocumentKind, period: DateRange, totals: DocumentTotals): SummaryFigures {
  const documents = liveDocumentsOf(kind, period)
  const [quantity] = readList<{ totalQuantityMilliunit: number }>(
    `SELECT TOTAL(line.quantity_milliunit) AS totalQuantityMilliunit ${fromLinesOf(kind, documents)}`,
    documents.values,
  )
  return { date_from: period.date_from || null, date_to: period.date_to || null, ...totals, ...quantity! }
}

function rowLimitOf(asked: number): number {
  return asked > 0 ? Math.min(Math.max(1, Math.floor(asked)), Number.MAX_SAFE_INTEGER) : TOP_SELLERS
}

import type { DateRange } from '../../../shared/api/contract'
import type { VatAmounts, VatFilters, VatRateRow, VatSummary } from '../../../shared/api/rapor/vat'
import { sumOf } from '../../../shared/arithmetic'
import { readList } from '../../database/lists'
import { daysInMonth, monthKey } from '../../utils/dateUtils'
import { getVatEnabled } from '../settings/vatSettings'
import { type DocumentKind, PURCHASE, SALE } from '../trade/kinds'
import { fromLinesOf, liveDocumentsOf } from '../trade/satisAlisRaporService'

interface RateSums {
  rate: number
  baseKurus: number
  vatKurus: number
}

/** By the dates of the documents, whenever their money moved. The cash book knows no VAT. */
export function getVatSummary({ year, month, date_from, date_to }: VatFilters = {}): VatSummary {
  const period = year && month ? monthRange(year, month) : { date_from: date_from || null, date_to: date_to || null }
  const enabled = getVatEnabled()
  const rows = enabled && period.date_from && period.date_to ? rateRowsOf(period) : []
  return { enabled, ...period, rows, totals: totalsOf(rows) }
}

function monthRange(year: number, month: number): Required<DateRange> {
  const key = monthKey(year, month)
  return { date_from: `${key}-01`, date_to: `${key}-${daysInMonth(year, month)}` }
}

function rateRowsOf(period: DateRange): VatRateRow[] {
  const sales = sumByRate(SALE, period)
  const purchases = sumByRate(PURCHASE, period)
  const rates = [...new Set([...sales.keys(), ...purchases.keys()])].sort((a, b) => b - a)
  return rates.map(rate => ({
    rate,
    sales_base_kurus: sales.get(rate)?.baseKurus ?? 0,
    sales_vat_kurus: sales.get(rate)?.vatKurus ?? 0,
    purchase_base_kurus: purchases.get(rate)?.baseKurus ?? 0,
    purchase_vat_kurus: purchases.get(rate)?.vatKurus ?? 0,
  }))
}

function sumByRate(kind: DocumentKind, period: DateRange): Map<number, RateSums> {
  const documents = liveDocumentsOf(kind, period)
  const sums = readList<RateSums>(
    `SELECT line.vat_rate AS rate, TOTAL(line.line_total_kurus) AS baseKurus, TOTAL(line.vat_amount_kurus) AS vatKurus
     ${fromLinesOf(kind, documents)} GROUP BY 1`,
    documents.values,
  )
  return new Map(sums.map(sum => [sum.rate, sum]))
}

function totalsOf(rows: readonly VatRateRow[]): VatSummary['totals'] {
  const total = (field: keyof VatAmounts) => sumOf(rows, row => row[field])
  return {
    sales_base_kurus: total('sales_base_kurus'),
    sales_vat_kurus: total('sales_vat_kurus'),
    purchase_base_kurus: total('purchase_base_kurus'),
    purchase_vat_kurus: total('purchase_vat_kurus'),
    payable_kurus: total('sales_vat_kurus') - total('purchase_vat_kurus'),
  }
}

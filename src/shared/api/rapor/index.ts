import type { BalanceReportRow, CariAccountFilters, DueSection, DueTrackingReport } from '../cari'
import { type DateRange, request } from '../contract'
import type { PropertyFilters } from '../emlak'
import type { ExportResult } from '../files'
import type { CashRangeFilters, CashRangeReport, DailyCashReport, MonthlyCashReport } from '../kasa'
import type { RestoranReportFilters } from '../restoran'
import { isNonEmptyString, isOptionalPositiveInt, isPlainObject, isPositiveInt, isString } from '../rules'
import type { Product } from '../stok'
import type { TurizmReportFilters, TurizmReportType } from '../turizm'
import type { SearchResult } from './search'
import type {
  PurchaseSummaryReport,
  SalesSummaryReport,
  StockReportFilters,
  StockStatusRow,
  TopSellingFilters,
  TopSellingRow,
} from './trade'
import type { VatFilters, VatSummary } from './vat'
import type { YearEndReport } from './yearEnd'

export type CariBalanceFilters = Pick<CariAccountFilters, 'search' | 'account_type'>

/** What each report's workbook is filtered by. */
export interface ReportFilters extends Record<TurizmReportType, TurizmReportFilters> {
  stockStatus: StockReportFilters
  criticalStock: StockReportFilters
  salesSummary: DateRange
  purchaseSummary: DateRange
  topSellingProducts: TopSellingFilters
  yearEndReport: { year?: number | null }
  cariBalance: CariBalanceFilters
  vadeTakibi: { sections: DueSection[] }
  dailyCash: { date?: string | null; cash_account_id?: number | null }
  cashRange: CashRangeFilters
  monthlyCash: { year?: number | null; month?: number | null; cash_account_id?: number | null }
  restoranReport: RestoranReportFilters
  emlakReport: PropertyFilters
  rentReport: { month?: string }
}
export type ReportType = keyof ReportFilters

export const rapor = {
  cariBalance: request<(filters: CariBalanceFilters) => BalanceReportRow[]>('rapor:cariBalance', isPlainObject),
  vadeTakibi: request<(rowsPerSection?: number | null) => DueTrackingReport>('rapor:vadeTakibi', isOptionalPositiveInt),
  dailyCash: request<(date: string, cashAccountId?: number | null) => DailyCashReport>(
    'rapor:dailyCash',
    isNonEmptyString,
    isOptionalPositiveInt,
  ),
  cashRange: request<(filters: CashRangeFilters) => CashRangeReport>('rapor:cashRange', isPlainObject),
  monthlyCash: request<(year: number, month: number, cashAccountId?: number | null) => MonthlyCashReport>(
    'rapor:monthlyCash',
    isPositiveInt,
    isPositiveInt,
    isOptionalPositiveInt,
  ),
  stockStatus: request<(filters: StockReportFilters) => StockStatusRow[]>('rapor:stockStatus', isPlainObject),
  criticalStock: request<(filters: StockReportFilters) => Product[]>('rapor:criticalStock', isPlainObject),
  salesSummary: request<(period: DateRange) => SalesSummaryReport>('rapor:salesSummary', isPlainObject),
  purchaseSummary: request<(period: DateRange) => PurchaseSummaryReport>('rapor:purchaseSummary', isPlainObject),
  topSelling: request<(filters: TopSellingFilters) => TopSellingRow[]>('rapor:topSelling', isPlainObject),
  yearEnd: request<(year: number) => YearEndReport>('rapor:yearEnd', isPositiveInt),
  vatSummary: request<(filters: VatFilters) => VatSummary>('rapor:vatSummary', isPlainObject),
  search: request<(query: string) => SearchResult[]>('rapor:search', isString),
  exportExcel: request<(type: ReportType, filters: ReportFilters[ReportType]) => ExportResult>(
    'rapor:exportExcel',
    isNonEmptyString,
    isPlainObject,
  ),
  getExportFolder: request<() => string>('rapor:getExportFolder'),
  openExportFolder: request<() => { success: true; folder: string }>('rapor:openExportFolder'),
}

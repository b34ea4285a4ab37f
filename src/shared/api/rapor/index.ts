import type { BalanceReportRow, CariAccountFilters, DueSection, DueTrackingReport } from '../cari'
import { request } from '../contract'
import type { ExportResult } from '../files'
import type { CashRangeFilters, CashRangeReport, DailyCashReport, MonthlyCashReport } from '../kasa'
import { isNonEmptyString, isOptionalPositiveInt, isPlainObject, isPositiveInt } from '../rules'
import type { TurizmReportFilters, TurizmReportType } from '../turizm'

export type CariBalanceFilters = Pick<CariAccountFilters, 'search' | 'account_type'>

/** What each report's workbook is filtered by. */
export interface ReportFilters extends Record<TurizmReportType, TurizmReportFilters> {
  cariBalance: CariBalanceFilters
  vadeTakibi: { sections: DueSection[] }
  dailyCash: { date?: string | null; cash_account_id?: number | null }
  cashRange: CashRangeFilters
  monthlyCash: { year?: number | null; month?: number | null; cash_account_id?: number | null }
}
export type ReportType = keyof ReportFilters

export const rapor = {
  cariBalance: request<(filters: CariBalanceFilters) => BalanceReportRow[]>('rapor:cariBalance', isPlainObject),
  vadeTakibi: request<() => DueTrackingReport>('rapor:vadeTakibi'),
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
  exportExcel: request<(type: ReportType, filters: ReportFilters[ReportType]) => ExportResult>(
    'rapor:exportExcel',
    isNonEmptyString,
    isPlainObject,
  ),
  getExportFolder: request<() => string>('rapor:getExportFolder'),
  openExportFolder: request<() => { success: true; folder: string }>('rapor:openExportFolder'),
}

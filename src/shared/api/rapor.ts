import type { BalanceReportRow, CariAccountFilters, DueSection, DueTrackingReport } from './cari'
import { request } from './contract'
import type { ExportResult } from './files'
import { isNonEmptyString, isPlainObject } from './rules'

export type CariBalanceFilters = Pick<CariAccountFilters, 'search' | 'account_type'>

/** What each report's workbook is filtered by. */
export interface ReportFilters {
  cariBalance: CariBalanceFilters
  vadeTakibi: { sections: DueSection[] }
}
export type ReportType = keyof ReportFilters

export const rapor = {
  cariBalance: request<(filters: CariBalanceFilters) => BalanceReportRow[]>('rapor:cariBalance', isPlainObject),
  vadeTakibi: request<() => DueTrackingReport>('rapor:vadeTakibi'),
  exportExcel: request<(type: ReportType, filters: ReportFilters[ReportType]) => ExportResult>(
    'rapor:exportExcel',
    isNonEmptyString,
    isPlainObject,
  ),
  getExportFolder: request<() => string>('rapor:getExportFolder'),
  openExportFolder: request<() => { success: true; folder: string }>('rapor:openExportFolder'),
}

/*
 * Turns a report type and its filters into an Excel file. The builders of the different areas are
 * merged into one table; the chosen one delivers its sheets as data, which are then styled,
 * gathered in a workbook and written to the subfolder of the report. A report that names a VAT
 * period gets one more sheet at the end while VAT is enabled.
 */
import type { ExportResult } from '../../../shared/api/files'
import type { ReportFilters, ReportType } from '../../../shared/api/rapor'
import { t } from '../../i18n'
import { CARI_REPORTS } from '../reportBuilders/cariBuilders'
import { EMLAK_REPORTS } from '../reportBuilders/emlakBuilders'
import { KASA_REPORTS } from '../reportBuilders/kasaBuilders'
import type { Report, Reports } from '../reportBuilders/report'
import { RESTORAN_REPORTS } from '../reportBuilders/restoranBuilders'
import { TRADE_REPORTS } from '../reportBuilders/satisAlisBuilders'
import { STOK_REPORTS } from '../reportBuilders/stokBuilders'
import { TURIZM_REPORTS } from '../reportBuilders/turizmBuilders'
import { buildVatSheet } from '../reportBuilders/vatBuilders'
import { YEAR_END_REPORTS } from '../reportBuilders/yearEndBuilder'
import { exportSubfolder } from '../workbook/exportFolder'
import { appendSheet, buildStyledWorksheet, todayFileSuffix, type Workbook, writeSheets } from '../workbook/xlsxHelpers'
import { getVatSummary } from './vatSummaryService'

const REPORTS: Reports<ReportType> = {
  ...CARI_REPORTS,
  ...KASA_REPORTS,
  ...STOK_REPORTS,
  ...TRADE_REPORTS,
  ...YEAR_END_REPORTS,
  ...TURIZM_REPORTS,
  ...EMLAK_REPORTS,
  ...RESTORAN_REPORTS,
}

export async function exportReportToExcel(type: ReportType, filters: ReportFilters[ReportType]): Promise<ExportResult> {
  // Keys inherited by every object, such as 'constructor', are not reports, so own keys alone are
  // accepted.
  if (!Object.hasOwn(REPORTS, type)) throw new Error(t('export.err_invalid_report_type'))
  const report = REPORTS[type] as Report<ReportFilters[ReportType]>
  const { main, extra = [], vatPeriod } = report.build(filters)
  const vat = vatPeriod && getVatSummary(vatPeriod)
  // This extends the builder's own array if there is one, so a builder has to return a new array
  // on each call; a shared one would collect VAT sheets.
  if (vat?.enabled) extra.push({ name: t('export.sheet_vat'), sheet: buildVatSheet(vat) })
  const workbook: Workbook = []
  // The main sheet goes in first and is the only one with the letterhead.
  appendSheet(workbook, buildStyledWorksheet({ ...main, letterhead: true }), t(report.sheetName))
  for (const { name, sheet } of extra) appendSheet(workbook, buildStyledWorksheet(sheet), name)
  return writeSheets(workbook, {
    folder: exportSubfolder(report.subfolder),
    fileName: buildExportFileName(report.filePrefix),
    // The cash reports share a prefix, and the time in the name is no finer than a second.
    ifTaken: 'number',
  })
}

/** kasa-raporu-2026-03-07-09-05-02.xlsx */
function buildExportFileName(filePrefix: string): string {
  // A string pattern replaces the first underscore only.
  return `${filePrefix}-${todayFileSuffix().replace('_', '-')}.xlsx`
}

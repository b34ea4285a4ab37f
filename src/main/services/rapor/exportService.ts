import type { ExportResult } from '../../../shared/api/files'
import type { ReportFilters, ReportType } from '../../../shared/api/rapor'
import type { ServiceKind, TurizmReportFilters } from '../../../shared/api/turizm'
import { type TextKey, t } from '../../i18n'
import { getCariBalanceReport, getVadeTakibi } from '../cari/cariRaporService'
import { getCashRangeReport, getDailyCashReport, getMonthlyCashReport } from '../kasa/kasaRaporService'
import { buildCariBalanceSheet, buildVadeTakibiSheet } from '../reportBuilders/cariBuilders'
import {
  buildCashRangeSheet,
  buildCashRangeStatsSheet,
  buildDailyCashSheet,
  buildMonthlyCashSheet,
  buildMonthlyCashStatsSheet,
} from '../reportBuilders/kasaBuilders'
import { buildServiceReportSheet, buildTourReportSheet, buildTourStatsSheet } from '../reportBuilders/turizmBuilders'
import { getServiceReport, getTourReport } from '../turizm/turizmRaporService'
import { type ExportArea, exportSubfolder } from '../workbook/exportFolder'
import {
  appendSheet,
  buildStyledWorksheet,
  type SheetDef,
  todayFileSuffix,
  type Workbook,
  writeSheets,
} from '../workbook/xlsxHelpers'

interface ReportSheets {
  main: SheetDef
  /** Further sheets, in their order; they carry no letterhead. */
  extra?: { name: string; sheet: SheetDef }[]
}

interface Report<Filters> {
  filePrefix: string
  subfolder: ExportArea
  sheetName: TextKey
  /** Reads the data again, so the workbook never shows older figures than the books hold. */
  build: (filters: Filters) => ReportSheets
}

const REPORTS: { [Type in ReportType]: Report<ReportFilters[Type]> } = {
  cariBalance: {
    filePrefix: 'cari-ozet',
    subfolder: 'cari',
    sheetName: 'export.sheet_rpt_cariBalance',
    build: filters => ({ main: buildCariBalanceSheet(getCariBalanceReport(filters)) }),
  },
  vadeTakibi: {
    filePrefix: 'vade-takibi-raporu',
    subfolder: 'cari',
    sheetName: 'export.sheet_rpt_vadeTakibi',
    build: filters => ({ main: buildVadeTakibiSheet(getVadeTakibi(), filters) }),
  },
  dailyCash: {
    filePrefix: 'kasa-raporu',
    subfolder: 'kasa',
    sheetName: 'export.sheet_rpt_dailyCash',
    build: ({ date, cash_account_id }) => ({ main: buildDailyCashSheet(getDailyCashReport(date, cash_account_id)) }),
  },
  cashRange: {
    filePrefix: 'kasa-raporu',
    subfolder: 'kasa',
    sheetName: 'export.sheet_rpt_cashRange',
    build: filters => {
      const report = getCashRangeReport(filters)
      return {
        main: buildCashRangeSheet(report),
        extra: report.transactions.length > 0 ? [statistics(buildCashRangeStatsSheet(report))] : [],
      }
    },
  },
  monthlyCash: {
    filePrefix: 'kasa-raporu',
    subfolder: 'kasa',
    sheetName: 'export.sheet_rpt_monthlyCash',
    build: ({ year, month, cash_account_id }) => {
      const report = getMonthlyCashReport(year, month, cash_account_id)
      return {
        main: buildMonthlyCashSheet(report),
        extra: report.days.length > 0 ? [statistics(buildMonthlyCashStatsSheet(report))] : [],
      }
    },
  },
  tourReport: {
    filePrefix: 'tur-raporu',
    subfolder: 'turizm',
    sheetName: 'export.sheet_rpt_tourReport',
    build: filters => {
      const report = getTourReport(filters)
      return {
        main: buildTourReportSheet(report),
        extra: report.count > 0 ? [statistics(buildTourStatsSheet(report))] : [],
      }
    },
  },
  hotelReport: serviceReport('hotel', 'otel-raporu', 'export.sheet_rpt_hotelReport'),
  vehicleRentalReport: serviceReport('vehicle', 'arac-kiralama-raporu', 'export.sheet_rpt_vehicleRentalReport'),
  visaReport: serviceReport('visa', 'vize-raporu', 'export.sheet_rpt_visaReport'),
  insuranceReport: serviceReport('insurance', 'sigorta-raporu', 'export.sheet_rpt_insuranceReport'),
}

export async function exportReportToExcel(type: ReportType, filters: ReportFilters[ReportType]): Promise<ExportResult> {
  if (!Object.hasOwn(REPORTS, type)) throw new Error(t('export.err_invalid_report_type'))
  const report = REPORTS[type] as Report<ReportFilters[ReportType]>
  const { main, extra = [] } = report.build(filters)
  const workbook: Workbook = []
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
  return `${filePrefix}-${todayFileSuffix().replace('_', '-')}.xlsx`
}

function serviceReport(kind: ServiceKind, filePrefix: string, sheetName: TextKey): Report<TurizmReportFilters> {
  return {
    filePrefix,
    subfolder: 'turizm',
    sheetName,
    build: filters => ({ main: buildServiceReportSheet(kind, getServiceReport(kind, filters)) }),
  }
}

function statistics(sheet: SheetDef): { name: string; sheet: SheetDef } {
  return { name: t('export.sheet_stats'), sheet }
}

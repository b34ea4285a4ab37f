import type { ExportResult } from '../../../shared/api/files'
import type { ReportFilters, ReportType } from '../../../shared/api/rapor'
import type { SummaryReport } from '../../../shared/api/rapor/trade'
import type { VatFilters } from '../../../shared/api/rapor/vat'
import type { DocumentKindName } from '../../../shared/api/trade'
import type { ServiceKind, TurizmReportFilters } from '../../../shared/api/turizm'
import { type TextKey, t } from '../../i18n'
import { getCariBalanceReport, getVadeTakibi } from '../cari/cariRaporService'
import { getRentMonthReport, listProperties } from '../emlak/realEstateService'
import { getCashRangeReport, getDailyCashReport, getMonthlyCashReport } from '../kasa/kasaRaporService'
import { buildCariBalanceSheet, buildVadeTakibiSheet } from '../reportBuilders/cariBuilders'
import { buildEmlakListSheet, buildEmlakStatsSheet, buildKiraTakipSheet } from '../reportBuilders/emlakBuilders'
import {
  buildCashRangeSheet,
  buildCashRangeStatsSheet,
  buildDailyCashSheet,
  buildMonthlyCashSheet,
  buildMonthlyCashStatsSheet,
} from '../reportBuilders/kasaBuilders'
import { buildRestoranReportSheet, buildRestoranStatsSheet } from '../reportBuilders/restoranBuilders'
import { buildSummarySheet, buildSummaryStatsSheet, buildTopSellingSheet } from '../reportBuilders/satisAlisBuilders'
import { buildCriticalStockSheet, buildStockStatusSheet } from '../reportBuilders/stokBuilders'
import { buildServiceReportSheet, buildTourReportSheet, buildTourStatsSheet } from '../reportBuilders/turizmBuilders'
import { buildVatSheet } from '../reportBuilders/vatBuilders'
import { buildYearEndSheet } from '../reportBuilders/yearEndBuilder'
import { getRestoranReport } from '../restoran/restoranRaporService'
import { getCriticalStockReport, getStockStatusReport } from '../stok/stokRaporService'
import {
  getPurchaseSummaryReport,
  getSalesSummaryReport,
  getTopSellingProductsReport,
} from '../trade/satisAlisRaporService'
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
import { getVatSummary } from './vatSummaryService'
import { getYearEndReport } from './yilSonuRaporService'

interface ReportSheets {
  main: SheetDef
  /** Further sheets, in their order; they carry no letterhead. */
  extra?: { name: string; sheet: SheetDef }[]
  /** While VAT is tracked, the summary of this period is the last sheet. */
  vatPeriod?: VatFilters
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
    build: ({ date, cash_account_id }) => {
      const report = getDailyCashReport(date, cash_account_id)
      return { main: buildDailyCashSheet(report), vatPeriod: { date_from: report.date, date_to: report.date } }
    },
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
        vatPeriod: report,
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
        vatPeriod: report,
      }
    },
  },
  stockStatus: {
    filePrefix: 'stok-raporu',
    subfolder: 'stok',
    sheetName: 'export.sheet_rpt_stockStatus',
    build: filters => ({ main: buildStockStatusSheet(getStockStatusReport(filters)) }),
  },
  criticalStock: {
    filePrefix: 'kritik-stok-raporu',
    subfolder: 'stok',
    sheetName: 'export.sheet_rpt_criticalStock',
    build: filters => ({ main: buildCriticalStockSheet(getCriticalStockReport(filters)) }),
  },
  salesSummary: {
    filePrefix: 'satis-raporu',
    subfolder: 'satis',
    sheetName: 'export.sheet_rpt_salesSummary',
    build: period => summarySheets('satis', getSalesSummaryReport(period)),
  },
  purchaseSummary: {
    filePrefix: 'alis-raporu',
    subfolder: 'alis',
    sheetName: 'export.sheet_rpt_purchaseSummary',
    build: period => summarySheets('alis', getPurchaseSummaryReport(period)),
  },
  topSellingProducts: {
    filePrefix: 'en-cok-satilan-raporu',
    subfolder: 'satis',
    sheetName: 'export.sheet_rpt_topSellingProducts',
    build: filters => ({ main: buildTopSellingSheet(getTopSellingProductsReport(filters), filters) }),
  },
  yearEndReport: {
    filePrefix: 'yil-sonu-raporu',
    subfolder: 'yilsonu',
    sheetName: 'export.sheet_rpt_yearEndReport',
    build: ({ year }) => ({ main: buildYearEndSheet(getYearEndReport(year)) }),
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
  emlakReport: {
    filePrefix: 'emlak-raporu',
    subfolder: 'emlak',
    sheetName: 'export.sheet_rpt_emlakReport',
    build: filters => {
      const properties = listProperties(filters)
      return {
        main: buildEmlakListSheet(properties, filters),
        extra:
          properties.length > 0 ? [{ name: t('export.sheet_summary'), sheet: buildEmlakStatsSheet(properties) }] : [],
      }
    },
  },
  rentReport: {
    filePrefix: 'kira-takip-raporu',
    subfolder: 'emlak',
    sheetName: 'export.sheet_rpt_rentReport',
    build: ({ month }) => ({ main: buildKiraTakipSheet(getRentMonthReport(month)) }),
  },
  restoranReport: {
    filePrefix: 'restoran-raporu',
    subfolder: 'restoran',
    sheetName: 'export.sheet_rpt_restoranReport',
    build: filters => {
      const report = getRestoranReport(filters)
      return {
        main: buildRestoranReportSheet(report),
        extra: report.tabCount > 0 ? [statistics(buildRestoranStatsSheet(report))] : [],
      }
    },
  },
}

export async function exportReportToExcel(type: ReportType, filters: ReportFilters[ReportType]): Promise<ExportResult> {
  if (!Object.hasOwn(REPORTS, type)) throw new Error(t('export.err_invalid_report_type'))
  const report = REPORTS[type] as Report<ReportFilters[ReportType]>
  const { main, extra = [], vatPeriod } = report.build(filters)
  const vat = vatPeriod && getVatSummary(vatPeriod)
  if (vat?.enabled) extra.push({ name: t('export.sheet_vat'), sheet: buildVatSheet(vat) })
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

function summarySheets(kind: DocumentKindName, report: SummaryReport): ReportSheets {
  return {
    main: buildSummarySheet(kind, report),
    extra: report.count > 0 ? [statistics(buildSummaryStatsSheet(kind, report))] : [],
  }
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

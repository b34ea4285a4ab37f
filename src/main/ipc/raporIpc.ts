/*
 * Gathers the reports of several areas, cash, stock, trade and VAT among them, under the one
 * request group api.rapor. Each report is made in its own service; what is settled here is the
 * name the page asks for and the way the function is run, which is longReading for the reports and
 * the Excel export.
 */
import { api } from '../../shared/api'
import { longReading, urgentReading } from '../reading/longReading'
import { getCariBalanceReport, getVadeTakibi } from '../services/cari/cariRaporService'
import { getCashRangeReport, getDailyCashReport, getMonthlyCashReport } from '../services/kasa/kasaRaporService'
import { exportReportToExcel } from '../services/rapor/exportService'
import { search } from '../services/rapor/searchService'
import { getVatSummary } from '../services/rapor/vatSummaryService'
import { getYearEndReport } from '../services/rapor/yilSonuRaporService'
import { getCriticalStockReport, getStockStatusReport } from '../services/stok/stokRaporService'
import {
  getPurchaseSummaryReport,
  getSalesSummaryReport,
  getTopSellingProductsReport,
} from '../services/trade/satisAlisRaporService'
import { getExportFolderPath, openExportFolder } from '../services/workbook/exportFolder'
import { handleArea } from './ipcHelper'

export function registerRaporIpc(): void {
  // The search has a wrapper of its own, urgentReading, which sets it apart from the reports
  // around it. The two requests about the export folder have no wrapper.
  handleArea(api.rapor, {
    cariBalance: longReading(getCariBalanceReport),
    vadeTakibi: longReading(getVadeTakibi),
    dailyCash: longReading(getDailyCashReport),
    cashRange: longReading(getCashRangeReport),
    monthlyCash: longReading(getMonthlyCashReport),
    stockStatus: longReading(getStockStatusReport),
    criticalStock: longReading(getCriticalStockReport),
    salesSummary: longReading(getSalesSummaryReport),
    purchaseSummary: longReading(getPurchaseSummaryReport),
    topSelling: longReading(getTopSellingProductsReport),
    yearEnd: longReading(getYearEndReport),
    vatSummary: longReading(getVatSummary),
    search: urgentReading(search),
    exportExcel: longReading(exportReportToExcel),
    getExportFolder: getExportFolderPath,
    openExportFolder,
  })
}

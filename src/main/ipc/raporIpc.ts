import { api } from '../../shared/api'
import { getCariBalanceReport, getVadeTakibi } from '../services/cari/cariRaporService'
import { getCashRangeReport, getDailyCashReport, getMonthlyCashReport } from '../services/kasa/kasaRaporService'
import { exportReportToExcel } from '../services/rapor/exportService'
import { getExportFolderPath, openExportFolder } from '../services/workbook/exportFolder'
import { handleArea } from './ipcHelper'

export function registerRaporIpc(): void {
  handleArea(api.rapor, {
    cariBalance: getCariBalanceReport,
    vadeTakibi: getVadeTakibi,
    dailyCash: getDailyCashReport,
    cashRange: getCashRangeReport,
    monthlyCash: getMonthlyCashReport,
    exportExcel: exportReportToExcel,
    getExportFolder: getExportFolderPath,
    openExportFolder,
  })
}

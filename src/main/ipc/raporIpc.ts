import { api } from '../../shared/api'
import { getCariBalanceReport, getVadeTakibi } from '../services/cariRaporService'
import { getExportFolderPath, openExportFolder } from '../services/exportFolder'
import { exportReportToExcel } from '../services/exportService'
import { getCashRangeReport, getDailyCashReport, getMonthlyCashReport } from '../services/kasaRaporService'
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

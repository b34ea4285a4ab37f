import { api } from '../../shared/api'
import { getCariBalanceReport, getVadeTakibi } from '../services/cariReportService'
import { getExportFolderPath, openExportFolder } from '../services/exportFolder'
import { exportReportToExcel } from '../services/exportService'
import { handleArea } from './ipcHelper'

export function registerRaporIpc(): void {
  handleArea(api.rapor, {
    cariBalance: getCariBalanceReport,
    vadeTakibi: getVadeTakibi,
    exportExcel: exportReportToExcel,
    getExportFolder: getExportFolderPath,
    openExportFolder,
  })
}

import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import { getCariBalanceReport, getVadeTakibi } from '../services/cari/cariRaporService'
import { getCashRangeReport, getDailyCashReport, getMonthlyCashReport } from '../services/kasa/kasaRaporService'
import { exportReportToExcel } from '../services/rapor/exportService'
import { getExportFolderPath, openExportFolder } from '../services/workbook/exportFolder'
import { handleArea } from './ipcHelper'

export function registerRaporIpc(): void {
  handleArea(api.rapor, {
    cariBalance: longReading(getCariBalanceReport),
    vadeTakibi: longReading(getVadeTakibi),
    dailyCash: longReading(getDailyCashReport),
    cashRange: longReading(getCashRangeReport),
    monthlyCash: longReading(getMonthlyCashReport),
    exportExcel: longReading(exportReportToExcel),
    getExportFolder: getExportFolderPath,
    openExportFolder,
  })
}

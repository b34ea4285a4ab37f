import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import {
  getCriticalStockAlerts,
  getDashboardSummary,
  getDashboardTrend,
  getOverdueCariAlerts,
} from '../services/rapor/dashboardService'
import { handleArea } from './ipcHelper'

export function registerDashboardIpc(): void {
  handleArea(api.dashboard, {
    summary: longReading(getDashboardSummary),
    trend: getDashboardTrend,
    overdueAccounts: getOverdueCariAlerts,
    criticalStock: longReading(getCriticalStockAlerts),
  })
}

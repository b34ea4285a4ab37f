import { api } from '../../shared/api'
import {
  getCriticalStockAlerts,
  getDashboardSummary,
  getDashboardTrend,
  getOverdueCariAlerts,
} from '../services/rapor/dashboardService'
import { handleArea } from './ipcHelper'

export function registerDashboardIpc(): void {
  handleArea(api.dashboard, {
    summary: getDashboardSummary,
    trend: getDashboardTrend,
    overdueAccounts: getOverdueCariAlerts,
    criticalStock: getCriticalStockAlerts,
  })
}

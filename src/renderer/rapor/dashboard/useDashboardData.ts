import { useState } from 'react'
import { api } from '../../api'
import { useRequest } from '../../kit/useRequest'
import { formatCurrency } from '../../utils/money'

const HIDDEN_AMOUNT = '••••'
const ALERT_ROWS = 10
const UPCOMING_CHECK_DAYS = 7

export type TrendDays = 7 | 30

/** Shows an amount, or dots while the user hides the figures from people nearby. */
export type DisplayAmount = (kurus: number) => string

export function useDashboardData() {
  const [hideAmounts, setHideAmounts] = useState(false)
  const [trendDays, setTrendDays] = useState<TrendDays>(7)
  const summary = useRequest(api.dashboard.summary, [], 'dashboard.load_error')
  const trend = useRequest(api.dashboard.trend, [trendDays], 'dashboard.load_error')
  const alerts = useRequest(loadAlerts, [], 'dashboard.load_error')
  const checks = useRequest(api.cek.listUpcoming, [UPCOMING_CHECK_DAYS], 'dashboard.load_error')
  const estate = useRequest(api.emlak.rents.dashboardSummary, [], 'dashboard.load_error')
  const requests = [summary, trend, alerts, checks, estate]

  const [isComplete, setIsComplete] = useState(false)
  if (!isComplete && requests.every(request => !request.isLoading)) setIsComplete(true)

  const displayAmount: DisplayAmount = kurus => (hideAmounts ? HIDDEN_AMOUNT : formatCurrency(kurus))

  return {
    summary: summary.data,
    hasFailed: summary.error !== '',
    isLoading: requests.some(request => request.isLoading),
    /** False until every part of the page has had its first answer. */
    isComplete,
    trendDays,
    trendData: trend.data ?? [],
    overdueAlerts: alerts.data?.overdue ?? [],
    criticalStockAlerts: alerts.data?.criticalStock ?? [],
    upcomingChecks: checks.data ?? [],
    emlakSummary: estate.data,
    hideAmounts,
    setHideAmounts,
    displayAmount,
    handleTrendToggle: (days: TrendDays) => (days === trendDays ? trend.reload() : setTrendDays(days)),
    refresh: () => {
      for (const request of requests) request.reload()
    },
  }
}

async function loadAlerts() {
  const [overdue, criticalStock] = await Promise.all([
    api.dashboard.overdueAccounts(ALERT_ROWS),
    api.dashboard.criticalStock(ALERT_ROWS),
  ])
  return { overdue, criticalStock }
}

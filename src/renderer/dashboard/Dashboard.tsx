import { useState } from 'react'
import type { DashboardSummary } from '../../shared/api/dashboard'
import { api } from '../api'
import { useT } from '../i18n'
import { Figures } from '../kit/Figures'
import { MessageLine } from '../kit/MessageLine'
import { useRequest } from '../kit/useRequest'
import { formatCurrency } from '../utils/money'
import { Alerts } from './Alerts'
import { RecentRows } from './RecentRows'
import { StatusBlocks } from './StatusBlocks'
import { TrendBlock, type TrendDays } from './TrendBlock'

const HIDDEN_AMOUNT = '••••'
const ALERT_ROWS = 10
const UPCOMING_CHECK_DAYS = 7

/** Shows an amount, or dots while the user hides the figures from people nearby. */
export type DisplayAmount = (kurus: number) => string

const NOTHING_YET: DashboardSummary = {
  totalReceivableKurus: 0,
  totalPayableKurus: 0,
  cashBalanceKurus: 0,
  todayIncomeKurus: 0,
  todayExpenseKurus: 0,
  recentCariTransactions: [],
  recentCashTransactions: [],
  cariStatus: { debtCount: 0, creditCount: 0, noneCount: 0, total: 0 },
  stockStatus: { normalCount: 0, criticalCount: 0, total: 0 },
}

export function Dashboard() {
  const t = useT()
  const [isHidden, setIsHidden] = useState(false)
  const [trendDays, setTrendDays] = useState<TrendDays>(7)
  const answer = useRequest(api.dashboard.summary, [], 'dashboard.load_error')
  const trend = useRequest(api.dashboard.trend, [trendDays], 'dashboard.load_error')
  const overdue = useRequest(api.dashboard.overdueAccounts, [ALERT_ROWS], 'dashboard.load_error')
  const criticalStock = useRequest(api.dashboard.criticalStock, [ALERT_ROWS], 'dashboard.load_error')
  const checks = useRequest(api.cek.listUpcoming, [UPCOMING_CHECK_DAYS], 'dashboard.load_error')
  const summary = answer.data ?? NOTHING_YET
  const displayAmount: DisplayAmount = kurus => (isHidden ? HIDDEN_AMOUNT : formatCurrency(kurus))

  const refresh = () => {
    for (const request of [answer, trend, overdue, criticalStock, checks]) request.reload()
  }

  return (
    <>
      <div className="bar title">
        <button type="button" className="btn quiet" onClick={refresh} aria-busy={answer.isLoading}>
          {t('common.refresh')}
        </button>
        <button type="button" className="btn quiet" aria-pressed={isHidden} onClick={() => setIsHidden(!isHidden)}>
          {t(isHidden ? 'dashboard.show_numbers' : 'dashboard.hide_numbers')}
        </button>
      </div>
      <MessageLine error={answer.error && t('dashboard.load_error')} />
      <Figures
        figures={[
          { label: t('dashboard.total_receivable'), value: displayAmount(summary.totalReceivableKurus) },
          { label: t('dashboard.total_payable'), value: displayAmount(summary.totalPayableKurus) },
          { label: t('dashboard.today_income'), value: displayAmount(summary.todayIncomeKurus) },
          { label: t('dashboard.today_expense'), value: displayAmount(summary.todayExpenseKurus) },
          { label: t('dashboard.estimated_cash'), value: displayAmount(summary.cashBalanceKurus), isTotal: true },
        ]}
      />
      <StatusBlocks summary={summary} displayAmount={displayAmount} />
      {answer.data && <p className="hint">{t(statusLine(answer.data))}</p>}
      <TrendBlock trend={trend.data ?? []} days={trendDays} onDaysChange={setTrendDays} displayAmount={displayAmount} />
      <Alerts
        overdue={overdue.data ?? []}
        checks={checks.data ?? []}
        criticalStock={criticalStock.data ?? []}
        displayAmount={displayAmount}
      />
      <RecentRows summary={summary} displayAmount={displayAmount} />
    </>
  )
}

function statusLine(summary: DashboardSummary) {
  if (summary.todayIncomeKurus === 0 && summary.todayExpenseKurus === 0) return 'dashboard.no_cash_movement'
  if (summary.totalReceivableKurus === 0 && summary.totalPayableKurus === 0) return 'dashboard.no_account_records'
  return 'dashboard.data_up_to_date'
}

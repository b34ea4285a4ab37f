import type { DashboardSummary } from '../../../shared/api/rapor/dashboard'
import { useT } from '../../i18n'
import { Figures } from '../../kit/Figures'
import { Loading } from '../../kit/Loading'
import { MessageLine } from '../../kit/MessageLine'
import { Alerts } from './Alerts'
import { RecentRows } from './RecentRows'
import { StatusBlocks } from './StatusBlocks'
import { TrendBlock } from './TrendBlock'
import { useDashboardData } from './useDashboardData'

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

/** The home page: where the money stands, and what wants attention. */
export function Dashboard() {
  const t = useT()
  const data = useDashboardData()
  return (
    <>
      <div className="bar title">
        <button type="button" className="btn quiet" onClick={data.refresh} aria-busy={data.isLoading}>
          {t('common.refresh')}
        </button>
        <button type="button" className="btn quiet" onClick={() => data.setHideAmounts(!data.hideAmounts)}>
          {t(data.hideAmounts ? 'dashboard.show_numbers' : 'dashboard.hide_numbers')}
        </button>
      </div>
      <div className={data.isComplete ? 'stack' : 'stack arriving'}>
        {/* While a backup is restored the answer takes many seconds; zeros would read as lost data. */}
        {data.summary || data.hasFailed ? <Overview data={data} /> : <Loading />}
      </div>
    </>
  )
}

function Overview({ data }: { data: ReturnType<typeof useDashboardData> }) {
  const t = useT()
  const { displayAmount, hideAmounts, summary = NOTHING_YET } = data
  return (
    <>
      <MessageLine error={data.hasFailed ? t('dashboard.load_error') : ''} />
      <Figures
        figures={[
          { label: t('dashboard.total_receivable'), value: displayAmount(summary.totalReceivableKurus) },
          { label: t('dashboard.total_payable'), value: displayAmount(summary.totalPayableKurus) },
          { label: t('dashboard.today_income'), value: displayAmount(summary.todayIncomeKurus) },
          { label: t('dashboard.today_expense'), value: displayAmount(summary.todayExpenseKurus) },
          {
            label: t('dashboard.estimated_cash'),
            value: displayAmount(summary.cashBalanceKurus),
            // A hidden amount must not give its sign away.
            tone: summary.cashBalanceKurus < 0 && !hideAmounts ? 'out' : undefined,
            isTotal: true,
          },
        ]}
      />
      <StatusBlocks summary={summary} emlakSummary={data.emlakSummary} displayAmount={displayAmount} />
      {data.summary && <p className="hint">{t(statusLine(summary))}</p>}
      <TrendBlock
        data={data.trendData}
        days={data.trendDays}
        onDaysChange={data.handleTrendToggle}
        displayAmount={displayAmount}
      />
      <Alerts
        overdue={data.overdueAlerts}
        checks={data.upcomingChecks}
        criticalStock={data.criticalStockAlerts}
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

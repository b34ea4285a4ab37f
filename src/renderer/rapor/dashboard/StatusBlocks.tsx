import type { ReactNode } from 'react'
import type { EmlakDashboardSummary } from '../../../shared/api/emlak'
import type { DashboardSummary } from '../../../shared/api/rapor/dashboard'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { formatPercent } from '../../utils/parseNumber'
import type { DisplayAmount } from './useDashboardData'

interface StatusBlocksProps {
  summary: DashboardSummary
  emlakSummary: EmlakDashboardSummary | undefined
  displayAmount: DisplayAmount
}

/** Accounts by balance side, products by stock status, the properties, and today's income against its expense. */
export function StatusBlocks({ summary, emlakSummary, displayAmount }: StatusBlocksProps) {
  const t = useT()
  const { cariStatus: accounts, stockStatus: stock, todayIncomeKurus, todayExpenseKurus } = summary
  const todayKurus = todayIncomeKurus + todayExpenseKurus
  return (
    <div className="columns">
      <StatusBlock title={t('dashboard.account_status')} emptyText={accounts.total === 0 && t('dashboard.no_accounts')}>
        <ShareBar parts={[accounts.debtCount, accounts.noneCount, accounts.creditCount]} tones={['in', '', 'out']} />
        <div className="rows">
          <Line dot="in" label={t('dashboard.receivable')} value={accounts.debtCount} />
          <Line dot="" label={t('dashboard.balanced')} value={accounts.noneCount} />
          <Line dot="out" label={t('dashboard.debtor')} value={accounts.creditCount} />
        </div>
        <p className="hint">{t('dashboard.accounts_total', { count: accounts.total })}</p>
      </StatusBlock>
      <StatusBlock title={t('dashboard.stock_status')} emptyText={stock.total === 0 && t('dashboard.no_products')}>
        <div className="ringed">
          <MiniDonut filledCount={stock.normalCount} totalCount={stock.total} />
          <div className="rows">
            <Line dot="in" label={t('dashboard.normal')} value={stock.normalCount} />
            <Line dot="warning" label={t('dashboard.critical')} value={stock.criticalCount} tone="alert" />
          </div>
        </div>
        <p className="hint">{t('dashboard.products_total', { count: stock.total })}</p>
      </StatusBlock>
      {emlakSummary && <PortfolioBlock {...emlakSummary} monthlyRent={displayAmount(emlakSummary.monthlyRentKurus)} />}
      <StatusBlock
        title={t('dashboard.income_expense_today')}
        emptyText={todayKurus === 0 && t('dashboard.no_cash_movement')}
      >
        <ShareBar parts={[todayIncomeKurus, todayExpenseKurus]} tones={['in', 'out']} />
        <div className="rows">
          <Line label={t('common.income')} value={displayAmount(todayIncomeKurus)} tone="in" />
          <Line label={t('common.expense')} value={displayAmount(todayExpenseKurus)} tone="out" />
        </div>
      </StatusBlock>
    </div>
  )
}

function PortfolioBlock(props: EmlakDashboardSummary & { monthlyRent: string }) {
  const { total, kiraliCount, portfoyCount, unpaidThisMonth: unpaid, monthlyRent } = props
  const t = useT()
  return (
    <StatusBlock title={t('dashboard.emlak_portfolio')} emptyText={total === 0 && t('dashboard.no_properties')}>
      <div className="rows">
        <Line dot="in" label={t('dashboard.rented')} value={kiraliCount} />
        <Line dot="" label={t('dashboard.portfolio')} value={portfoyCount} />
        <Line dot="out" label={t('dashboard.unpaid_rent')} value={unpaid} tone={unpaid > 0 ? 'alert' : undefined} />
      </div>
      <p className="hint">
        {t('dashboard.monthly_rent', { amount: monthlyRent })}
        <br />
        {t('dashboard.properties_total', { count: total })}
      </p>
    </StatusBlock>
  )
}

function StatusBlock({
  title,
  emptyText,
  children,
}: {
  title: string
  emptyText: string | false
  children: ReactNode
}) {
  return <Block title={title}>{emptyText ? <p className="muted">{emptyText}</p> : children}</Block>
}

interface LineProps {
  label: string
  value: ReactNode
  dot?: 'in' | 'out' | 'warning' | ''
  tone?: 'in' | 'out' | 'alert'
}

function Line({ label, value, dot, tone }: LineProps) {
  return (
    <div>
      <span>
        {dot !== undefined && <i className={`dot ${dot}`} />}
        {label}
      </span>
      <span className={tone}>{value}</span>
    </div>
  )
}

function ShareBar({ parts, tones }: { parts: number[]; tones: ('in' | 'out' | '')[] }) {
  return (
    <div className="share" aria-hidden="true">
      {parts.map((part, index) => part > 0 && <i key={tones[index]} className={tones[index]} style={{ flex: part }} />)}
    </div>
  )
}

const RING_LENGTH = 2 * Math.PI * 24

function MiniDonut({ filledCount, totalCount }: { filledCount: number; totalCount: number }) {
  const share = totalCount > 0 ? Math.min(1, Math.max(0, filledCount / totalCount)) : 0
  return (
    <svg className="ring" width="64" height="64" viewBox="0 0 64 64" aria-hidden="true">
      <circle cx="32" cy="32" r="24" />
      {share * RING_LENGTH > 0.1 && (
        <circle
          cx="32"
          cy="32"
          r="24"
          strokeDasharray={`${share * RING_LENGTH} ${RING_LENGTH}`}
          transform="rotate(-90 32 32)"
        />
      )}
      <text x="32" y="36">
        {totalCount > 0 ? formatPercent(Math.round(share * 100)) : '—'}
      </text>
    </svg>
  )
}

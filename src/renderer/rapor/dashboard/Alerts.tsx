import type { ReactNode } from 'react'
import type { Check } from '../../../shared/api/cek'
import type { CriticalStockAlert, OverdueCariAlert } from '../../../shared/api/rapor/dashboard'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { type Column, DataTable } from '../../kit/DataTable'
import { StatusBadge } from '../../kit/StatusBadge'
import { formatDate } from '../../utils/dates'
import { formatQuantityWithUnit } from '../../utils/formatQuantity'
import type { DisplayAmount } from './useDashboardData'

interface AlertsProps {
  overdue: OverdueCariAlert[]
  checks: Check[]
  criticalStock: CriticalStockAlert[]
  displayAmount: DisplayAmount
}

/** What wants attention; nothing at all while there is nothing. */
export function Alerts({ overdue, checks, criticalStock, displayAmount }: AlertsProps) {
  const t = useT()
  if (overdue.length + checks.length + criticalStock.length === 0) return null

  const overdueColumns: Column<OverdueCariAlert>[] = [
    { key: 'name', header: 'dashboard.account_name', kind: 'grow', cell: account => account.name },
    { key: 'due', header: 'dashboard.earliest_due', cell: account => formatDate(account.earliest_due_date) },
    {
      key: 'amount',
      header: 'dashboard.overdue_amount',
      kind: 'amount',
      tone: () => 'out',
      cell: account => displayAmount(account.overdue_kurus),
    },
  ]
  const checkColumns: Column<Check>[] = [
    {
      key: 'type',
      header: 'common.type',
      cell: check => t(check.check_type === 'received' ? 'dashboard.received' : 'dashboard.given'),
    },
    { key: 'due', header: 'common.due_date', cell: check => formatDate(check.due_date) },
    { key: 'amount', header: 'common.amount', kind: 'amount', cell: check => displayAmount(check.amount_kurus) },
    {
      key: 'from',
      header: 'dashboard.bank_drawer',
      kind: 'grow',
      cell: check => check.bank_name || check.drawer || check.cari_account_name,
    },
  ]
  return (
    <div className="columns" style={{ '--min': '280px' }}>
      {overdue.length > 0 && (
        <AlertBlock
          tone="danger"
          title={t('dashboard.overdue_receivables')}
          count={t('dashboard.accounts_count', { count: overdue.length })}
        >
          <DataTable columns={overdueColumns} rows={overdue} />
        </AlertBlock>
      )}
      {checks.length > 0 && (
        <AlertBlock
          tone="danger"
          title={t('dashboard.upcoming_checks')}
          count={t('dashboard.checks_count', { count: checks.length })}
        >
          <DataTable columns={checkColumns} rows={checks} />
        </AlertBlock>
      )}
      {criticalStock.length > 0 && (
        <AlertBlock
          tone="warning"
          title={t('dashboard.critical_stock_alert')}
          count={t('dashboard.products_count', { count: criticalStock.length })}
        >
          <DataTable columns={STOCK_COLUMNS} rows={criticalStock} />
        </AlertBlock>
      )}
    </div>
  )
}

const STOCK_COLUMNS: Column<CriticalStockAlert>[] = [
  { key: 'name', header: 'dashboard.product', kind: 'grow', cell: product => product.name },
  {
    key: 'current',
    header: 'dashboard.current_stock',
    kind: 'number',
    cell: product => formatQuantityWithUnit(product.currentStockMilliunit, product.unit),
  },
  {
    key: 'threshold',
    header: 'dashboard.critical_threshold',
    kind: 'number',
    cell: product => formatQuantityWithUnit(product.criticalStockMilliunit, product.unit),
  },
]

interface AlertBlockProps {
  tone: 'danger' | 'warning'
  title: string
  count: string
  children: ReactNode
}

function AlertBlock({ tone, title, count, children }: AlertBlockProps) {
  return (
    <Block
      tone={tone}
      title={
        <>
          <StatusBadge tone={tone}>!</StatusBadge> {title}
        </>
      }
      aside={<span className="hint">{count}</span>}
    >
      {children}
    </Block>
  )
}

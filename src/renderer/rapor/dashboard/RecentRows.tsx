import type { DashboardSummary } from '../../../shared/api/rapor/dashboard'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { type Column, DataTable } from '../../kit/DataTable'
import { formatDate } from '../../utils/dates'
import {
  CARI_TRANSACTION_TYPE_LABELS,
  CASH_TRANSACTION_TYPE_LABELS,
  cashCategoryLabel,
  displayDescription,
} from '../../utils/labels'
import type { DisplayAmount } from './useDashboardData'

type CariRow = DashboardSummary['recentCariTransactions'][number]
type CashRow = DashboardSummary['recentCashTransactions'][number]

export function RecentRows({ summary, displayAmount }: { summary: DashboardSummary; displayAmount: DisplayAmount }) {
  const t = useT()
  const cariColumns: Column<CariRow>[] = [
    { key: 'date', header: 'common.date', cell: row => formatDate(row.transaction_date) },
    { key: 'name', header: 'dashboard.account_name_col', kind: 'grow', cell: row => row.cari_account_name },
    {
      key: 'type',
      header: 'dashboard.transaction_type',
      cell: row => CARI_TRANSACTION_TYPE_LABELS[row.transaction_type] ?? row.transaction_type,
    },
    { key: 'amount', header: 'common.amount', kind: 'amount', cell: row => displayAmount(row.amount_kurus) },
    { key: 'description', header: 'common.description', kind: 'grow', cell: row => row.description },
  ]
  const cashColumns: Column<CashRow>[] = [
    { key: 'date', header: 'common.date', cell: row => formatDate(row.transaction_date) },
    {
      key: 'type',
      header: 'dashboard.income_expense_col',
      cell: row => CASH_TRANSACTION_TYPE_LABELS[row.transaction_type] ?? row.transaction_type,
    },
    { key: 'category', header: 'common.category', cell: row => row.category && cashCategoryLabel(row.category) },
    {
      key: 'amount',
      header: 'common.amount',
      kind: 'amount',
      tone: row => (row.transaction_type === 'income' ? 'in' : 'out'),
      cell: row => displayAmount(row.amount_kurus),
    },
    {
      key: 'description',
      header: 'common.description',
      kind: 'grow',
      cell: row => displayDescription(row.description),
    },
  ]
  return (
    <div className="columns" style={{ '--min': '380px' }}>
      <Block title={t('dashboard.recent_account_movements')}>
        <DataTable
          columns={cariColumns}
          rows={summary.recentCariTransactions}
          emptyText={t('dashboard.no_account_movements')}
        />
      </Block>
      <Block title={t('dashboard.recent_income_expense')}>
        <DataTable
          columns={cashColumns}
          rows={summary.recentCashTransactions}
          emptyText={t('dashboard.no_income_expense')}
        />
      </Block>
    </div>
  )
}

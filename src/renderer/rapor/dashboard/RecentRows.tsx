import type { DashboardSummary } from '../../../shared/api/rapor/dashboard'
import { useT } from '../../i18n'
import { Block } from '../../kit/Block'
import { type Column, DataTable } from '../../kit/DataTable'
import { CASH_ROW_COLUMNS } from '../../kit/RecordCashTable'
import { formatDate } from '../../utils/dates'
import { CARI_TRANSACTION_TYPE_LABELS } from '../../utils/labels'
import type { DisplayAmount } from './useDashboardData'

type CariRow = DashboardSummary['recentCariTransactions'][number]
type CashRow = DashboardSummary['recentCashTransactions'][number]

const { date, type, category, amount, description } = CASH_ROW_COLUMNS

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
    date,
    { ...type, header: 'dashboard.income_expense_col' },
    { ...category, kind: undefined },
    { ...amount, cell: row => displayAmount(row.amount_kurus) },
    description,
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

import type { CariAccountWithBalance } from '../../shared/api/cari'
import type { Column } from '../kit/DataTable'
import { ActiveBadge, StatusBadge } from '../kit/StatusBadge'
import { formatDate } from '../utils/dates'
import { ACCOUNT_TYPE_LABELS } from '../utils/labels'
import { CariBalanceLabel } from './CariBalanceLabel'

export const ACCOUNT_COLUMNS: Column<CariAccountWithBalance>[] = [
  { key: 'name', header: 'cari.name_label', kind: 'grow', cell: account => account.name },
  {
    key: 'type',
    header: 'common.type',
    kind: 'cut',
    cell: ({ account_type }) => <StatusBadge>{ACCOUNT_TYPE_LABELS[account_type] ?? account_type}</StatusBadge>,
  },
  { key: 'phone', header: 'common.phone', cell: account => account.phone },
  {
    key: 'registered',
    header: 'cari.register_date',
    cell: account => formatDate(account.created_at),
    sortBy: account => account.created_at,
  },
  {
    key: 'balance',
    header: 'common.balance',
    kind: 'number',
    cell: account => <CariBalanceLabel balance={account.balance} />,
  },
  {
    key: 'status',
    header: 'common.status',
    cell: account => <ActiveBadge isActive={account.is_active === 1} />,
  },
]

import type { CariAccountWithBalance } from '../../shared/api/cari'
import type { Column } from '../kit/DataTable'
import { ActiveBadge, StatusBadge } from '../kit/StatusBadge'
import { useMinWidth } from '../kit/useMinWidth'
import { formatDate } from '../utils/dates'
import { ACCOUNT_TYPE_LABELS } from '../utils/labels'
import { CariBalanceLabel } from './CariBalanceLabel'

type AccountColumn = Column<CariAccountWithBalance>

const COLUMNS = {
  name: { key: 'name', header: 'cari.name_label', kind: 'grow', cell: account => account.name },
  type: {
    key: 'type',
    header: 'common.type',
    kind: 'cut',
    cell: ({ account_type }) => <StatusBadge>{ACCOUNT_TYPE_LABELS[account_type] ?? account_type}</StatusBadge>,
  },
  phone: { key: 'phone', header: 'common.phone', cell: account => account.phone },
  registered: {
    key: 'registered',
    header: 'cari.register_date',
    cell: account => formatDate(account.created_at),
    sortBy: account => account.created_at,
  },
  balance: {
    key: 'balance',
    header: 'common.balance',
    kind: 'number',
    cell: account => <CariBalanceLabel balance={account.balance} />,
  },
  status: {
    key: 'status',
    header: 'common.status',
    cell: account => <ActiveBadge isActive={account.is_active === 1} />,
  },
} satisfies Record<string, AccountColumn>

const ONE_LINE: readonly AccountColumn[] = Object.values(COLUMNS)

const TWO_LINES: readonly AccountColumn[] = [
  { ...COLUMNS.name, below: COLUMNS.type },
  { ...COLUMNS.phone, below: COLUMNS.registered },
  COLUMNS.balance,
  { ...COLUMNS.status, isOverActions: true },
]

/** In a narrower window one line would leave the names a few letters each. */
const ONE_LINE_WIDTH = 1100

export function useAccountColumns(): readonly AccountColumn[] {
  return useMinWidth(ONE_LINE_WIDTH) ? ONE_LINE : TWO_LINES
}

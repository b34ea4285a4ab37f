import type { CashListRow } from '../../shared/api/kasa'
import type { Column } from '../kit/DataTable'
import { CancelledBadge, StatusBadge } from '../kit/StatusBadge'
import { formatDate } from '../utils/dates'
import { CASH_TRANSACTION_TYPE_LABELS, cashCategoryLabel, displayDescription, paymentTypeLabel } from '../utils/labels'
import { formatCurrency } from '../utils/money'

export const CASH_COLUMNS: readonly Column<CashListRow>[] = [
  {
    key: 'date',
    header: 'common.date',
    cell: row => formatDate(row.transaction_date),
    sortBy: row => row.transaction_date,
  },
  {
    key: 'type',
    header: 'dashboard.transaction_type',
    cell: row => (
      <StatusBadge tone={row.transaction_type === 'income' ? 'success' : 'danger'}>
        {CASH_TRANSACTION_TYPE_LABELS[row.transaction_type]}
      </StatusBadge>
    ),
  },
  { key: 'category', header: 'common.category', cell: row => cashCategoryLabel(row.category ?? ''), kind: 'cut' },
  { key: 'description', header: 'common.description', cell: row => displayDescription(row.description), kind: 'grow' },
  { key: 'payment', header: 'kasa.payment_type', cell: row => paymentTypeLabel(row.payment_type) },
  {
    key: 'amount',
    header: 'common.amount',
    cell: row => formatCurrency(row.amount_kurus),
    kind: 'amount',
    tone: row => (row.transaction_type === 'income' ? 'in' : 'out'),
  },
  { key: 'account', header: 'kasa.related_account', cell: row => row.cari_account_name, kind: 'grow' },
  { key: 'tour', header: 'kasa.tour_col', cell: row => row.tour_name, kind: 'brief' },
  { key: 'property', header: 'kasa.col_property', cell: row => row.property_title, kind: 'brief' },
  {
    key: 'status',
    header: 'common.status',
    cell: row => <CancelledBadge isCancelled={row.is_cancelled === 1} />,
  },
]

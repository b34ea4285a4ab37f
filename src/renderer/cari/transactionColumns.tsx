import type { CariTransaction } from '../../shared/api/cari'
import type { Column } from '../kit/DataTable'
import { CancelledBadge } from '../kit/StatusBadge'
import { useMinWidth } from '../kit/useMinWidth'
import { formatDate } from '../utils/dates'
import { CARI_TRANSACTION_TYPE_LABELS } from '../utils/labels'
import { formatCurrency } from '../utils/money'

type TransactionColumn = Column<CariTransaction>

const COLUMNS = {
  date: {
    key: 'date',
    header: 'common.date',
    cell: movement => formatDate(movement.transaction_date),
    sortBy: movement => movement.transaction_date,
  },
  type: {
    key: 'type',
    header: 'cari.transaction_type',
    cell: ({ transaction_type }) => CARI_TRANSACTION_TYPE_LABELS[transaction_type] ?? transaction_type,
  },
  amount: {
    key: 'amount',
    header: 'common.amount',
    kind: 'amount',
    cell: movement => formatCurrency(movement.amount_kurus),
  },
  due: { key: 'due', header: 'common.due_date', cell: movement => formatDate(movement.due_date) },
  description: {
    key: 'description',
    header: 'common.description',
    kind: 'grow',
    cell: movement => movement.description,
  },
  status: {
    key: 'status',
    header: 'common.status',
    cell: movement => <CancelledBadge isCancelled={movement.is_cancelled === 1} />,
  },
} satisfies Record<string, TransactionColumn>

const ONE_LINE: readonly TransactionColumn[] = Object.values(COLUMNS)

const TWO_LINES: readonly TransactionColumn[] = [
  { ...COLUMNS.date, below: COLUMNS.type },
  COLUMNS.description,
  { ...COLUMNS.amount, below: COLUMNS.due },
  { ...COLUMNS.status, isOverActions: true },
]

/** In a narrower window one line, beside the form, would leave the descriptions a few letters each. */
const ONE_LINE_WIDTH = 1400

export function useTransactionColumns(): readonly TransactionColumn[] {
  return useMinWidth(ONE_LINE_WIDTH) ? ONE_LINE : TWO_LINES
}

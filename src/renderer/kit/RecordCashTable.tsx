import type { CashTransaction } from '../../shared/api/kasa'
import { formatDate } from '../utils/dates'
import { CASH_TRANSACTION_TYPE_LABELS, cashCategoryLabel, displayDescription, paymentTypeLabel } from '../utils/labels'
import { formatCurrency } from '../utils/money'
import { type Column, DataTable } from './DataTable'
import { CancelledBadge } from './StatusBadge'

type CashColumn<Field extends keyof CashTransaction> = Column<Pick<CashTransaction, Field>>

const date: CashColumn<'transaction_date'> = {
  key: 'date',
  header: 'common.date',
  cell: row => formatDate(row.transaction_date),
}
const type: CashColumn<'transaction_type'> = {
  key: 'type',
  header: 'common.type',
  cell: row => CASH_TRANSACTION_TYPE_LABELS[row.transaction_type] ?? row.transaction_type,
}
const category: CashColumn<'category'> = {
  key: 'category',
  header: 'common.category',
  cell: row => cashCategoryLabel(row.category ?? ''),
}
const description: CashColumn<'description'> = {
  key: 'description',
  header: 'common.description',
  cell: row => displayDescription(row.description),
  kind: 'grow',
}
const payment: CashColumn<'payment_type'> = {
  key: 'payment',
  header: 'components.payment_method',
  cell: row => paymentTypeLabel(row.payment_type),
}
const amount: CashColumn<'amount_kurus' | 'transaction_type'> = {
  key: 'amount',
  header: 'common.amount',
  cell: row => formatCurrency(row.amount_kurus),
  kind: 'amount',
  tone: row => (row.transaction_type === 'income' ? 'in' : 'out'),
}
const status: CashColumn<'is_cancelled'> = {
  key: 'status',
  header: 'common.status',
  cell: row => <CancelledBadge isCancelled={row.is_cancelled === 1} />,
}

/** For a table that shows other columns than the usual ones. */
export const CASH_ROW_COLUMNS = { date, type, category, description, payment, amount, status }

const USUAL_COLUMNS: Column<CashTransaction>[] = [date, type, category, description, amount, status]

interface RecordCashTableProps {
  rows: readonly CashTransaction[] | undefined
  emptyText: string
  columns?: readonly Column<CashTransaction>[]
}

/** The cash rows that belong to one record, such as a tour or a property. */
export function RecordCashTable({ rows, emptyText, columns = USUAL_COLUMNS }: RecordCashTableProps) {
  return (
    <DataTable
      isWhole
      height="low"
      columns={columns}
      rows={rows}
      rowState={row => row.is_cancelled === 1 && 'cancelled'}
      emptyText={emptyText}
    />
  )
}

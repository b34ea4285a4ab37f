import { useState } from 'react'
import type { CashListRow } from '../../shared/api/kasa'
import type { Column } from '../kit/DataTable'
import { CASH_ROW_COLUMNS } from '../kit/RecordCashTable'
import { StatusBadge } from '../kit/StatusBadge'
import { useMinWidth } from '../kit/useMinWidth'
import { CASH_TRANSACTION_TYPE_LABELS } from '../utils/labels'

type CashColumn = Column<CashListRow>

const { date, category, description, payment, amount, status } = CASH_ROW_COLUMNS

const COLUMNS = {
  date: { ...date, sortBy: row => row.transaction_date },
  type: {
    key: 'type',
    header: 'dashboard.transaction_type',
    cell: row => (
      <StatusBadge tone={row.transaction_type === 'income' ? 'success' : 'danger'}>
        {CASH_TRANSACTION_TYPE_LABELS[row.transaction_type]}
      </StatusBadge>
    ),
  },
  category,
  description,
  payment: { ...payment, header: 'kasa.payment_type' },
  amount,
  account: { key: 'account', header: 'kasa.related_account', cell: row => row.cari_account_name, kind: 'grow' },
  tour: { key: 'tour', header: 'kasa.tour_col', cell: row => row.tour_name, kind: 'brief' },
  property: { key: 'property', header: 'kasa.col_property', cell: row => row.property_title, kind: 'brief' },
  status,
} satisfies Record<string, CashColumn>

const ONE_LINE: readonly CashColumn[] = Object.values(COLUMNS)

const TWO_LINES: readonly CashColumn[] = [
  { ...COLUMNS.date, below: COLUMNS.type },
  { ...COLUMNS.category, below: COLUMNS.payment },
  { ...COLUMNS.description, below: COLUMNS.account },
  { ...COLUMNS.tour, kind: 'cut', below: { ...COLUMNS.property, kind: 'cut' } },
  COLUMNS.amount,
  { ...COLUMNS.status, isOverActions: true },
]

/** In a narrower window one line would leave the names a few letters each. */
const ONE_LINE_WIDTH = { plain: 1180, withTourOrProperty: 1400 }

export function useCashColumns(rows: readonly CashListRow[] | undefined): readonly CashColumn[] {
  // Once seen it stays so, or the table would change its shape from one search to the next.
  const [hasTourOrProperty, setHasTourOrProperty] = useState(false)
  if (!hasTourOrProperty && rows?.some(row => row.tour_name || row.property_title)) setHasTourOrProperty(true)
  const hasRoom = useMinWidth(hasTourOrProperty ? ONE_LINE_WIDTH.withTourOrProperty : ONE_LINE_WIDTH.plain)
  return hasRoom ? ONE_LINE : TWO_LINES
}

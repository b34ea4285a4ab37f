import type { Check } from '../../shared/api/cek'
import type { Column } from '../kit/DataTable'
import { StatusBadge } from '../kit/StatusBadge'
import { formatDate } from '../utils/dates'
import { formatCurrency } from '../utils/money'
import { CHECK_STATUS_LABELS, CHECK_STATUS_TONES, CHECK_TYPE_LABELS, CHECK_TYPE_TONES } from './checkLabels'

export const CHECK_COLUMNS: readonly Column<Check>[] = [
  {
    key: 'type',
    header: 'common.type',
    cell: ({ check_type: type }) => (
      <StatusBadge tone={CHECK_TYPE_TONES[type]}>{CHECK_TYPE_LABELS[type] ?? type}</StatusBadge>
    ),
    below: { key: 'due', header: 'common.due_date', cell: check => formatDate(check.due_date) },
  },
  { key: 'amount', header: 'common.amount', cell: check => formatCurrency(check.amount_kurus), kind: 'amount' },
  {
    key: 'bank',
    header: 'cek.bank',
    cell: check => check.bank_name,
    kind: 'cut',
    below: { key: 'number', header: 'cek.check_no', cell: check => check.check_no, kind: 'cut' },
  },
  {
    key: 'drawer',
    header: 'cek.drawer',
    cell: check => check.drawer,
    kind: 'grow',
    below: { key: 'account', header: 'menu.accounts', cell: check => check.cari_account_name, kind: 'grow' },
  },
  {
    key: 'status',
    header: 'common.status',
    isOverActions: true,
    cell: ({ status }) => (
      <StatusBadge tone={CHECK_STATUS_TONES[status]}>{CHECK_STATUS_LABELS[status] ?? status}</StatusBadge>
    ),
  },
]

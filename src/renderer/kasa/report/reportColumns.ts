import type { CashReportRow, DailyCashSummary } from '../../../shared/api/kasa'
import { t } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import { formatDate } from '../../utils/dates'
import { cashCategoryLabel } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'

export const ENTRY_COLUMNS: readonly Column<CashReportRow>[] = [
  { key: 'date', header: 'common.date', cell: row => formatDate(row.transaction_date) },
  {
    key: 'type',
    header: 'raporlar.col_type',
    cell: row => t(row.transaction_type === 'income' ? 'raporlar.type_income' : 'raporlar.type_expense'),
  },
  {
    key: 'category',
    header: 'raporlar.col_category',
    kind: 'cut',
    cell: row => row.category && cashCategoryLabel(row.category),
  },
  { key: 'description', header: 'common.description', kind: 'grow', cell: row => row.description },
  {
    key: 'amount',
    header: 'common.amount',
    kind: 'amount',
    tone: row => (row.transaction_type === 'income' ? 'in' : 'out'),
    cell: row => formatCurrency(row.amount_kurus),
  },
  { key: 'account', header: 'raporlar.col_related_cari', kind: 'grow', cell: row => row.cari_account_name },
  { key: 'property', header: 'kasa.col_property', kind: 'cut', cell: row => row.property_title },
]

export const DAY_COLUMNS: readonly Column<DailyCashSummary>[] = [
  { key: 'date', header: 'common.date', kind: 'grow', cell: day => formatDate(day.date) },
  {
    key: 'income',
    header: 'raporlar.col_income',
    kind: 'number',
    tone: () => 'in',
    cell: day => formatCurrency(day.incomeKurus),
  },
  {
    key: 'expense',
    header: 'raporlar.col_expense',
    kind: 'number',
    tone: () => 'out',
    cell: day => formatCurrency(day.expenseKurus),
  },
  {
    key: 'net',
    header: 'raporlar.net',
    kind: 'amount',
    tone: day => (day.netKurus < 0 ? 'out' : undefined),
    cell: day => formatCurrency(day.netKurus),
  },
]

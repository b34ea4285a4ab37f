import type { CashReportRow, DailyCashSummary } from '../../../shared/api/kasa'
import { t } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import { CASH_ROW_COLUMNS } from '../../kit/RecordCashTable'
import { formatDate } from '../../utils/dates'
import { formatCurrency } from '../../utils/money'

const { date, category, amount } = CASH_ROW_COLUMNS

export const ENTRY_COLUMNS: readonly Column<CashReportRow>[] = [
  date,
  {
    key: 'type',
    header: 'raporlar.col_type',
    cell: row => t(row.transaction_type === 'income' ? 'raporlar.type_income' : 'raporlar.type_expense'),
  },
  { ...category, header: 'raporlar.col_category' },
  { key: 'description', header: 'common.description', kind: 'grow', cell: row => row.description },
  amount,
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

import type { RecurringTemplate } from '../../../shared/api/kasa'
import { t } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import { StatusBadge } from '../../kit/StatusBadge'
import { cashCategoryLabel } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'

export const TEMPLATE_COLUMNS: readonly Column<RecurringTemplate>[] = [
  { key: 'name', header: 'recurring.col_name', cell: template => template.name, kind: 'grow' },
  {
    key: 'type',
    header: 'recurring.col_type',
    cell: template => t(template.transaction_type === 'income' ? 'recurring.type_income' : 'recurring.type_expense'),
  },
  {
    key: 'amount',
    header: 'recurring.col_amount',
    cell: template => formatCurrency(template.amount_kurus),
    kind: 'amount',
    tone: template => (template.transaction_type === 'income' ? 'in' : 'out'),
  },
  {
    key: 'day',
    header: 'recurring.col_day',
    cell: template => t('recurring.day_value', { day: template.day_of_month }),
  },
  {
    key: 'category',
    header: 'recurring.col_category',
    cell: template => cashCategoryLabel(template.category ?? ''),
    kind: 'cut',
  },
  {
    key: 'account',
    header: 'recurring.col_account',
    cell: template => template.cari_account_name ?? template.cash_account_name,
    kind: 'grow',
  },
  {
    key: 'last',
    header: 'recurring.col_last',
    cell: template => template.last_generated_month ?? t('recurring.never_generated'),
    kind: 'cut',
  },
  {
    key: 'status',
    header: 'recurring.col_status',
    cell: template =>
      template.is_active ? (
        <StatusBadge tone="muted">{t('recurring.status_active')}</StatusBadge>
      ) : (
        <StatusBadge>{t('recurring.status_inactive')}</StatusBadge>
      ),
  },
]

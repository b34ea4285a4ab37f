import type { Product } from '../../shared/api/stok'
import { t } from '../i18n'
import type { Column } from '../kit/DataTable'
import { ActiveBadge, StatusBadge } from '../kit/StatusBadge'
import { formatQuantityWithUnit } from '../utils/formatQuantity'
import { unitLabel } from '../utils/labels'
import { formatCurrencyOrBlank } from '../utils/money'

export const PRODUCT_COLUMNS: Column<Product>[] = [
  {
    key: 'name',
    header: 'stok.product_name',
    kind: 'grow',
    cell: product => product.name,
    below: { key: 'sku', header: 'stok.sku', kind: 'grow', cell: product => product.sku },
  },
  {
    key: 'category',
    header: 'common.category',
    kind: 'grow',
    cell: product => product.category,
    below: { key: 'unit', header: 'stok.unit_label', kind: 'grow', cell: product => unitLabel(product.unit) },
  },
  {
    key: 'stock',
    header: 'stok.current_stock',
    kind: 'number',
    tone: product => (isCritical(product) ? 'alert' : undefined),
    cell: product => (
      <>
        {formatQuantityWithUnit(product.current_stock_milliunit, product.unit)}{' '}
        {isCritical(product) && <StatusBadge tone="warning">{t('dashboard.critical')}</StatusBadge>}
      </>
    ),
    below: {
      key: 'level',
      header: 'stok.critical_level',
      cell: product => formatQuantityWithUnit(product.critical_stock_milliunit, product.unit),
    },
  },
  {
    key: 'price',
    header: 'stok.sale_price_col',
    kind: 'amount',
    cell: product => formatCurrencyOrBlank(product.sale_price_kurus),
  },
  {
    key: 'status',
    header: 'common.status',
    isOverActions: true,
    cell: product => <ActiveBadge isActive={product.is_active === 1} />,
  },
]

export function isCritical(product: Product): boolean {
  return product.current_stock_milliunit <= product.critical_stock_milliunit
}

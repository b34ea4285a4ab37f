import type { StockReportFilters, StockStatusRow } from '../../../shared/api/rapor/trade'
import type { Product } from '../../../shared/api/stok'
import { type TextKey, t } from '../../i18n'
import { listProducts } from './products'

export function getStockStatusReport({ search, category }: StockReportFilters = {}): StockStatusRow[] {
  const products = listProducts({ search, category, is_active: true })
  return products.map(product => ({ ...product, status: t(stockStateOf(product)) }))
}

export function getCriticalStockReport({ search, category }: StockReportFilters = {}): Product[] {
  return listProducts({ search, category, is_active: true, critical_only: true })
}

function stockStateOf({ current_stock_milliunit, critical_stock_milliunit }: Product): TextKey {
  if (current_stock_milliunit <= 0) return 'stok.status_out'
  return current_stock_milliunit <= critical_stock_milliunit ? 'stok.status_critical' : 'stok.status_normal'
}

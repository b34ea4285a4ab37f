import type { Done, DoneMany } from '../../../../shared/api/contract'
import type {
  MenuItemChanges,
  MenuItemFilters,
  MenuItemInput,
  MenuItemRow,
  MenuPriceUpdate,
} from '../../../../shared/api/restoran'
import { isNonEmptyArray, isPositiveInt, isVatRate } from '../../../../shared/api/rules'
import { inTransaction, statement } from '../../../database/db'
import { filterList, readList } from '../../../database/lists'
import { markDeleted } from '../../../database/rows'
import { t } from '../../../i18n'
import { isEmpty } from '../../../utils/fields'
import { createServiceProduct, findProduct, getProductStock, updateServiceProduct } from '../../stok/stokService'
import { insertRow, nextSortOrder, updateRow } from '../rows'
import { MENU_NAME, requiredText } from '../texts'
import { requireCategory } from './categories'

/** Without the stock on hand, whose sum grows with the years. */
export type StoredMenuItem = Omit<MenuItemRow, 'stock_linked' | 'stock_milliunit'>

const LIVE_ITEMS = `
  SELECT item.*, product.name AS product_name, product.is_service AS product_is_service,
    product.vat_rate AS product_vat_rate
  FROM menu_items item JOIN products product ON product.id = item.product_id WHERE item.is_deleted = 0`

export function listMenuItems(filters: MenuItemFilters = {}): MenuItemRow[] {
  return listStoredItems(filters).map(withStock)
}

function getMenuItem(id: number): MenuItemRow {
  return withStock(requireMenuItem(id))
}

export function createMenuItem(data: MenuItemInput): MenuItemRow {
  const columns = checkedColumns(data)
  const stockProductId = checkedStockProductId(data.stock_product_id)
  return inTransaction(() => {
    const productId = stockProductId ?? createServiceProduct(columns)
    return getMenuItem(
      insertRow('menu_items', { ...columns, product_id: productId, sort_order: nextSortOrder('menu_items') }),
    )
  })
}

export function updateMenuItem(id: number, changes: MenuItemChanges): MenuItemRow {
  const stored = requireMenuItem(id)
  const columns = checkedColumns(changes, stored)
  const isActive = (changes.is_active === undefined ? stored.is_active : changes.is_active) ? 1 : 0
  return inTransaction(() => {
    const productId = backingProductAfter(stored, changes.stock_product_id, columns)
    updateRow('menu_items', id, { ...columns, is_active: isActive, product_id: productId })
    return getMenuItem(id)
  })
}

/** The backing product stays: past tabs and sales stand on it. */
export function deleteMenuItem(id: number): Done {
  requireMenuItem(id)
  markDeleted('menu_items', id)
  return { success: true }
}

/** All or none. */
export function bulkUpdateMenuPrices(updates: MenuPriceUpdate[]): DoneMany {
  if (!isNonEmptyArray(updates)) throw new Error(t('restoran.err_menu_price_invalid'))
  for (const update of updates) checkedPrice(update?.price_kurus)
  inTransaction(() => {
    for (const { id, price_kurus } of updates) {
      const item = requireMenuItem(id)
      updateRow('menu_items', id, { price_kurus })
      if (item.product_is_service) updateServiceProduct(item.product_id, { name: item.product_name, price_kurus })
    }
  })
  return { success: true, count: updates.length }
}

export function listStoredItems({ category_id, is_active }: MenuItemFilters = {}): StoredMenuItem[] {
  const { conditions, values } = filterList({
    categoryId: [category_id || null, 'item.category_id = @categoryId'],
    activeOnly: [is_active === true || null, 'item.is_active = 1'],
  })
  return readList<StoredMenuItem>(`${LIVE_ITEMS}${conditions} ORDER BY item.sort_order, item.name, item.id`, values)
}

export function requireMenuItem(id: number): StoredMenuItem {
  const item = isPositiveInt(id) && statement<StoredMenuItem>(`${LIVE_ITEMS} AND item.id = ?`).get(id)
  if (!item) throw new Error(t('restoran.err_menu_item_not_found'))
  return item
}

function withStock(item: StoredMenuItem): MenuItemRow {
  const isLinked = !item.product_is_service
  return { ...item, stock_linked: isLinked, stock_milliunit: isLinked ? getProductStock(item.product_id) : null }
}

/** A stock product is never changed by the menu; a service product follows its item and is never used again. */
function backingProductAfter(stored: StoredMenuItem, link: number | null | undefined, item: ItemColumns): number {
  const stockProductId = checkedStockProductId(link)
  if (stockProductId) return stockProductId
  if (stored.product_is_service) updateServiceProduct(stored.product_id, item)
  else if (link === null) return createServiceProduct(item)
  return stored.product_id
}

type ItemColumns = Pick<MenuItemRow, 'name' | 'price_kurus' | 'vat_rate' | 'category_id'>

function checkedColumns({ name, price_kurus, vat_rate, category_id }: MenuItemChanges, stored?: ItemColumns) {
  return {
    name: stored && name === undefined ? stored.name : requiredText(name, MENU_NAME),
    price_kurus: stored && price_kurus === undefined ? stored.price_kurus : checkedPrice(price_kurus),
    vat_rate: stored && vat_rate === undefined ? stored.vat_rate : checkedVatRate(vat_rate),
    category_id: stored && category_id === undefined ? stored.category_id : checkedCategoryId(category_id),
  } satisfies ItemColumns
}

function checkedPrice(priceKurus: number | undefined): number {
  if (priceKurus === undefined || !Number.isSafeInteger(priceKurus) || priceKurus < 0) {
    throw new Error(t('restoran.err_menu_price_invalid'))
  }
  return priceKurus
}

function checkedVatRate(given: MenuItemInput['vat_rate']): number | null {
  if (isEmpty(given)) return null
  const rate = typeof given === 'string' ? Number(given) : given
  if (!isVatRate(rate)) throw new Error(t('restoran.err_menu_vat_invalid'))
  return rate
}

function checkedCategoryId(id: number | null | undefined): number | null {
  return id === undefined || id === null ? null : requireCategory(id).id
}

function checkedStockProductId(id: number | null | undefined): number | null {
  if (id === undefined || id === null) return null
  const product = isPositiveInt(id) && findProduct(id)
  if (!product || product.is_service) throw new Error(t('restoran.err_product_not_found'))
  return id
}

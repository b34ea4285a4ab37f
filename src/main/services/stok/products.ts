import type { Done, DoneMany } from '../../../shared/api/contract'
import { isVatRate } from '../../../shared/api/rules'
import {
  MAX_QUANTITY_MILLIUNIT,
  type NewProduct,
  type PriceUpdate,
  type Product,
  type ProductChoice,
  type ProductFilters,
  type ProductInput,
  type ProductRecord,
} from '../../../shared/api/stok'
import { singleSpaced } from '../../../shared/textFold'
import { inTransaction, statement } from '../../database/db'
import { contains, likeParam } from '../../database/likeEscape'
import { filterList, readList } from '../../database/lists'
import { mergeField, mergeNullable } from '../../database/mergeField'
import { hasRow, insertRow, markDeleted, updateRow } from '../../database/rows'
import { t } from '../../i18n'
import { todayLocal } from '../../utils/dateUtils'
import { getProductStock, insertMovement, stockOnHand } from './ledger'

const PRODUCTS_WITH_STOCK = `
  SELECT *, ${stockOnHand('products.id')} AS current_stock_milliunit
  FROM products WHERE is_deleted = 0 AND is_service = 0`
const IS_CRITICAL = 'current_stock_milliunit <= critical_stock_milliunit'

/** `only` spares the sums of the cards that a caller would throw away. A card without a unit counts in pieces. */
export function listProducts(filters: ProductFilters = {}, only: { unit?: string; limit?: number } = {}): Product[] {
  const { search, category, is_active, critical_only } = filters
  const { conditions, values } = filterList({
    search: [
      search && likeParam(search),
      `(${contains('name', 'search')} OR ${contains('sku', 'search')} OR barcode = @barcode)`,
    ],
    category: [category, 'category = @category'],
    isActive: [typeof is_active === 'boolean' ? Number(is_active) : null, 'is_active = @isActive'],
    criticalOnly: [critical_only || null, IS_CRITICAL],
    unit: [only.unit, "COALESCE(NULLIF(unit, ''), 'adet') = @unit"],
  })
  return readList<Product>(`${PRODUCTS_WITH_STOCK}${conditions} ORDER BY id DESC LIMIT @limit`, {
    ...values,
    barcode: search?.trim(),
    limit: only.limit ?? -1,
  })
}

/** The active products, newest first, without summing their stock. */
export function listProductChoices(): ProductChoice[] {
  return statement<ProductChoice>(`
    SELECT id, name, unit, sku, barcode, purchase_price_kurus, sale_price_kurus, vat_rate
    FROM products WHERE is_deleted = 0 AND is_service = 0 AND is_active = 1 ORDER BY id DESC`).all()
}

export function getProductById(id: number): ProductRecord | null {
  const product = findProduct(id)
  if (!product) return null
  return { ...product, current_stock_milliunit: getProductStock(id), unit_locked: productHasUnitHistory(id) }
}

export function createProduct(data: NewProduct): ProductRecord {
  assertText(data.name, 'errCore.stok_name_required')
  assertText(data.unit, 'errCore.stok_unit_required')
  assertPrices(data)
  assertVatRate(data.vat_rate)
  assertBarcodeAvailable(data.barcode)
  const openingMilliunit = Number(data.opening_stock_milliunit) || 0
  assertQuantity(openingMilliunit)
  assertQuantity(data.critical_stock_milliunit ?? 0)
  const unit = data.unit.trim()
  const id = inTransaction(() => {
    const productId = insertRow('products', {
      name: singleSpaced(data.name),
      sku: data.sku || null,
      barcode: data.barcode || null,
      unit,
      category: data.category || null,
      purchase_price_kurus: data.purchase_price_kurus ?? null,
      sale_price_kurus: data.sale_price_kurus ?? null,
      vat_rate: data.vat_rate ?? null,
      critical_stock_milliunit: data.critical_stock_milliunit ?? 0,
      notes: data.notes || null,
    } satisfies Record<keyof ProductInput, unknown>)
    if (openingMilliunit > 0) {
      insertMovement({
        product_id: productId,
        movement_type: 'opening',
        quantity_milliunit: openingMilliunit,
        unit,
        description: t('errCore.desc_opening_stock'),
        movement_date: todayLocal(),
        source_type: null,
      })
    }
    return productId
  })
  return getProductById(id)!
}

export function updateProduct(id: number, data: Partial<ProductInput> & { is_active?: unknown }): ProductRecord {
  const existing = requireProduct(id)
  if ('name' in data) assertText(data.name, 'errCore.stok_name_required')
  if ('unit' in data) assertText(data.unit, 'errCore.stok_unit_required')
  const unit = (data.unit ?? existing.unit).trim()
  if (unit !== existing.unit.trim() && productHasUnitHistory(id)) throw new Error(t('errCore.stok_unit_locked'))
  assertPrices(data)
  assertVatRate(data.vat_rate)
  assertBarcodeAvailable(data.barcode, id)
  const { is_active, ...fields } = data
  updateRow('products', id, {
    name: singleSpaced(mergeField(fields, existing, 'name')),
    sku: mergeNullable(fields, existing, 'sku'),
    barcode: mergeNullable(fields, existing, 'barcode'),
    unit,
    category: mergeNullable(fields, existing, 'category'),
    purchase_price_kurus: mergeField(fields, existing, 'purchase_price_kurus'),
    sale_price_kurus: mergeField(fields, existing, 'sale_price_kurus'),
    vat_rate: mergeField(fields, existing, 'vat_rate'),
    critical_stock_milliunit: mergeField(fields, existing, 'critical_stock_milliunit'),
    notes: mergeNullable(fields, existing, 'notes'),
    is_active: 'is_active' in data ? Number(Boolean(is_active)) : existing.is_active,
  } satisfies Record<keyof ProductInput | 'is_active', unknown>)
  return getProductById(id)!
}

export function softDeleteProduct(id: number): Done {
  requireProduct(id)
  if (hasDocumentHistory(id)) throw new Error(t('errCore.stok_product_has_history'))
  if (isOnOpenTab(id)) throw new Error(t('errCore.stok_product_in_open_tab'))
  if (isInMenu(id)) throw new Error(t('errCore.stok_product_in_menu'))
  markDeleted('products', id)
  return { success: true }
}

export function bulkDeleteProducts(ids: number[]): DoneMany {
  if (!Array.isArray(ids)) return { success: true, count: 0 }
  inTransaction(() => ids.forEach(softDeleteProduct))
  return { success: true, count: ids.length }
}

export function bulkUpdatePrices(updates: PriceUpdate[]): DoneMany {
  if (!Array.isArray(updates)) return { success: true, count: 0 }
  inTransaction(() => {
    for (const update of updates) {
      if (!Number.isInteger(update?.id)) throw new Error(t('errCore.stok_product_id_invalid'))
      updateProduct(update.id, 'sale_price_kurus' in update ? { sale_price_kurus: update.sale_price_kurus } : {})
    }
  })
  return { success: true, count: updates.length }
}

export function getCriticalStockProducts(limit = 10): Product[] {
  return statement<Product>(`${PRODUCTS_WITH_STOCK} AND is_active = 1 AND ${IS_CRITICAL} ORDER BY id DESC LIMIT ?`).all(
    limit,
  )
}

export function getCriticalStockCount(): number {
  return getStockStatusCounts().criticalCount
}

export function getStockStatusCounts(): { normalCount: number; criticalCount: number; total: number } {
  const { criticalCount, total } = statement<{ criticalCount: number; total: number }>(
    `SELECT COUNT(*) FILTER (WHERE ${IS_CRITICAL}) AS criticalCount, COUNT(*) AS total
     FROM (${PRODUCTS_WITH_STOCK} AND is_active = 1)`,
  ).get()!
  return { normalCount: total - criticalCount, criticalCount, total }
}

type StoredProduct = Omit<Product, 'current_stock_milliunit'>

export function requireProduct(id: number): StoredProduct {
  const product = findProduct(id)
  if (!product) throw new Error(t('errCore.stok_product_not_found'))
  return product
}

export function findProduct(id: number): StoredProduct | undefined {
  return statement<StoredProduct>('SELECT * FROM products WHERE id = ? AND is_deleted = 0').get(id)
}

/** The live cards with this barcode. Only older data has more than one. */
export function listBarcodeHolders(barcode: string): StoredProduct[] {
  if (!barcode) return []
  // The plus keeps SQLite off the index of `is_deleted`, through which it would read every card.
  return statement<StoredProduct>('SELECT * FROM products WHERE barcode = ? AND +is_deleted = 0').all(barcode)
}

function assertText(value: unknown, key: 'errCore.stok_name_required' | 'errCore.stok_unit_required'): void {
  if (typeof value !== 'string' || value.trim() === '') throw new Error(t(key))
}

function assertPrices(data: Partial<ProductInput>): void {
  const prices = [
    [data.purchase_price_kurus, 'errCore.stok_label_purchase_price'],
    [data.sale_price_kurus, 'errCore.stok_label_sale_price'],
  ] as const
  for (const [price, label] of prices) {
    if (price === undefined || price === null) continue
    if (!Number.isSafeInteger(price) || price < 0) throw new Error(t('errCore.stok_price_invalid', { label: t(label) }))
  }
}

export function assertQuantity(milliunit: number): void {
  if (!Number.isInteger(milliunit) || Math.abs(milliunit) > MAX_QUANTITY_MILLIUNIT) {
    throw new Error(t('errCore.stok_quantity_invalid'))
  }
}

function assertVatRate(rate: unknown): void {
  if (rate !== undefined && rate !== null && !isVatRate(rate)) throw new Error(t('errCore.stok_vat_range'))
}

/** Refused here first, so that the user reads a name instead of a database error. */
function assertBarcodeAvailable(barcode: string | null | undefined, ownId = 0): void {
  const holder = listBarcodeHolders(barcode?.trim() ?? '').find(card => card.id !== ownId)
  if (holder) throw new Error(t('errCore.stok_barcode_clash', { name: holder.name }))
}

/** Quantities are added up without reading their unit, so a change would turn every stored one into the new unit. */
function productHasUnitHistory(id: number): boolean {
  return hasDocumentHistory(id) || hasRow('open_tab_items WHERE product_id = ? AND is_deleted = 0', id)
}

function hasDocumentHistory(id: number): boolean {
  return ['stock_movements', 'sale_items', 'purchase_items'].some(table => hasRow(`${table} WHERE product_id = ?`, id))
}

function isOnOpenTab(id: number): boolean {
  return hasRow(
    `open_tab_items AS line JOIN open_tabs AS tab ON tab.id = line.open_tab_id
     WHERE line.product_id = ? AND line.is_deleted = 0 AND tab.is_deleted = 0 AND tab.status = 'open'`,
    id,
  )
}

function isInMenu(id: number): boolean {
  return hasRow('menu_items WHERE product_id = ? AND is_deleted = 0', id)
}

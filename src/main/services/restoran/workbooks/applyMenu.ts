/*
 * Writes the rows of a menu sheet into the stored menu items, creating categories that don't exist
 * yet. Each row runs as one attempt: the item and the stock product are looked up, the category is
 * found or created, and then the item is added or changed. The lookups are built once before the
 * loop, and the category map alone grows during it, so that later rows reuse a category made by an
 * earlier one.
 */
import type { ImportCounts, MenuImportTotals } from '../../../../shared/api/restoran'
import { foldText } from '../../../../shared/textFold'
import { t } from '../../../i18n'
import { createCategory, listCategories } from '../menu/categories'
import { createMenuItem, listStoredItems, type StoredMenuItem, updateMenuItem } from '../menu/items'
import { changesTo, findByName } from './cells'
import { type ItemRow, listStockProducts } from './menuSheet'
import type { ImportRun, Placed } from './workbookKind'

/**
 * For the stock product, null removes the link and undefined leaves it as it is.
 */
type WantedItem = Pick<ItemRow, 'price_kurus' | 'vat_rate' | 'is_active'> & {
  category_id: number | undefined
  stock_product_id: number | null | undefined
}

/** Adds and changes, and never deletes or renames. */
export function applyMenu(rows: Placed<ItemRow>[], run: ImportRun): MenuImportTotals {
  const totals = { items: { create: 0, update: 0, unchanged: 0 }, categories: { create: 0 } }
  const categoryIds = new Map(listCategories().map(({ id, name }) => [foldText(name), id]))
  const itemsNamed = findByName(listStoredItems())
  const stockProductIdOf = stockProductFinder()

  for (const { place, name, category, stock, ...values } of rows) {
    run.attempt(place, () => {
      const [stored, namesake] = itemsNamed(name)
      // With two stored items of that name, the row can't tell which one it means.
      if (namesake) throw new Error(t('export.menu_err_name_ambiguous', { name }))
      const stock_product_id = typeof stock === 'string' ? stockProductIdOf(stock) : stock
      // A stored item can keep its price when the cell is empty, but a new one has none to keep.
      if (!stored && values.price_kurus === undefined) throw new Error(t('export.menu_err_price_required', { name }))

      const isNewCategory = category !== undefined && !categoryIds.has(foldText(category))
      const category_id = isNewCategory ? createCategory({ name: category }).id : categoryIds.get(foldText(category))
      const wanted = { ...values, category_id, stock_product_id }
      // The write happens while the key is worked out, so a refused item is not counted.
      totals.items[stored ? changeItem(stored, wanted) : addItem(name, wanted)]++
      // Only now: a refused row takes its category back with it.
      if (isNewCategory) {
        categoryIds.set(foldText(category), category_id!)
        totals.categories.create++
      }
    })
  }
  return totals
}

/**
 * The price is certain to be there, as applyMenu refuses a new item without one.
 */
function addItem(name: string, { is_active, price_kurus, ...wanted }: WantedItem): keyof ImportCounts {
  const { id } = createMenuItem({ ...wanted, name, price_kurus: price_kurus! })
  // Creation is not given the active flag, so an inactive item takes a second step.
  if (is_active === false) updateMenuItem(id, { is_active })
  return 'create'
}

function changeItem(stored: StoredMenuItem, wanted: WantedItem): keyof ImportCounts {
  // A service product is not a stock link and counts as null here. A clear mark on such an item
  // then compares null with null and changes nothing.
  const stock_product_id = stored.product_is_service ? null : stored.product_id
  const changes = changesTo({ ...stored, is_active: stored.is_active === 1, stock_product_id }, wanted)
  if (!changes) return 'unchanged'
  updateMenuItem(stored.id, changes)
  return 'update'
}

function stockProductFinder(): (nameOrCode: string) => number {
  // Each product is entered twice, under its name and under its code, so one lookup answers to
  // both.
  const productsKnownAs = findByName(
    listStockProducts().flatMap(product => [product, { ...product, name: product.sku }]),
  )
  return value => {
    // The set merges a product whose name equals its code. If a text is the name of product 4 and
    // the code of product 9, two ids remain and the text is refused.
    const [id, otherId] = new Set(productsKnownAs(value).map(product => product.id))
    if (id === undefined) throw new Error(t('export.menu_err_stock_not_found', { value }))
    if (otherId !== undefined) throw new Error(t('export.menu_err_stock_ambiguous', { value }))
    return id
  }
}

/*
 * Describes the menu workbook's items sheet in both directions, and lists the stock products that
 * its cells can point to. On export, items are written category by category, each with a text for
 * its stock product that an import can look up. On import, readRow checks the cells and leaves
 * undefined whatever an empty cell says nothing about. The category and the stock product stay as
 * texts at this point and are resolved when the rows are applied.
 */
import { MAX_MENU_NAME_LENGTH } from '../../../../shared/api/restoran/menu'
import { isVatRate } from '../../../../shared/api/rules'
import { foldText } from '../../../../shared/textFold'
import { statement } from '../../../database/db'
import { t, translationsFor } from '../../../i18n'
import { type ImportRow, lira } from '../../workbook/xlsxHelpers'
import { listCategories } from '../menu/categories'
import { listStoredItems } from '../menu/items'
import { amountToKurus, findByName, optionalNumber, parseActive, requiredName } from './cells'
import type { DataSheet } from './workbookKind'

/**
 * Compared with the number in the cell, before amountToKurus multiplies it by 100.
 */
const MAX_PRICE = 1_000_000_000
/**
 * A hyphen and two longer dashes, as spreadsheets and keyboards may give any of them.
 */
const STOCK_CLEAR_MARKS = ['-', '–', '—']

const ITEM_HEADERS = {
  category: 'export.menu_col_category',
  name: 'export.menu_col_name',
  price: 'export.menu_col_price',
  vat: 'export.menu_col_vat',
  stock: 'export.menu_col_stock',
  active: 'export.menu_col_active',
} as const
type Field = keyof typeof ITEM_HEADERS

/** What is undefined stays as it is. */
export interface ItemRow {
  /**
   * Finds the stored item, so a name changed in the sheet makes a new item and doesn't rename the
   * old one.
   */
  name: string
  price_kurus: number | undefined
  vat_rate: number | undefined
  is_active: boolean | undefined
  /** A product's name or code; null removes the link. */
  stock: string | null | undefined
  category: string | undefined
}

/**
 * Only the name needs a column, so a sheet with just names and prices can serve to update prices.
 */
export const ITEMS_SHEET: DataSheet<Field, ItemRow> = {
  name: 'export.menu_sheet_items',
  columns: ITEM_HEADERS,
  required: ['name'],
  percents: ['vat'],
  exportRows,
  sampleRows: sample => [
    {
      category: t('export.menu_sample_cat_1'),
      name: sample('export.menu_sample_item_1'),
      price: lira(85_00),
      vat: 10,
      active: t('export.menu_yes'),
    },
    {
      category: t('export.menu_sample_cat_2'),
      name: sample('export.menu_sample_item_2'),
      price: lira(40_00),
      vat: 20,
      stock: t('export.menu_sample_stock'),
      active: t('export.menu_yes'),
    },
  ],
  // The stock cell has three meanings: a clear mark gives null and removes the link, an empty cell
  // gives undefined and keeps it, and other text names a product.
  readRow: row => ({
    name: readName(row),
    price_kurus: optionalNumber(
      row,
      'price',
      price => (price <= MAX_PRICE ? amountToKurus(price) : null),
      'export.menu_err_price_invalid',
    ),
    vat_rate: readVatRate(row),
    is_active: parseActive(row, 'active', 'export.menu_err_active_invalid'),
    stock: isClearMark(row.text('stock')) ? null : row.text('stock') || undefined,
    category: row.text('category') || undefined,
  }),
  identify: ({ name }) => ({ names: [name], repeatedText: t('export.menu_err_duplicate_item', { name }) }),
}

/** Inactive ones too: a menu item may stand on them. */
export function listStockProducts(): { id: number; name: string; sku: string }[] {
  // Service products are left out, so no cell can link to one. Names and codes are trimmed here so
  // that blanks around them don't spoil a match.
  return statement<{ id: number; name: string; sku: string | null }>(
    'SELECT id, name, sku FROM products WHERE is_deleted = 0 AND is_service = 0',
  )
    .all()
    .map(({ id, name, sku }) => ({ id, name: name.trim(), sku: sku?.trim() ?? '' }))
}

function exportRows() {
  const categories = listCategories()
  // The group key is the category object itself, so the keys must come from the same array that
  // the export walks through below. An item whose category isn't in that array falls under
  // undefined.
  const itemsByCategory = Map.groupBy(listStoredItems(), item => categories.find(({ id }) => id === item.category_id))
  const stockCellOf = stockCells()
  // The undefined at the end brings in the items without a listed category, which would otherwise
  // be missing from the file. A category without items gives no row.
  return [...categories, undefined].flatMap(category =>
    (itemsByCategory.get(category) ?? []).map(item => ({
      category: category?.name,
      name: item.name,
      price: lira(item.price_kurus),
      vat: item.vat_rate,
      stock: stockCellOf(item.product_id),
      active: t(item.is_active ? 'export.menu_yes' : 'export.menu_no'),
    })),
  )
}

/** The text by which an import finds the product again; none for a service product or a deleted one. */
function stockCells(): (productId: number) => string | undefined {
  const products = listStockProducts()
  const byId = new Map(products.map(product => [product.id, product]))
  const productsNamed = findByName(products)
  return productId => {
    const product = byId.get(productId)
    // The name serves as long as it is unique. If two products are called Cola, with the codes C1
    // and C2, the cell for the first holds C1. Without a code the name has to do.
    return product?.sku && productsNamed(product.name).length > 1 ? product.sku : product?.name
  }
}

/**
 * The length is checked while reading, so a name that is too long is reported at its row before
 * anything is applied.
 */
function readName(row: ImportRow<Field>): string {
  const name = requiredName(row, 'name', 'export.menu_err_name_required')
  if (name.length > MAX_MENU_NAME_LENGTH) throw new Error(t('restoran.err_menu_name_too_long'))
  return name
}

function readVatRate(row: ImportRow<Field>): number | undefined {
  const given = row.cell('vat')
  // A typed "%10" or "10%" becomes "10" before it is parsed, while a cell that holds a number
  // passes unchanged. Only the copy's cell method is replaced, so the row itself stays as it was
  // read.
  const withoutSigns = { ...row, cell: () => (typeof given === 'string' ? given.replaceAll('%', '') : given) }
  return optionalNumber(withoutSigns, 'vat', rate => (isVatRate(rate) ? rate : null), 'export.menu_err_vat_invalid')
}

/**
 * Takes the dashes and the word for no stock in each translation, in any letter case, so the mark
 * works whatever language the file was filled in.
 */
function isClearMark(text: string): boolean {
  return [...STOCK_CLEAR_MARKS, ...translationsFor('export.menu_stock_none')].map(foldText).includes(foldText(text))
}

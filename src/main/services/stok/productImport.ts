import type { ImportCommitResult, ImportFileChoice, ImportPreview } from '../../../shared/api/files'
import { MAX_QUANTITY_MILLIUNIT, type NewProduct } from '../../../shared/api/stok'
import { UNIT_KEYS } from '../../../shared/labels'
import { foldText } from '../../../shared/textFold'
import { t } from '../../i18n'
import { mapValues } from '../../utils/mapValues'
import { getExportFolderPath } from '../workbook/exportFolder'
import {
  buildLabelMap,
  type CardImport,
  chooseImportFile,
  commitCardImport,
  type DuplicateCheck,
  findHeaderIndex,
  type ImportRow,
  lookupByLabel,
  parseImportNumber,
  previewCardImport,
  type RowOutcome,
} from '../workbook/xlsxHelpers'
import { createProduct, listProducts } from './products'

/** The headings of the template and of the exported list, in both languages. */
const HEADER_ALIASES = {
  name: ['ürün adı', 'product name'],
  sku: ['stok kodu', 'stock code'],
  barcode: ['barkod', 'barcode'],
  unit: ['birim', 'unit'],
  opening: ['açılış stoğu', 'mevcut stok', 'opening stock', 'current stock'],
  critical: ['kritik stok', 'critical stock'],
  purchase: ['alış fiyatı', 'purchase price'],
  sale: ['satış fiyatı', 'sale price'],
  notes: ['notlar', 'notes'],
}
type Field = keyof typeof HEADER_ALIASES

/** `scale` turns a cell's number into thousandths or kuruş. */
const QUANTITY = { scale: 1000, most: MAX_QUANTITY_MILLIUNIT }
const PRICE = { scale: 100, most: Number.MAX_SAFE_INTEGER }

/** In the order in which they are checked. */
const NUMBER_FIELDS = [
  { field: 'opening', stored: 'opening_stock_milliunit', ...QUANTITY, label: 'export.stok_tpl_col_opening' },
  { field: 'critical', stored: 'critical_stock_milliunit', ...QUANTITY, label: 'export.stok_tpl_col_critical' },
  { field: 'purchase', stored: 'purchase_price_kurus', ...PRICE, label: 'export.stok_tpl_col_purchase' },
  { field: 'sale', stored: 'sale_price_kurus', ...PRICE, label: 'export.stok_tpl_col_sale' },
] as const

const UNIT_ALIASES = buildLabelMap<keyof typeof UNIT_KEYS>(UNIT_KEYS, {
  kilogram: 'kg',
  piece: 'adet',
  pieces: 'adet',
  gram: 'gr',
  liter: 'litre',
})

type ProductIdentity = Pick<NewProduct, 'name' | 'sku' | 'barcode'>

const PRODUCT_IMPORT: CardImport<Field, ProductIdentity, NewProduct> = {
  columns: {
    find: findColumns,
    required: ['name'],
    missingText: 'export.err_stok_col_missing',
    listOnly: ['durum', 'status'],
    calledTotal: { describedBy: ['unit', 'notes'], addedUp: 'opening' },
  },
  listStored: listProducts,
  nameOf: product => product.name,
  duplicateTests: [
    { keyOf: ({ name }) => foldText(name).trim(), reason: () => t('export.dup_stok_name') },
    { keyOf: ({ sku }) => foldText(sku).trim(), reason: ({ sku }) => t('export.dup_stok_sku', { value: sku ?? '' }) },
    {
      keyOf: ({ barcode }) => barcode?.trim() ?? '',
      reason: ({ barcode }) => t('export.dup_stok_barcode', { value: barcode ?? '' }),
    },
  ],
  readRow: readProduct,
  create: createProduct,
}

export function selectImportFile(): Promise<ImportFileChoice> {
  return chooseImportFile(t('export.dialog_stok_import_title'), getExportFolderPath())
}

export function previewStokImport(token: string): Promise<ImportPreview> {
  return previewCardImport(PRODUCT_IMPORT, token)
}

export function commitStokImport(token: string): Promise<ImportCommitResult> {
  return commitCardImport(PRODUCT_IMPORT, token)
}

function findColumns(header: string[]): Record<Field, number> {
  // A supplier's "Unit Price" begins like the unit's heading.
  const withoutPrices = header.map(heading => (/price|fiyat|cost|maliyet/.test(heading) ? '' : heading))
  return mapValues(HEADER_ALIASES, (aliases, field) =>
    findHeaderIndex(field === 'unit' ? withoutPrices : header, aliases),
  )
}

function readProduct(
  { cell, text }: ImportRow<Field>,
  checkDuplicate: DuplicateCheck<ProductIdentity>,
): RowOutcome<NewProduct> {
  const card: NewProduct = {
    name: text('name'),
    sku: text('sku'),
    barcode: text('barcode'),
    unit: normalizeUnit(text('unit')),
    notes: text('notes'),
  }
  if (!card.name) return { error: t('export.err_stok_name_empty') }
  const duplicate = checkDuplicate(card)
  if (duplicate) return duplicate

  for (const { field, stored, scale, most, label } of NUMBER_FIELDS) {
    const value = parseImportNumber(cell(field))
    if (value === null) continue
    card[stored] = Math.round(value * scale)
    if (!(value >= 0 && card[stored] <= most)) {
      return { error: t('export.err_stok_field_invalid', { label: t(label), value: cell(field) }) }
    }
  }
  return { card }
}

function normalizeUnit(text: string): string {
  // A number stands under some other heading that begins like the unit's.
  if (/^[-\d.,\s]*$/.test(text)) return 'adet'
  // Lower-casing İ without Turkish rules would leave its dot behind as a character of its own.
  return lookupByLabel(UNIT_ALIASES, text) ?? text.replaceAll('İ', 'i').toLowerCase()
}

import type { DateRange } from '../../../shared/api/cari'
import type { ExportResult } from '../../../shared/api/files'
import type { ProductFilters } from '../../../shared/api/stok'
import { t, unitLabel } from '../../i18n'
import { formatDateLocal } from '../../utils/dateUtils'
import { getExportFolderPath } from '../workbook/exportFolder'
import {
  buildHeaderRows,
  buildStyledWorksheet,
  lira,
  milliunitToQty,
  qty,
  type SheetDef,
  todayFileSuffix,
  writeWorkbook,
} from '../workbook/xlsxHelpers'
import { listAllStockMovements } from './movements'
import { listProducts } from './products'

export function exportStokListToExcel(filters: ProductFilters = {}): Promise<ExportResult> {
  const header = [
    t('export.col_product_name'),
    t('export.col_sku'),
    t('export.col_barcode'),
    t('export.col_unit'),
    t('export.col_current_stock'),
    t('export.col_critical_stock'),
    t('export.col_purchase_price_tl'),
    t('export.col_sale_price_tl'),
    t('common.status'),
    t('common.notes'),
  ]
  const products = listProducts(filters).map(product => [
    product.name,
    product.sku,
    product.barcode,
    String(unitLabel(product.unit)),
    quantity(product.current_stock_milliunit),
    quantity(product.critical_stock_milliunit),
    price(product.purchase_price_kurus),
    price(product.sale_price_kurus),
    t(product.is_active ? 'export.status_active' : 'export.status_passive'),
    product.notes,
  ])
  const rows = [...buildHeaderRows(t('export.stok_list_title')), header, ...products]
  return write({ rows, headerRowIndex: 4, letterhead: true }, `stok-listesi-${todayFileSuffix()}.xlsx`)
}

export function exportStockMovementsToExcel({ date_from, date_to }: DateRange = {}): Promise<ExportResult> {
  const header = [
    t('common.date'),
    t('export.col_product_name'),
    t('export.col_transaction_type'),
    t('export.col_quantity'),
    t('common.description'),
  ]
  const movements = listAllStockMovements({ date_from, date_to }).map(movement => [
    formatDateLocal(movement.movement_date),
    movement.product_name,
    t(`export.movement_${movement.movement_type}`),
    quantity(movement.quantity_milliunit),
    movement.description,
  ])
  const filter = date_from || date_to ? `${date_from || ''} - ${date_to || ''}` : null
  const rows = [...buildHeaderRows(t('export.stok_movements_title'), filter), header, ...movements]
  return write({ rows, headerRowIndex: 4, letterhead: true }, `stok-hareketleri-${todayFileSuffix()}.xlsx`)
}

/** The import knows the sample row by its note and skips it. */
export function downloadStokTemplate(): Promise<ExportResult> {
  const headingsAndSamples = [
    [t('export.stok_tpl_col_name'), t('export.stok_tpl_sample_name')],
    [t('export.stok_tpl_col_sku'), 'SKU-001'],
    [t('export.stok_tpl_col_barcode'), '8690000000001'],
    [t('export.stok_tpl_col_unit'), t('export.stok_tpl_sample_unit')],
    [t('export.stok_tpl_col_opening'), 10],
    [t('export.stok_tpl_col_critical'), 2],
    [t('export.stok_tpl_col_purchase'), 50],
    [t('export.stok_tpl_col_sale'), 75],
    [t('export.stok_tpl_col_notes'), t('export.stok_tpl_sample_note')],
  ]
  const rows = [headingsAndSamples.map(([heading]) => heading), headingsAndSamples.map(([, sample]) => sample)]
  return write({ rows, headerRowIndex: 0 }, 'stok-sablonu.xlsx')
}

const quantity = (milliunit: number) => qty(milliunitToQty(milliunit))

/** No price is an empty cell: a zero would come back from an import as "free of charge". */
const price = (kurus: number | null) => (kurus === null ? null : lira(kurus))

function write(sheet: SheetDef & { letterhead?: boolean }, fileName: string): Promise<ExportResult> {
  return writeWorkbook(buildStyledWorksheet(sheet), {
    folder: getExportFolderPath(),
    fileName,
    sheetName: t('export.sheet_stock'),
  })
}

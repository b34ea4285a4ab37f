import type { DateRange } from '../../../shared/api/contract'
import type { ExportResult } from '../../../shared/api/files'
import type { ProductFilters } from '../../../shared/api/stok'
import { t, unitLabel } from '../../i18n'
import { formatDateLocal } from '../../utils/dateUtils'
import { getExportFolderPath } from '../workbook/exportFolder'
import {
  buildHeaderRows,
  buildStyledWorksheet,
  lira,
  periodText,
  quantityCell,
  type SheetDef,
  tableSheet,
  todayFileSuffix,
  writeWorkbook,
} from '../workbook/xlsxHelpers'
import { listAllStockMovements } from './movements'
import { listProducts } from './products'

export function exportStokListToExcel(filters: ProductFilters = {}): Promise<ExportResult> {
  const sheet = tableSheet(buildHeaderRows(t('export.stok_list_title')), listProducts(filters), [
    ['export.col_product_name', product => product.name],
    ['export.col_sku', product => product.sku],
    ['export.col_barcode', product => product.barcode],
    ['export.col_unit', product => String(unitLabel(product.unit))],
    ['export.col_current_stock', product => quantityCell(product.current_stock_milliunit)],
    ['export.col_critical_stock', product => quantityCell(product.critical_stock_milliunit)],
    ['export.col_purchase_price_tl', product => price(product.purchase_price_kurus)],
    ['export.col_sale_price_tl', product => price(product.sale_price_kurus)],
    ['common.status', product => t(product.is_active ? 'export.status_active' : 'export.status_passive')],
    ['common.notes', product => product.notes],
  ])
  return write({ ...sheet, letterhead: true }, `stok-listesi-${todayFileSuffix()}.xlsx`)
}

export function exportStockMovementsToExcel(range: DateRange = {}): Promise<ExportResult> {
  const heading = buildHeaderRows(t('export.stok_movements_title'), periodText(range))
  const sheet = tableSheet(heading, listAllStockMovements(range), [
    ['common.date', movement => formatDateLocal(movement.movement_date)],
    ['export.col_product_name', movement => movement.product_name],
    ['export.col_transaction_type', movement => t(`export.movement_${movement.movement_type}`)],
    ['export.col_quantity', movement => quantityCell(movement.quantity_milliunit)],
    ['common.description', movement => movement.description],
  ])
  return write({ ...sheet, letterhead: true }, `stok-hareketleri-${todayFileSuffix()}.xlsx`)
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

/** No price is an empty cell: a zero would come back from an import as "free of charge". */
const price = (kurus: number | null) => (kurus === null ? null : lira(kurus))

function write(sheet: SheetDef & { letterhead?: boolean }, fileName: string): Promise<ExportResult> {
  return writeWorkbook(buildStyledWorksheet(sheet), {
    folder: getExportFolderPath(),
    fileName,
    sheetName: t('export.sheet_stock'),
  })
}

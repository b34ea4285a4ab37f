/*
 * Turns two stock queries into export sheets. Each entry of the exported table joins the file and
 * sheet naming to a build function, which passes its filters to the stock report service and the
 * rows it gets back to a private sheet builder. The builders keep no state: they pair a text key
 * with a cell getter for each column and leave the layout to tableSheet.
 */
import type { StockStatusRow } from '../../../shared/api/rapor/trade'
import type { Product } from '../../../shared/api/stok'
import { t, unitLabel } from '../../i18n'
import { getCriticalStockReport, getStockStatusReport } from '../stok/stokRaporService'
import { buildHeaderRows, lira, milliunitToQty, type SheetDef, tableSheet } from '../workbook/xlsxHelpers'
import type { Reports } from './report'

export const STOK_REPORTS: Reports<'stockStatus' | 'criticalStock'> = {
  stockStatus: {
    filePrefix: 'stok-raporu',
    subfolder: 'stok',
    sheetName: 'export.sheet_rpt_stockStatus',
    build: filters => ({ main: buildStockStatusSheet(getStockStatusReport(filters)) }),
  },
  criticalStock: {
    filePrefix: 'kritik-stok-raporu',
    subfolder: 'stok',
    sheetName: 'export.sheet_rpt_criticalStock',
    build: filters => ({ main: buildCriticalStockSheet(getCriticalStockReport(filters)) }),
  },
}

function buildStockStatusSheet(products: readonly StockStatusRow[]): SheetDef {
  // A null sale price is passed on as 0 kurus, so an unpriced product looks the same in the sheet
  // as one priced at 0.
  return tableSheet(buildHeaderRows(t('report.stock_status_title')), products, [
    ['export.col_product_name', product => product.name],
    ['export.col_sku', product => product.sku],
    ['common.category', product => product.category],
    ['export.col_current_stock', product => milliunitToQty(product.current_stock_milliunit)],
    ['export.col_unit', product => String(unitLabel(product.unit))],
    ['export.col_critical_stock', product => milliunitToQty(product.critical_stock_milliunit)],
    ['export.col_sale_price_tl', product => lira(product.sale_price_kurus ?? 0)],
    ['common.status', product => product.status],
  ])
}

function buildCriticalStockSheet(products: readonly Product[]): SheetDef {
  // Takes whole product records, not the status rows of the other sheet, and shows neither price
  // nor status.
  return tableSheet(buildHeaderRows(t('report.critical_stock_title')), products, [
    ['export.col_product_name', product => product.name],
    ['export.col_current_stock', product => milliunitToQty(product.current_stock_milliunit)],
    ['export.col_critical_stock', product => milliunitToQty(product.critical_stock_milliunit)],
    ['export.col_unit', product => String(unitLabel(product.unit))],
    ['common.category', product => product.category],
  ])
}

/** What of the stock is written to workbooks, and new products read from one. */
export { commitStokImport, previewStokImport, selectImportFile } from './productImport'
export { downloadStokTemplate, exportStockMovementsToExcel, exportStokListToExcel } from './workbooks'

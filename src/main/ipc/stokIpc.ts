/*
 * Attaches the stock requests: products, movements, stock levels, critical stock, and the Excel
 * export and import. Arguments go straight to the services, except when a movement is created:
 * there five named fields are copied into a new object, and whatever else was sent is left behind.
 * Longer lists, critical stock, exports and the import preview run through longReading.
 */
import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import { generateEan13Barcode } from '../services/stok/barcodeService'
import {
  commitStokImport,
  downloadStokTemplate,
  exportStockMovementsToExcel,
  exportStokListToExcel,
  previewStokImport,
  selectImportFile,
} from '../services/stok/stokExportService'
import {
  bulkDeleteProducts,
  bulkUpdatePrices,
  cancelStockMovement,
  createProduct,
  createStockMovement,
  getCriticalStockCount,
  getCriticalStockProducts,
  getProductById,
  getProductStock,
  getProductStockSummary,
  listProductChoices,
  listProducts,
  listStockMovements,
  softDeleteProduct,
  updateProduct,
} from '../services/stok/stokService'
import { handleArea } from './ipcHelper'

export function registerStokIpc(): void {
  // A new field of a movement has to be added twice in movements.create, where the argument is
  // taken apart and where the new object is built. An optional field that is forgotten there gets
  // lost without an error.
  handleArea(api.stok, {
    products: {
      list: longReading(listProducts),
      listChoices: listProductChoices,
      get: getProductById,
      create: createProduct,
      update: updateProduct,
      delete: softDeleteProduct,
      bulkDelete: bulkDeleteProducts,
      bulkUpdatePrices,
      proposeBarcode: generateEan13Barcode,
    },
    movements: {
      list: longReading(listStockMovements),
      // Without a `source_type`: a movement that claimed a document could never be cancelled.
      create: ({ product_id, movement_type, quantity_milliunit, description, movement_date }) =>
        createStockMovement({ product_id, movement_type, quantity_milliunit, description, movement_date }),
      cancel: cancelStockMovement,
    },
    stock: getProductStock,
    summary: getProductStockSummary,
    critical: { list: longReading(getCriticalStockProducts), count: longReading(getCriticalStockCount) },
    exportList: longReading(exportStokListToExcel),
    exportMovements: longReading(exportStockMovementsToExcel),
    downloadTemplate: downloadStokTemplate,
    selectImportFile,
    previewImport: longReading(previewStokImport),
    commitImport: commitStokImport,
  })
}

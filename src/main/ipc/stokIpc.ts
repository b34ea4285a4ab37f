import { api } from '../../shared/api'
import { generateEan13Barcode } from '../services/stok/barcodeService'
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
  listProducts,
  listStockMovements,
  softDeleteProduct,
  updateProduct,
} from '../services/stok/stokService'
import { handleArea } from './ipcHelper'

export function registerStokIpc(): void {
  handleArea(api.stok, {
    products: {
      list: listProducts,
      get: getProductById,
      create: createProduct,
      update: updateProduct,
      delete: softDeleteProduct,
      bulkDelete: bulkDeleteProducts,
      bulkUpdatePrices,
      proposeBarcode: generateEan13Barcode,
    },
    movements: {
      list: listStockMovements,
      create: createStockMovement,
      cancel: cancelStockMovement,
    },
    stock: getProductStock,
    summary: getProductStockSummary,
    critical: { list: getCriticalStockProducts, count: getCriticalStockCount },
  })
}

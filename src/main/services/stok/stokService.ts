/** Product cards and the one ledger of their stock. */
export { getProductStock } from './ledger'
export {
  cancelStockMovement,
  createStockMovement,
  getProductStockSummary,
  listStockMovements,
} from './movements'
export {
  bulkDeleteProducts,
  bulkUpdatePrices,
  createProduct,
  findProduct,
  getCriticalStockCount,
  getCriticalStockProducts,
  getProductById,
  getStockStatusCounts,
  listBarcodeHolders,
  listProductChoices,
  listProducts,
  requireProduct,
  softDeleteProduct,
  updateProduct,
} from './products'
export { createServiceProduct, updateServiceProduct } from './serviceProducts'

/** Product cards and the one ledger of their stock. */
export { getProductStock } from './stok/ledger'
export { cancelStockMovement, createStockMovement, getProductStockSummary, listStockMovements } from './stok/movements'
export {
  bulkDeleteProducts,
  bulkUpdatePrices,
  createProduct,
  getCriticalStockCount,
  getCriticalStockProducts,
  getProductById,
  getStockStatusCounts,
  listProducts,
  softDeleteProduct,
  updateProduct,
} from './stok/products'

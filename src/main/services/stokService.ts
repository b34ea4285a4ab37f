/** Product cards and the one ledger of their stock. */
export { cancelStockMovement, createStockMovement, getProductStockSummary, listStockMovements } from './stok/movements'
export {
  bulkDeleteProducts,
  bulkUpdatePrices,
  createProduct,
  getCriticalStockCount,
  getCriticalStockProducts,
  getProductById,
  getProductStock,
  getStockStatusCounts,
  listProducts,
  softDeleteProduct,
  updateProduct,
} from './stok/products'

/** Product cards and the one ledger of their stock. */
export { getProductStock } from './ledger'
export { cancelStockMovement, createStockMovement, getProductStockSummary, listStockMovements } from './movements'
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
} from './products'

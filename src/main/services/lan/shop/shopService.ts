/** The deli till. It has no table of its own: all that it books goes through the sales and the stock. */
export { createProduct, findByBarcode, searchProducts, stockIn } from './products'
export { assertStillSold, cancelSale, createSale, getInfo, listCari } from './sales'

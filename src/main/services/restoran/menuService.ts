/** The menu: its categories, its items and the product behind each item. */

export { createCategory, deleteCategory, listCategories, updateCategory } from './menu/categories'
export {
  bulkUpdateMenuPrices,
  createMenuItem,
  deleteMenuItem,
  listMenuItems,
  listStoredItems,
  updateMenuItem,
} from './menu/items'
export { moveMenuItem } from './menu/order'

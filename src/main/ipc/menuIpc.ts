import { api } from '../../shared/api'
import * as menu from '../services/restoran/menuService'
import { handleArea } from './ipcHelper'

export function registerMenuIpc(): void {
  handleArea(api.restoran.menu, {
    categories: {
      list: menu.listCategories,
      create: menu.createCategory,
      update: menu.updateCategory,
      delete: menu.deleteCategory,
    },
    items: {
      list: menu.listMenuItems,
      create: menu.createMenuItem,
      update: menu.updateMenuItem,
      delete: menu.deleteMenuItem,
      bulkUpdatePrices: menu.bulkUpdateMenuPrices,
      move: menu.moveMenuItem,
    },
  })
}

/*
 * Attaches the requests for the menu's categories and items, and those for its Excel workbook, to
 * the services that answer them. The nested objects follow the nesting of the request table, so a
 * handler belongs to a request by its place. Only the workbook export goes through longReading.
 */
import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import * as workbook from '../services/restoran/menuExcelService'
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
  handleArea(api.restoran.workbooks.menu, {
    export: longReading(workbook.exportMenuToExcel),
    downloadTemplate: workbook.downloadMenuTemplate,
    selectImportFile: workbook.selectImportFile,
    previewImport: workbook.previewMenuImport,
    commitImport: workbook.commitMenuImport,
  })
}

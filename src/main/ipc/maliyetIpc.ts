import { api } from '../../shared/api'
import { longReading } from '../reading/longReading'
import * as workbook from '../services/restoran/maliyetExcelService'
import { searchProducts } from '../services/restoran/maliyetLookupService'
import * as maliyet from '../services/restoran/maliyetService'
import { handleArea } from './ipcHelper'

export function registerMaliyetIpc(): void {
  handleArea(api.restoran.maliyet, {
    ingredients: {
      list: maliyet.listIngredients,
      create: maliyet.createIngredient,
      update: maliyet.updateIngredient,
      delete: maliyet.deleteIngredient,
      history: maliyet.getIngredientHistory,
    },
    expenses: {
      list: maliyet.listExpenses,
      create: maliyet.createExpense,
      update: maliyet.updateExpense,
      delete: maliyet.deleteExpense,
    },
    recipes: {
      list: maliyet.listProducts,
      get: maliyet.getProduct,
      save: maliyet.saveProduct,
      duplicate: maliyet.duplicateProduct,
      delete: maliyet.deleteProduct,
    },
    lookUpPrices: longReading(searchProducts),
  })
  handleArea(api.restoran.workbooks.maliyet, {
    export: longReading(workbook.exportMaliyetToExcel),
    downloadTemplate: workbook.downloadMaliyetTemplate,
    selectImportFile: workbook.selectImportFile,
    previewImport: workbook.previewMaliyetImport,
    commitImport: workbook.commitMaliyetImport,
  })
}

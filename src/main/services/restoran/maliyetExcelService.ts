import type { CostImportPreview, CostImportResult, CostImportTotals } from '../../../shared/api/restoran'
import { applyCosts } from './workbooks/applyCosts'
import { type CostRows, EXPENSES_SHEET, INGREDIENTS_SHEET, RECIPES_SHEET } from './workbooks/costSheets'
import { chooseWorkbook, commitWorkbook, previewWorkbook } from './workbooks/importing'
import type { WorkbookKind } from './workbooks/workbookKind'
import { exportWorkbook, writeTemplate } from './workbooks/writing'

const COSTING: WorkbookKind<CostRows, CostImportTotals> = {
  area: 'maliyet',
  sheets: { ingredients: INGREDIENTS_SHEET, recipes: RECIPES_SHEET, expenses: EXPENSES_SHEET },
  apply: applyCosts,
  countRecords: ({ ingredients, recipes, expenses }) => ({
    created: ingredients.create + recipes.create + expenses.create,
    updated: ingredients.update + recipes.update + expenses.update,
  }),
}

export const exportMaliyetToExcel = () => exportWorkbook(COSTING)
export const downloadMaliyetTemplate = () => writeTemplate(COSTING)
export const selectImportFile = () => chooseWorkbook(COSTING)
export const previewMaliyetImport = (token: string): Promise<CostImportPreview> => previewWorkbook(COSTING, token)
export const commitMaliyetImport = (token: string): Promise<CostImportResult> => commitWorkbook(COSTING, token)

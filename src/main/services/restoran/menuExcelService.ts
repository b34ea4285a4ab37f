/*
 * Ties the menu's one sheet, its import step and its record counts into a single workbook kind.
 * Each exported function hands that kind to the shared workbook code, and preview and commit also
 * pass on the token they are given.
 */
import type { MenuImportTotals } from '../../../shared/api/restoran'
import { applyMenu } from './workbooks/applyMenu'
import { chooseWorkbook, commitWorkbook, previewWorkbook } from './workbooks/importing'
import { ITEMS_SHEET, type ItemRow } from './workbooks/menuSheet'
import type { WorkbookKind } from './workbooks/workbookKind'
import { exportWorkbook, writeTemplate } from './workbooks/writing'

const MENU: WorkbookKind<{ items: ItemRow }, MenuImportTotals> = {
  area: 'menu',
  sheets: { items: ITEMS_SHEET },
  apply: ({ items }, run) => applyMenu(items, run),
  // Both totals come from the items sheet alone.
  countRecords: ({ items }) => ({ created: items.create, updated: items.update }),
}

export const exportMenuToExcel = () => exportWorkbook(MENU)
export const downloadMenuTemplate = () => writeTemplate(MENU)
export const selectImportFile = () => chooseWorkbook(MENU)
export const previewMenuImport = (token: string) => previewWorkbook(MENU, token)
export const commitMenuImport = (token: string) => commitWorkbook(MENU, token)

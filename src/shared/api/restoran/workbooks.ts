import { type Done, request } from '../contract'
import type { ExportResult, ImportFileChoice, ImportRowError, LeftOut } from '../files'
import { isNonEmptyString } from '../rules'

/** The menu and the costing each travel in a workbook that is imported whole or not at all. */

export interface SheetRowError extends ImportRowError {
  /** The tab's name as it stands in the file. */
  sheet: string
}

export interface SheetLeftOut extends LeftOut {
  sheet: string
}

export interface ImportCounts {
  create: number
  update: number
  unchanged: number
}

export type MenuImportTotals = { items: ImportCounts; categories: Pick<ImportCounts, 'create'> }
export type CostImportTotals = Record<'ingredients' | 'recipes' | 'expenses', ImportCounts>

export interface WorkbookPreview<Totals> {
  /** What a commit would do. */
  totals: Totals
  /** By sheet, then by row. */
  errors: SheetRowError[]
  valid: boolean
  totalRows: number
  leftOut: SheetLeftOut[]
}

export interface WorkbookResult<Totals> extends Done {
  totals: Totals
  created: number
  updated: number
}

export type CostImportPreview = WorkbookPreview<CostImportTotals>
export type CostImportResult = WorkbookResult<CostImportTotals>

export const workbooks = {
  menu: workbookRequests<MenuImportTotals>('restoran:workbooks:menu'),
  maliyet: workbookRequests<CostImportTotals>('restoran:workbooks:maliyet'),
}

function workbookRequests<Totals>(name: string) {
  return {
    export: request<() => ExportResult>(`${name}:export`),
    downloadTemplate: request<() => ExportResult>(`${name}:downloadTemplate`),
    selectImportFile: request<() => ImportFileChoice>(`${name}:selectImportFile`),
    previewImport: request<(token: string) => WorkbookPreview<Totals>>(`${name}:previewImport`, isNonEmptyString),
    commitImport: request<(token: string) => WorkbookResult<Totals>>(`${name}:commitImport`, isNonEmptyString),
  }
}

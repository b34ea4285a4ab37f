import { randomUUID } from 'node:crypto'
import { dataFolder } from '../../desktop/paths'
import { createToken } from '../ipc/importTokenStore'
import { buildStyledWorksheet, type SheetCell, writeSheets } from '../services/workbook/xlsxHelpers'

/** Writes a workbook as a user would fill it in and answers the token of its choice. */
export function fileToImport(rows: SheetCell[][]): Promise<string> {
  return sheetsToImport({ Sheet1: rows })
}

/** The same with several sheets, by their names. */
export async function sheetsToImport(sheets: Record<string, SheetCell[][]>): Promise<string> {
  const workbook = Object.entries(sheets).map(([name, rows]) => ({ ...buildStyledWorksheet({ rows }), name }))
  const target = { folder: dataFolder(), fileName: `${randomUUID()}.xlsx` }
  return createToken((await writeSheets(workbook, target)).filePath)
}

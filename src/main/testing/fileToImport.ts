import { randomUUID } from 'node:crypto'
import { dataFolder } from '../../desktop/paths'
import { createToken } from '../ipc/importTokenStore'
import { buildStyledWorksheet, type SheetCell, writeWorkbook } from '../services/workbook/xlsxHelpers'

/** Writes a workbook as a user would fill it in and answers the token of its choice. */
export async function fileToImport(rows: SheetCell[][]): Promise<string> {
  const target = { folder: dataFolder(), fileName: `${randomUUID()}.xlsx` }
  return createToken((await writeWorkbook(buildStyledWorksheet({ rows }), target)).filePath)
}

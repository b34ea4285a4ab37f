import { desktop } from '../../../desktop'
import type { ImportFileChoice } from '../../../shared/api/files'
import { t } from '../../i18n'
import { createToken, resolveToken } from '../../ipc/importTokenStore'
import { isTemplateSampleRow } from './importCells'
import { type ImportedSheet, readWorkbook, type SheetValue } from './readWorkbook'

/** Lets the user choose a workbook to import; the page learns only the token that stands for it. */
export async function chooseImportFile(title: string): Promise<ImportFileChoice> {
  const filter = { name: t('export.dialog_excel_filter'), extensions: ['xlsx'] }
  const files = await desktop.dialogs.showOpenDialog({ title, pick: 'file', filter })
  return files?.[0] ? { success: true, token: createToken(files[0]) } : { success: false }
}

/** The sheet that an import reads: the first one, which must hold something. */
export async function readImportSheet(token: string): Promise<ImportedSheet> {
  const [sheet] = await readWorkbook(resolveToken(token))
  if (!sheet?.rows.length) throw new Error(t('export.err_excel_empty'))
  return sheet
}

/** What stands below the header, without the template's samples; `row` is the number that the user sees. */
export function filledRows(
  { rows, rowNumbers }: ImportedSheet,
  headerIndex: number,
): { row: number; cells: SheetValue[] }[] {
  return rows
    .map((cells, i) => ({ row: rowNumbers[i]!, cells }))
    .filter(({ cells }, i) => i > headerIndex && !isTemplateSampleRow(cells))
}

import fs from 'node:fs'
import { desktop } from '../../../desktop'
import type { ImportFileChoice } from '../../../shared/api/files'
import { foldText } from '../../../shared/textFold'
import { type TextKey, t, translationsFor } from '../../i18n'
import { createToken, resolveToken } from '../../ipc/importTokenStore'
import { type ImportedSheet, readWorkbook } from './readWorkbook'
import { sanitizeSheetName } from './writeWorkbook'

/**
 * Lets the user choose a workbook to import; the page learns only the token that stands for it. The choice begins
 * where the template is written, since the way there leads through a hidden folder.
 */
export async function chooseImportFile(title: string, templateFolder: string): Promise<ImportFileChoice> {
  const filter = { name: t('export.dialog_excel_filter'), extensions: ['xlsx'] }
  const startFolder = fs.existsSync(templateFolder) ? templateFolder : undefined
  const files = await desktop.dialogs.showOpenDialog({ title, pick: 'file', startFolder, filter })
  return files?.[0] ? { success: true, token: createToken(files[0]) } : { success: false }
}

/** The sheet that an import reads: the first one, which must hold something. */
export async function readImportSheet(token: string): Promise<ImportedSheet> {
  const [sheet] = await readWorkbook(resolveToken(token), 'first')
  if (!sheet?.rows.length) throw new Error(t('export.err_excel_empty'))
  return sheet
}

/**
 * For each key the first sheet that has its text as a name, in any language and letter case. A sheet that the workbook
 * lacks is absent; one without values has no rows.
 */
export async function readImportSheets<Sheet extends string>(
  token: string,
  nameKeys: Record<Sheet, TextKey>,
): Promise<Partial<Record<Sheet, ImportedSheet>>> {
  const namesOf = (key: TextKey) => translationsFor(key).map(name => foldText(sanitizeSheetName(name)))
  const sheets = await readWorkbook(resolveToken(token), Object.values<TextKey>(nameKeys).flatMap(namesOf))
  const found: Partial<Record<Sheet, ImportedSheet>> = {}
  for (const [sheet, key] of Object.entries(nameKeys) as [Sheet, TextKey][]) {
    const named = sheets.find(({ name }) => namesOf(key).includes(foldText(name)))
    if (named) found[sheet] = named
  }
  return found
}

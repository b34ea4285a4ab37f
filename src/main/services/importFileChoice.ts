import { desktop } from '../../desktop'
import type { ImportFileChoice } from '../../shared/api/files'
import { t } from '../i18n'
import { createToken } from '../ipc/importTokenStore'

/** Lets the user choose a workbook to import; the page learns only the token that stands for it. */
export async function chooseImportFile(title: string): Promise<ImportFileChoice> {
  const filter = { name: t('export.dialog_excel_filter'), extensions: ['xlsx'] }
  const files = await desktop.dialogs.showOpenDialog({ title, pick: 'file', filter })
  return files?.[0] ? { success: true, token: createToken(files[0]) } : { success: false }
}

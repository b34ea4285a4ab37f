import type { Dialogs } from '../../../desktop/types'
import { t } from '../../i18n'

export async function pickBackupFile(dialog: Dialogs, startFolder: string): Promise<string | null> {
  const files = await dialog.showOpenDialog({
    title: t('errSystem.backup_dlg_pick_title'),
    pick: 'file',
    startFolder,
    filter: { name: t('errSystem.backup_dlg_file_filter'), extensions: ['sqlite'] },
  })
  return files?.[0] ?? null
}

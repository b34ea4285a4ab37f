import { desktop } from '../../desktop'
import { api } from '../../shared/api'
import type { BackupOutcome, ExtraFolderResult, RestoreResult } from '../../shared/api/backup'
import { t } from '../i18n'
import { isLocked } from '../security/appLock'
import {
  createManualBackup,
  getAppDataFolderPath,
  getBackupFolderPath,
  getBackupStatus,
  getLastBackup,
  listBackups,
  openAppDataFolder,
  openBackupFolder,
  pickBackupFile,
  resetAllData,
  restoreBackup,
  restoreBackupFromFile,
  setExtraBackupDir,
} from '../services/backup/backupService'
import { handleArea } from './ipcHelper'

export function registerBackupIpc(): void {
  handleArea(api.backup, {
    create: createManualBackup,
    list: listBackups,
    last: getLastBackup,
    status: getBackupStatus,
    folderPath: getBackupFolderPath,
    dataFolderPath: getAppDataFolderPath,
    openFolder: openBackupFolder,
    openDataFolder: openAppDataFolder,
    restore: confirmAndRestore,
    restoreFromFile: pickAndRestore,
    chooseExtraFolder,
    clearExtraFolder: () => setExtraBackupDir(null),
    resetAllData: confirmAndReset,
  })
}

async function confirmAndRestore(backupId: number): Promise<RestoreResult> {
  const agreed = await confirmReplacement({
    message: t('errSystem.backup_dlg_restore_msg'),
    detail: t('errSystem.backup_dlg_confirm_detail'),
  })
  if (!agreed) throw new Error(t('errSystem.backup_restore_cancelled'))
  return reportFailure(restoreBackup(backupId))
}

async function pickAndRestore(): Promise<RestoreResult> {
  const file = await pickBackupFile(desktop.dialogs, getBackupFolderPath())
  if (!file) return { success: false, canceled: true }
  const agreed = await confirmReplacement({
    message: t('errSystem.backup_dlg_restore_file_msg'),
    detail: t('errSystem.backup_dlg_restore_file_detail', { path: file }),
  })
  return agreed ? reportFailure(restoreBackupFromFile(file)) : { success: false, canceled: true }
}

/** Whoever has gone on to another page meanwhile would take the present books for those of the backup. */
async function reportFailure(restoring: Promise<BackupOutcome>): Promise<BackupOutcome> {
  const outcome = await restoring
  if (!outcome.success) {
    void desktop.dialogs.showErrorBox(t('errSystem.startup_restore_failed_title'), outcome.message)
  }
  return outcome
}

async function chooseExtraFolder(): Promise<ExtraFolderResult> {
  const folders = await desktop.dialogs.showOpenDialog({
    title: t('errSystem.backup_dlg_extra_title'),
    pick: 'folder',
  })
  return folders?.[0] && !isLocked() ? setExtraBackupDir(folders[0]) : { success: false, canceled: true }
}

async function confirmAndReset(): Promise<BackupOutcome> {
  const agreed = await confirm({
    title: t('errSystem.backup_dlg_reset_title'),
    message: t('errSystem.backup_dlg_reset_msg'),
    detail: t('errSystem.backup_dlg_confirm_detail'),
    button: t('errSystem.backup_dlg_reset_btn'),
  })
  if (!agreed) throw new Error(t('errSystem.backup_reset_cancelled'))
  return resetAllData()
}

function confirmReplacement(texts: { message: string; detail: string }): Promise<boolean> {
  const title = t('errSystem.backup_dlg_restore_title')
  return confirm({ ...texts, title, button: t('errSystem.backup_dlg_restore_btn') })
}

/**
 * Enter and Escape both leave the data as it is. So does any answer after the program has locked itself: the question
 * stays open over the lock screen, and whoever answers it need not know the password.
 */
async function confirm(box: { title: string; message: string; detail: string; button: string }): Promise<boolean> {
  const { button, ...texts } = box
  const buttons = [t('errSystem.backup_dlg_cancel'), button]
  const answer = await desktop.dialogs.showMessageBox({ kind: 'warning', ...texts, buttons, defaultId: 0, cancelId: 0 })
  return answer === 1 && !isLocked()
}

import fs from 'node:fs'
import type { BackupStatus, OpenFolderResult } from '../../../shared/api/backup'
import { getDatabasePath } from '../../database/db'
import { type TextKey, t } from '../../i18n'
import { log } from '../../utils/logService'
import { openWithoutWaiting } from '../../utils/openWithoutWaiting'
import { getSetting } from '../settings/settingsStore'
import { getAppDataFolderPath, getBackupFolderPath } from './backupFiles'
import { getExtraBackupDir, getExtraLastCopy } from './extraFolder'
import { getLastBackup } from './registry'

export function getBackupStatus(): BackupStatus {
  return {
    dbPath: getDatabasePath(),
    backupFolderPath: getBackupFolderPath(),
    appDataFolderPath: getAppDataFolderPath(),
    lastBackupAt: getSetting('last_backup_at'),
    lastBackup: getLastBackup(),
    extraBackupDir: getExtraBackupDir(),
    extraLastCopy: getExtraLastCopy(),
  }
}

export function openBackupFolder(): OpenFolderResult {
  return openFolder(getBackupFolderPath(), 'openBackupFolder:', 'errSystem.backup_folder_open_failed')
}

export function openAppDataFolder(): OpenFolderResult {
  return openFolder(getAppDataFolderPath(), 'openAppDataFolder:', 'errSystem.backup_data_folder_open_failed')
}

function openFolder(folder: string, operation: string, failure: TextKey): OpenFolderResult {
  const logProblem = (problem: unknown) => log.error(`[backupService] ${operation}`, problem)
  try {
    fs.mkdirSync(folder, { recursive: true })
  } catch (error) {
    logProblem((error as Error).message)
    return { success: false, message: t(failure) }
  }
  openWithoutWaiting(folder, logProblem)
  return { success: true }
}

import fs from 'node:fs'
import path from 'node:path'
import type { BackupResult } from '../../../shared/api/backup'
import { getDatabasePath, inTransaction, statement } from '../../database/db'
import { type TextKey, t } from '../../i18n'
import { log } from '../../utils/logService'
import { setSetting } from '../settings/settingsStore'
import {
  AUTO_PREFIX,
  buildBackupFileName,
  freeBackupName,
  getBackupFolderPath,
  removeLeftovers,
  writeConsistentCopy,
} from './backupFiles'
import { copyToExtraDir } from './extraFolder'
import { oneAtATime } from './oneAtATime'
import { mirrorPhotosToBackup } from './photoMirror'
import { addRecord, hasAutoBackupOfToday, pruneAutoBackups } from './registry'
import { settleStrayLinks } from './strayLinks'

type BackupType = 'auto' | 'manual'

const KINDS = {
  auto: {
    prefix: AUTO_PREFIX,
    ok: 'errSystem.backup_auto_ok',
    failed: 'errSystem.backup_auto_error',
    doneInLog: 'Otomatik yedek alındı:',
    failedInLog: 'createAutoBackup:',
    photosInLog: 'fotoğraf aynası (otomatik):',
  },
  manual: {
    prefix: '',
    ok: 'errSystem.backup_manual_ok',
    failed: 'errSystem.backup_manual_error',
    doneInLog: 'Manuel yedek alındı:',
    failedInLog: 'createManualBackup:',
    photosInLog: 'fotoğraf aynası (manuel):',
  },
} as const satisfies Record<BackupType, object>

/** Once in each local day; a failed attempt leaves the day open for the next one. */
export function createAutoBackup(): Promise<BackupResult> {
  return createBackup('auto')
}

export function createManualBackup(): Promise<BackupResult> {
  return createBackup('manual')
}

/**
 * Writes and registers one copy. Others may write meanwhile: `isCurrent` tells whether the copy still holds everything
 * at the moment of asking.
 */
export async function takeBackup(type: BackupType): Promise<{ result: BackupResult; isCurrent: () => boolean }> {
  const startedAt = new Date().toISOString()
  const { prefix, ok, failed, doneInLog, failedInLog } = KINDS[type]
  const recordFailure = (backup_path: string, message: TextKey) => {
    try {
      addRecord({ backup_path, backup_type: type, file_size: null, status: 'failed', message, created_at: startedAt })
    } catch (error) {
      // On a full disk the user still has to learn that there is no backup.
      log.error(`[backupService] ${failedInLog}`, (error as Error).message)
    }
    return { result: { success: false, message: t(message) }, isCurrent: () => false }
  }
  if (!fs.existsSync(getDatabasePath())) return recordFailure('', 'errSystem.backup_db_not_found')

  const folder = getBackupFolderPath()
  const file = path.join(folder, freeBackupName(folder, prefix + buildBackupFileName()))
  try {
    fs.mkdirSync(folder, { recursive: true })
    removeLeftovers(folder, /\.sqlite\.tmp(-journal)?$/)
    await settleStrayLinks()
    const changesBefore = countChanges()
    await writeConsistentCopy(getDatabasePath(), file)
    const hasMissedNothing = countChanges() === changesBefore
    const fileSize = fs.statSync(file).size
    inTransaction(() => {
      const record = { backup_path: file, backup_type: type, file_size: fileSize, created_at: startedAt }
      addRecord({ ...record, status: 'success', message: ok })
      setSetting('last_backup_at', startedAt)
    })
    const changesAfter = countChanges()
    const isCurrent = () => hasMissedNothing && countChanges() === changesAfter
    log.info(`[backupService] ${doneInLog}`, file)
    return { result: { success: true, path: file, fileSize, message: t(ok) }, isCurrent }
  } catch (error) {
    log.error(`[backupService] ${failedInLog}`, (error as Error).message)
    return recordFailure(file, failed)
  }
}

async function createBackup(type: BackupType): Promise<BackupResult> {
  const result = await oneAtATime(async (): Promise<BackupResult> => {
    if (type === 'auto' && hasAutoBackupOfToday()) {
      return { success: false, skipped: true, message: t('errSystem.backup_already_today') }
    }
    const { result } = await takeBackup(type)
    if (result.path) {
      if (type === 'auto') await pruneAutoBackups()
      await mirrorPhotos(type)
    }
    return result
  })
  // Outside the queue: a slow drive must not hold up the next backup or a restore.
  if (result.path) await copyToExtraDir(result.path)
  return result
}

async function mirrorPhotos(type: BackupType): Promise<void> {
  try {
    await mirrorPhotosToBackup()
  } catch (error) {
    log.error(`[backupService] ${KINDS[type].photosInLog}`, (error as Error).message)
  }
}

/** Rows written on the program's connection since it was opened. */
function countChanges(): number {
  return statement<{ changes: number }>('SELECT total_changes() AS changes').get()!.changes
}

import type { BackupOutcome } from '../../../shared/api/backup'
import { getDatabase, inTransaction, statement } from '../../database/db'
import { noteReplacement } from '../../database/heldRequests'
import { insertDefaultCashAccount } from '../../database/migrations/seeds'
import { OWN_TABLES } from '../../database/ownTables'
import { t } from '../../i18n'
import { log } from '../../utils/logService'
import { setSetting } from '../settings/settingsStore'
import { checkRestoreSource } from './checkRestoreSource'
import { copyToExtraDir } from './extraFolder'
import { replaceBooks } from './oneAtATime'
import { deletePhotos, isEveryPhotoMirrored, mirrorPhotosToBackup } from './photoMirror'
import { takeBackup } from './takeBackup'

/** Settings, the registry of backups and the running numbers of new rows stay. */
const BUSINESS_TABLES = OWN_TABLES.filter(table => table !== 'app_settings' && table !== 'backups')

/** What was under way may still enter something while the backup is written; then it is taken again, but not for ever. */
const BACKUP_ATTEMPTS = 3

export async function resetAllData(): Promise<BackupOutcome> {
  const { backup, ...outcome } = await replaceBooks(async (): Promise<BackupOutcome & { backup?: string }> => {
    const backup = await backUpEverything()
    if (!backup) return { success: false, message: t('errSystem.backup_reset_precheck_failed') }
    // At once, so that no entry can come in that the backup lacks.
    return { ...(await deleteEverything(backup)), backup }
  })
  if (backup) await copyToExtraDir(backup)
  return outcome
}

async function deleteEverything(backup: string): Promise<BackupOutcome> {
  try {
    deleteBusinessData()
    noteReplacement()
    await deletePhotos()
    return { success: true, message: t('errSystem.backup_reset_ok', { path: backup }) }
  } catch (error) {
    log.error('[backupService] resetAllData:', (error as Error).message)
    return { success: false, message: t('errSystem.backup_reset_error') }
  }
}

/** Answers the path of a backup that holds all data of this very moment and can be restored, or null. */
async function backUpEverything(): Promise<string | null> {
  try {
    for (let attempt = 1; attempt <= BACKUP_ATTEMPTS; attempt++) {
      await mirrorPhotosToBackup()
      const { result, isCurrent } = await takeBackup('manual')
      if (!result.path) return null
      const refusal = await checkRestoreSource(result.path)
      if (refusal) throw new Error(refusal)
      if (isCurrent()) return isEveryPhotoMirrored() ? result.path : null
    }
    log.warn('[backupService] resetAllData:', 'yedek alınırken sürekli yeni kayıt girildi')
  } catch (error) {
    log.error('[backupService] resetAllData:', (error as Error).message)
  }
  return null
}

function deleteBusinessData(): void {
  const db = getDatabase()
  // Cash rows and account movements point at each other. SQLite ignores this switch inside a transaction.
  db.pragma('foreign_keys = OFF')
  try {
    inTransaction(() => {
      for (const table of BUSINESS_TABLES) statement(`DELETE FROM ${table}`).run()
      setSetting('default_cash_account_id', String(insertDefaultCashAccount(db)))
      const orphans = db.pragma('foreign_key_check') as unknown[]
      if (orphans.length > 0) throw new Error(t('errSystem.backup_reset_orphans', { count: orphans.length }))
    })
  } finally {
    db.pragma('foreign_keys = ON')
  }
}

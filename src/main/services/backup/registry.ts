import fs from 'node:fs'
import path from 'node:path'
import { removeFile } from '../../../desktop/heldFile'
import type { BackupRecord } from '../../../shared/api/backup'
import { inTransaction, statement } from '../../database/db'
import { PRE_MIGRATION_PREFIX } from '../../database/preMigrationBackup'
import { hasRow } from '../../database/rows'
import type { TextKey } from '../../i18n'
import { log } from '../../utils/logService'
import { AUTO_PREFIX, BEFORE_RESTORE_PREFIX, getBackupFolderPath, momentInName } from './backupFiles'

const AUTO_KEEP = 7

type NewRecord = Omit<BackupRecord, 'id' | 'message'> & { message: TextKey }

export function addRecord(record: NewRecord): void {
  statement(
    `INSERT INTO backups (backup_path, backup_type, file_size, status, message, created_at)
     VALUES (@backup_path, @backup_type, @file_size, @status, @message, @created_at)`,
  ).run(record)
}

export function listBackups(limit?: number | null): BackupRecord[] {
  try {
    reconcileBackupFolder()
  } catch (error) {
    log.error('[backupService] listBackups — klasör taraması başarısız:', (error as Error).message)
  }
  return statement<BackupRecord>('SELECT * FROM backups ORDER BY created_at DESC, id DESC LIMIT ?').all(limit ?? 10)
}

export function getLastBackup(): BackupRecord | null {
  const newest = "SELECT * FROM backups WHERE status = 'success' ORDER BY created_at DESC, id DESC LIMIT 1"
  return statement<BackupRecord>(newest).get() ?? null
}

export function findRestorableRecord(id: number): BackupRecord | undefined {
  return statement<BackupRecord>("SELECT * FROM backups WHERE id = ? AND status = 'success'").get(id)
}

/** A record of the future, left by a wrong clock, says nothing about today. */
export function hasAutoBackupOfToday(): boolean {
  const ofToday = "backups WHERE backup_type = 'auto' AND status = 'success' AND created_at >= ? AND created_at < ?"
  return hasRow(ofToday, midnightIn(0), midnightIn(1))
}

/** Keeps the newest automatic backups. One dated after today is from before the clock was set back, so it goes first. */
export async function pruneAutoBackups(): Promise<void> {
  const tomorrow = midnightIn(1)
  const newestFirst = statement<BackupRecord>("SELECT * FROM backups WHERE backup_type = 'auto' AND status = 'success'")
    .all()
    .sort((a, b) => takenAt(b).localeCompare(takenAt(a)) || b.id - a.id)
  const past = newestFirst.filter(record => takenAt(record) < tomorrow)
  const future = newestFirst.filter(record => takenAt(record) >= tomorrow)
  for (const { id, backup_path } of [...past, ...future].slice(AUTO_KEEP)) {
    if (isInsideBackupFolder(backup_path)) {
      try {
        // Freeing a file of this size takes long enough to be felt.
        await removeFile(backup_path)
      } catch (error) {
        log.error('[backupService] pruneAutoBackups — dosya silinemedi:', (error as Error).message)
      }
    } else log.warn('[backupService] pruneAutoBackups — yedek klasörü dışındaki yol silinmedi:', backup_path)
    statement('DELETE FROM backups WHERE id = ?').run(id)
  }
}

/** Brings the registry in line with the folder, which others may change; answers the number of records added. */
export function reconcileBackupFolder(): number {
  const folder = getBackupFolderPath()
  if (!fs.existsSync(folder)) return 0
  return inTransaction(() => {
    // A restored registry may name files elsewhere, which pruning must never reach.
    const autoRecords = statement<BackupRecord>("SELECT * FROM backups WHERE backup_type = 'auto'").all()
    for (const { id, backup_path } of autoRecords) {
      if (!isInsideBackupFolder(backup_path)) statement('DELETE FROM backups WHERE id = ?').run(id)
    }
    const paths = statement<{ backup_path: string }>("SELECT backup_path FROM backups WHERE backup_path <> ''").all()
    const known = new Set(paths.map(({ backup_path }) => path.resolve(backup_path)))
    const unknown = fs.readdirSync(folder).filter(name => {
      return name.endsWith('.sqlite') && !known.has(path.join(folder, name))
    })
    return unknown.filter(name => addFoundFile(path.join(folder, name))).length
  })
}

function midnightIn(days: number): string {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + days).toISOString()
}

/** A file that was found in the folder may bear the time when it was copied there; its name still knows better. */
function takenAt({ backup_path, created_at }: BackupRecord): string {
  const named = momentInName(path.basename(backup_path))?.toISOString()
  return named && named < created_at ? named : created_at
}

function addFoundFile(file: string): boolean {
  const stat = fs.statSync(file, { throwIfNoEntry: false })
  if (!stat) return false
  addRecord({
    backup_path: file,
    backup_type: path.basename(file).startsWith(AUTO_PREFIX) ? 'auto' : 'manual',
    file_size: stat.size,
    status: 'success',
    message: describeByName(path.basename(file)),
    created_at: stat.mtime.toISOString(),
  })
  return true
}

function describeByName(name: string): TextKey {
  if (name.startsWith(PRE_MIGRATION_PREFIX)) return 'errSystem.backup_desc_pre_migration'
  if (name.startsWith(BEFORE_RESTORE_PREFIX)) return 'errSystem.backup_desc_before_restore'
  if (name.startsWith(AUTO_PREFIX)) return 'errSystem.backup_desc_auto'
  return 'errSystem.backup_desc_generic'
}

function isInsideBackupFolder(file: string): boolean {
  return file.endsWith('.sqlite') && path.dirname(path.resolve(file)) === getBackupFolderPath()
}

import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import type { BackupOutcome, BackupRecord } from '../../../shared/api/backup'
import { getDatabase, getDatabasePath, openDatabase, statement } from '../../database/db'
import { noteReplacement } from '../../database/heldRequests'
import { quoteName } from '../../database/migrations/catalog'
import { queryFile } from '../../database/queryFile'
import { t } from '../../i18n'
import { readers } from '../../reading/readers'
import { log } from '../../utils/logService'
import {
  BEFORE_RESTORE_PREFIX,
  buildBackupFileName,
  freeBackupName,
  getBackupFolderPath,
  JOURNAL_ENDINGS,
  removeDatabaseFile,
  writeConsistentCopy,
} from './backupFiles'
import { checkRestoreSource } from './checkRestoreSource'
import { replaceBooks } from './oneAtATime'
import { restorePhotosFromBackup } from './photoMirror'
import { addRecord, findRestorableRecord, reconcileBackupFolder } from './registry'
import { CORRUPT_PREFIX, replaceDataFile, unfinishedFilePath } from './replaceDataFile'
import { settleStrayLinks } from './strayLinks'

/**
 * Stay as they are in the data so far. A backup may come from elsewhere: it must not lock the user out, send the extra
 * copies to another place or open the network service with a PIN that somebody knows. Nor does it know of itself: the
 * settings would name an earlier copy as the last one, or none at all.
 */
const TRUSTED_SETTING_KEYS = [
  'app_password_hash',
  'last_backup_at',
  'extra_backup_dir',
  'extra_backup_last',
  'kitchen_server_enabled',
  'kitchen_server_port',
  'kitchen_pin',
  'kitchen_waiter_enabled',
  'kitchen_waiter_pin',
  'kitchen_shop_enabled',
  'kitchen_shop_pin',
  'kitchen_printer_address',
]

interface KeptRows {
  settings: SettingRow[]
  /** With their ids, or a list loaded before the restore would lead to another backup than it shows. */
  backups: BackupRecord[]
}

interface SettingRow {
  key: string
  value: string | null
  description: string | null
  created_at: string
  updated_at: string
}

export function restoreBackup(backupId: number): Promise<BackupOutcome> {
  return replaceBooks(async () => {
    const record = findRestorableRecord(backupId)
    if (!record) return { success: false, message: t('errSystem.backup_record_not_found') }
    return restoreFromFile(record.backup_path, record.file_size)
  })
}

export function restoreBackupFromFile(source: string): Promise<BackupOutcome> {
  return replaceBooks(() => restoreFromFile(source, null))
}

/** For a start whose data file cannot be opened; the file is set aside. All settings come from the backup. */
export async function restoreOverBrokenDatabase(source: string): Promise<BackupOutcome> {
  try {
    const refusal = await copyForRestore(source)
    if (refusal) return { success: false, message: refusal }
    await bringPhotosBack(source)
    upgradeCopy(null)
    const folder = path.dirname(getDatabasePath())
    const stamp = new Date().toISOString().replace(/[:.]/g, '-')
    replaceDataFile(path.join(folder, freeBackupName(folder, `${CORRUPT_PREFIX}${stamp}.sqlite`)))
    log.info('[backupService] Bozuk DB yedekten onarıldı:', source)
    return { success: true, message: t('errSystem.backup_repair_ok') }
  } catch (error) {
    return fail('restoreOverBrokenDatabase:', error)
  }
}

/** All that can fail happens to a copy; the data so far stays in use until the copy is ready to take its place. */
async function restoreFromFile(source: string, recordedSize: number | null): Promise<BackupOutcome> {
  try {
    const refusal = await copyForRestore(source)
    if (refusal) return { success: false, message: refusal }
    await bringPhotosBack(source)
    await settleStrayLinks()
    await readers.pauseFor(() => putCopyInPlace(source, recordedSize))
    log.info('[backupService] Yedekten geri yükleme tamamlandı:', source)
    return { success: true, message: t('errSystem.backup_restore_ok') }
  } catch (error) {
    return fail('restoreBackup:', error)
  }
}

/** Nothing in here may wait: an entry made meanwhile would miss both the restored data and the safety copy. */
function putCopyInPlace(source: string, recordedSize: number | null): void {
  upgradeCopy(readKeptRows())
  const folder = getBackupFolderPath()
  fs.mkdirSync(folder, { recursive: true })
  const safetyCopy = path.join(folder, freeBackupName(folder, BEFORE_RESTORE_PREFIX + buildBackupFileName()))
  gatherInOneFile(getDatabase())
  replaceDataFile(safetyCopy)
  noteReplacement()
  registerRestore({ source, recordedSize, safetyCopy })
}

/** Answers why the source must not be restored, or null once its copy stands. */
async function copyForRestore(source: string): Promise<string | null> {
  if (!source || !fs.existsSync(source)) return t('errSystem.backup_file_not_found')
  // On Windows a virus scanner may have kept the journal of an earlier restore. It would be played into this copy.
  await removeDatabaseFile(unfinishedFilePath())
  const readable = await copyIfUnreadable(source)
  try {
    const refusal = await checkRestoreSource(readable)
    if (refusal) return refusal
    await writeConsistentCopy(readable, unfinishedFilePath())
    dropTriggersAndViews(unfinishedFilePath())
    return null
  } finally {
    if (readable !== source) await removeDatabaseFile(readable)
  }
}

/**
 * SQLite reads a file that was in daily use only where it may write beside it, and one that a crash has left in the
 * middle of a change only after taking that back. Both happen to a copy, so that the user's file stays as it is. Answers
 * the path to read.
 */
async function copyIfUnreadable(source: string): Promise<string> {
  try {
    await queryFile(source, ['SELECT 1 FROM sqlite_master LIMIT 1'])
    return source
  } catch {
    const copy = `${unfinishedFilePath()}-source`
    // An attempt that broke off may have left a journal.
    await removeDatabaseFile(copy)
    for (const ending of ['', ...JOURNAL_ENDINGS]) {
      if (!fs.existsSync(source + ending)) continue
      await fs.promises.copyFile(source + ending, copy + ending)
      // A copy takes over the write protection of its source.
      await fs.promises.chmod(copy + ending, 0o600)
    }
    playJournal(copy)
    return copy
  }
}

function playJournal(file: string): void {
  const db = new Database(file)
  try {
    db.pragma('user_version')
  } catch {
    // What is no database is refused by the check that follows.
  } finally {
    db.close()
  }
}

/** This program has none. In a file from elsewhere they would run with every entry. */
function dropTriggersAndViews(file: string): void {
  const db = new Database(file)
  try {
    const foreign = db.prepare("SELECT type, name FROM sqlite_master WHERE type IN ('trigger', 'view')").all()
    for (const { type, name } of foreign as { type: string; name: string }[]) {
      db.exec(`DROP ${type} IF EXISTS ${quoteName(name)}`)
    }
  } finally {
    db.close()
  }
}

/** The photos come first: after a crash nobody would fetch them. Those that the restored data lacks do no harm. */
async function bringPhotosBack(source: string): Promise<void> {
  try {
    await restorePhotosFromBackup()
    await restorePhotosFromBackup(path.dirname(source))
  } catch (error) {
    log.error('[backupService] fotoğraf geri yükleme:', (error as Error).message)
  }
}

function readKeptRows(): KeptRows {
  const marks = TRUSTED_SETTING_KEYS.map(() => '?').join(', ')
  return {
    settings: statement<SettingRow>(
      `SELECT key, value, description, created_at, updated_at FROM app_settings WHERE key IN (${marks})`,
    ).all(...TRUSTED_SETTING_KEYS),
    backups: statement<BackupRecord>('SELECT * FROM backups').all(),
  }
}

/** Null leaves the copy's own rows. */
function upgradeCopy(kept: KeptRows | null): void {
  const db = openDatabase(unfinishedFilePath())
  try {
    if (kept) replaceKeptRows(db, kept)
    gatherInOneFile(db)
  } finally {
    db.close()
  }
}

function replaceKeptRows(db: Database.Database, { settings, backups }: KeptRows): void {
  const removeSetting = db.prepare('DELETE FROM app_settings WHERE key = ?')
  const insertSetting = db.prepare(
    `INSERT INTO app_settings (key, value, description, created_at, updated_at)
     VALUES (@key, @value, @description, @created_at, @updated_at)`,
  )
  const insertBackup = db.prepare(
    `INSERT INTO backups (id, backup_path, backup_type, file_size, status, message, created_at)
     VALUES (@id, @backup_path, @backup_type, @file_size, @status, @message, @created_at)`,
  )
  db.transaction(() => {
    for (const key of TRUSTED_SETTING_KEYS) removeSetting.run(key)
    for (const row of settings) insertSetting.run(row)
    db.exec('DELETE FROM backups')
    for (const row of backups) insertBackup.run(row)
  })()
}

/**
 * Before a file moves, all that was entered should stand in it, not in the journal beside it. That needs no other journal
 * on the disk, which a virus scanner could hold.
 */
function gatherInOneFile(db: Database.Database): void {
  try {
    db.pragma('journal_mode = MEMORY')
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'SQLITE_BUSY') {
      // The data so far stay in use, and a crash must not damage them.
      if (db.pragma('journal_mode', { simple: true }) === 'memory') db.pragma('journal_mode = DELETE')
      throw error
    }
    // Another program keeps the file open; the journal can at least be emptied.
    db.pragma('wal_checkpoint(TRUNCATE)')
  }
}

function registerRestore(restore: { source: string; recordedSize: number | null; safetyCopy: string }): void {
  const now = new Date()
  try {
    // The file was last written long ago, but it is the copy of this moment.
    fs.utimesSync(restore.safetyCopy, now, now)
    reconcileBackupFolder()
    addRecord({
      backup_path: restore.source,
      backup_type: 'restore',
      file_size: restore.recordedSize,
      status: 'success',
      message: 'errSystem.backup_restore_ok',
      created_at: now.toISOString(),
    })
  } catch (error) {
    log.error('[backupService] restoreBackup — kayıt yazılamadı:', (error as Error).message)
  }
}

async function fail(operation: string, error: unknown): Promise<BackupOutcome> {
  log.error(`[backupService] ${operation}`, (error as Error).message)
  // What cannot go now goes at the next start.
  await removeDatabaseFile(unfinishedFilePath()).catch(() => {})
  return { success: false, message: t('errSystem.backup_restore_error') }
}

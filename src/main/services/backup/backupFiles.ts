import fs from 'node:fs'
import { rename } from 'node:fs/promises'
import path from 'node:path'
import { onceLetGo, removeFile } from '../../../desktop/heldFile'
import { dataFolder } from '../../../desktop/paths'
import { LEAVE_HELD_JOURNAL } from '../../database/preMigrationBackup'
import { queryFile } from '../../database/queryFile'
import { t } from '../../i18n'
import { todayFileSuffix } from '../../utils/dateUtils'
import { log } from '../../utils/logService'
import { copyInPortions, flush, flushWhileWritten } from './flushing'

const BACKUP_FOLDER_NAME = 'backups'
export const AUTO_PREFIX = 'auto_'
export const BEFORE_RESTORE_PREFIX = 'before_restore_'
const MANUAL_PREFIX = 'velmo_on_rudoreze_backup_'
const UNFINISHED_ENDING = '.tmp'
/** SQLite plays what it finds in them into whichever file they stand beside, and damages every file but their own. */
export const JOURNAL_ENDINGS = ['-wal', '-journal']

export function getBackupFolderPath(): string {
  return path.join(dataFolder(), BACKUP_FOLDER_NAME)
}

export function getAppDataFolderPath(): string {
  return dataFolder()
}

/** Local time, since the user looks for "yesterday evening". */
export function buildBackupFileName(moment = new Date()): string {
  return `${MANUAL_PREFIX}${todayFileSuffix(moment)}.sqlite`
}

/** Null for a name that holds none. */
export function momentInName(name: string): Date | null {
  const [, day, time] = name.match(/_(\d{4}-\d\d-\d\d)_(\d\d-\d\d-\d\d)/) ?? []
  const moment = new Date(`${day}T${time?.replaceAll('-', ':')}`)
  return Number.isNaN(moment.getTime()) ? null : moment
}

/** Whether this program gave the name to an automatic backup; in a folder of the user others may look alike. */
export function isAutoBackupName(name: string): boolean {
  return name.startsWith(AUTO_PREFIX) && isOwnName(name)
}

/** The same for what a quit left of any half-written backup. */
export function isHalfBackupName(name: string): boolean {
  return isUnfinished(name) && isOwnName(name.slice(0, -UNFINISHED_ENDING.length))
}

function isOwnName(name: string): boolean {
  return /^(auto_)?velmo_on_rudoreze_backup_\d{4}-\d\d-\d\d_\d\d-\d\d-\d\d(_\d+)?\.sqlite$/.test(name)
}

export function freeBackupName(folder: string, name: string): string {
  const stem = path.basename(name, '.sqlite')
  let free = name
  for (let number = 2; fs.existsSync(path.join(folder, free)); number++) free = `${stem}_${number}.sqlite`
  return free
}

/**
 * Copies a database with all that was committed, also what still stands in its journal, while others go on using it.
 * The copy gets its name only once it is complete and sound on the disk.
 */
export async function writeConsistentCopy(source: string, target: string): Promise<void> {
  const unfinished = target + UNFINISHED_ENDING
  try {
    await removeDatabaseFile(unfinished)
    await flushWhileWritten(unfinished, queryFile(source, ...LEAVE_HELD_JOURNAL, ['VACUUM INTO ?', unfinished]))
    if (!(await validateSqliteFile(unfinished))) throw new Error(t('errSystem.backup_verify_failed'))
    await keepUnderName(unfinished, target)
  } catch (error) {
    await removeDatabaseFile(unfinished).catch(() => {})
    throw error
  }
}

/** Copies any other file in the same way; `check` may still refuse the copy. */
export async function copyWholeFile(
  source: string,
  target: string,
  check: (copy: string) => Promise<void> = async () => {},
): Promise<void> {
  const unfinished = target + UNFINISHED_ENDING
  try {
    await copyInPortions(source, unfinished)
    await check(unfinished)
    await keepUnderName(unfinished, target)
  } catch (error) {
    await removeFile(unfinished).catch(() => {})
    throw error
  }
}

export function isUnfinished(name: string): boolean {
  return name.endsWith(UNFINISHED_ENDING)
}

/** Removes what a quit or a power cut left half written. A file that is still in use goes the next time. */
export function removeLeftovers(folder: string, names: RegExp): void {
  for (const name of fs.readdirSync(folder).filter(name => names.test(name))) {
    try {
      fs.rmSync(path.join(folder, name))
    } catch (error) {
      log.warn('[backupService] yarım dosya silinemedi:', (error as Error).message)
    }
  }
}

export async function validateSqliteFile(file: string): Promise<boolean> {
  try {
    // A value that no list knows came from an older release; it is no damage.
    const [, rows] = await queryFile(file, ['PRAGMA ignore_check_constraints = ON'], ['PRAGMA quick_check(1)'])
    return (rows as { quick_check: string }[])[0]?.quick_check === 'ok'
  } catch {
    return false
  }
}

export async function removeDatabaseFile(file: string): Promise<void> {
  for (const part of withSideFiles(file)) await removeFile(part)
}

/** What SQLite may have left beside it comes first: a journal must never be without its file. */
export function withSideFiles(file: string): string[] {
  return [...JOURNAL_ENDINGS, '-shm', ''].map(ending => file + ending)
}

/** After this, a power cut loses neither the content nor the name. */
async function keepUnderName(unfinished: string, target: string): Promise<void> {
  await onceLetGo(() => flush(unfinished, 'r+'))
  await onceLetGo(() => rename(unfinished, target))
  // Windows and some network drives cannot flush a folder; they keep names safe by themselves.
  await flush(path.dirname(target), 'r').catch(() => {})
}

import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { onceLetGoSync, removeFileSync } from '../../desktop/heldFile'
import { quickCheck } from './integrity'
import { CURRENT_SCHEMA_VERSION, inspectDatabaseState } from './migrations'
import { noteOrphans } from './orphans'

export const PRE_MIGRATION_PREFIX = 'pre_migration_'
const PRE_MIGRATION_KEEP = 3

const UNFINISHED_ENDING = '.tmp'

/**
 * For before `VACUUM INTO`, whose copy has a journal until it is complete. On Windows SQLite can't delete it while a
 * virus scanner looks at it, and after a second it would give up the copy for that. In exclusive mode it empties the
 * journal and may leave it behind. The first line sets that also for the copy, which is attached later; the second takes it
 * back for the source, which others go on using.
 */
export const LEAVE_HELD_JOURNAL: [string][] = [
  ['PRAGMA locking_mode = EXCLUSIVE'],
  ['PRAGMA main.locking_mode = NORMAL'],
]

/** Keeps the file as it is before its schema changes. Answers the copy's path, or null when no copy is due. */
export function createPreMigrationBackup(db: Database.Database, databasePath: string): string | null {
  const { hasData, version } = inspectDatabaseState(db)
  if (!hasData || version >= CURRENT_SCHEMA_VERSION) return null
  try {
    const folder = path.join(path.dirname(databasePath), 'backups')
    const stamp = new Date().toISOString().replace(/[:.]/g, '-')
    const target = path.join(folder, `${PRE_MIGRATION_PREFIX}v${version}_${stamp}.sqlite`)
    fs.mkdirSync(folder, { recursive: true })
    writeWholeCopy(db, target)
    return target
  } catch (error) {
    console.error('[db] Migration öncesi yedek alınamadı:', error)
    const reason = error instanceof Error ? error.message : String(error)
    throw Object.assign(
      new Error(
        `Veritabanı güncellenmeden önce güvenlik yedeği alınamadı (${reason}). ` +
          'Verileriniz değiştirilmedi; disk alanını ve klasör izinlerini kontrol edip uygulamayı yeniden başlatın.',
        { cause: error },
      ),
      { code: 'PRE_MIGRATION_BACKUP_FAILED' },
    )
  }
}

/**
 * For after a failed upgrade, which leaves the data as they were: while they are sound, the copy only repeats them.
 * Kept, it would be joined by another one at each further start, until the disk is full.
 */
export function dropNeedlessBackup(db: Database.Database, backup: string): void {
  try {
    if (quickCheck(db) === 'ok') removeFileSync(backup)
  } catch (error) {
    console.warn('[db] Gereksiz güncelleme yedeği silinemedi:', error)
  }
}

/** For after the upgrade: until then an older copy may be the only good one. The new copy always stays. */
export function prunePreMigrationBackups(newest: string): void {
  const folder = path.dirname(newest)
  try {
    const names = fs.readdirSync(folder).filter(name => name.startsWith(PRE_MIGRATION_PREFIX))
    const unfinished = names.filter(name => name.endsWith(UNFINISHED_ENDING))
    const older = names
      .filter(name => name.endsWith('.sqlite') && name !== path.basename(newest))
      .sort((a, b) => (timeStampOf(a) < timeStampOf(b) ? 1 : -1))
    for (const name of [...unfinished, ...older.slice(PRE_MIGRATION_KEEP - 1)]) {
      removeFileSync(path.join(folder, name))
    }
  } catch (error) {
    console.warn('[db] Eski güncelleme yedekleri silinemedi:', error)
  }
}

/** The copy gets its name only once it is complete and sound on the disk. */
function writeWholeCopy(db: Database.Database, target: string): void {
  const unfinished = target + UNFINISHED_ENDING
  try {
    for (const [sql] of LEAVE_HELD_JOURNAL) db.exec(sql)
    db.prepare('VACUUM INTO ?').run(unfinished)
    const copy = new Database(unfinished)
    try {
      // Another journal that could be held. If the note fails, the copy goes anyway.
      copy.pragma('journal_mode = MEMORY')
      const answer = quickCheck(copy)
      if (answer !== 'ok') throw new Error(answer)
      // The upgrade has not seen to them yet, and without the note this copy could not be restored.
      noteOrphans(copy)
    } finally {
      copy.close()
    }
    onceLetGoSync(() => fs.renameSync(unfinished, target))
  } catch (error) {
    removeFileSync(unfinished)
    throw error
  }
}

/** The names also hold the schema version, which must not decide what is old. */
function timeStampOf(name: string): string {
  return name.slice(name.lastIndexOf('_') + 1)
}

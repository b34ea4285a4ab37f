import fs from 'node:fs'
import path from 'node:path'
import { dataFolder } from '../../../desktop/paths'
import { closeDatabase, getDatabase, getDatabasePath } from '../../database/db'
import { log } from '../../utils/logService'
import { getBackupFolderPath, removeDatabaseFile, removeLeftovers, validateSqliteFile } from './backupFiles'

export const CORRUPT_PREFIX = 'corrupt_'

/** Where a restored copy is made ready. */
export function unfinishedFilePath(): string {
  return `${getDatabasePath()}.restore-unfinished`
}

/**
 * Puts the ready copy in the data file's place, opens it, and keeps the data so far under `setAside`. When anything
 * fails, all is as it was, and the failure is thrown on.
 *
 * The renames follow an order that `finishInterruptedReplacement` can read after a crash: the temporary file exists
 * from the first to the last of them, and the journal goes before its data file and comes back after it.
 */
export function replaceDataFile(setAside: string): void {
  const live = getDatabasePath()
  const ready = readyFilePath()
  closeDatabase()
  // A journal whose file the user deleted must not be taken for ours after a crash.
  for (const journal of journalsWithoutFile()) fs.rmSync(journal)
  fs.renameSync(unfinishedFilePath(), ready)
  try {
    if (fs.existsSync(`${live}-wal`)) moveFile(`${live}-wal`, `${setAside}-wal`)
    if (fs.existsSync(live)) moveFile(live, setAside)
    fs.rmSync(`${live}-shm`, { force: true })
    fs.renameSync(ready, live)
    getDatabase()
  } catch (error) {
    putBack(live, ready, setAside)
    throw error
  }
}

/** Before the first opening: a crash may have left the data file, or its journal, under another name. */
export async function finishInterruptedReplacement(): Promise<void> {
  const live = getDatabasePath()
  const ready = readyFilePath()
  if (fs.existsSync(dataFolder())) removeLeftovers(dataFolder(), /\.restore-unfinished/)
  if (!fs.existsSync(ready)) return
  if (fs.existsSync(live)) {
    const journal = journalsWithoutFile()[0]
    if (journal && !fs.existsSync(`${live}-wal`)) moveFile(journal, `${live}-wal`)
    removeDatabaseFile(ready)
  } else if (await validateSqliteFile(ready)) {
    fs.renameSync(ready, live)
    log.info('[backupService] Yarım kalan geri yükleme tamamlandı:', live)
  }
}

/** Only a complete copy ever carries this name. */
function readyFilePath(): string {
  return `${getDatabasePath()}.restore-tmp`
}

function putBack(live: string, ready: string, setAside: string): void {
  try {
    closeDatabase()
    if (!fs.existsSync(ready)) {
      fs.rmSync(`${live}-wal`, { force: true })
      fs.rmSync(`${live}-shm`, { force: true })
      fs.renameSync(live, ready)
    }
    if (fs.existsSync(setAside)) moveFile(setAside, live)
    if (fs.existsSync(`${setAside}-wal`)) moveFile(`${setAside}-wal`, `${live}-wal`)
    removeDatabaseFile(ready)
  } catch (error) {
    log.error('[backupService] geri yükleme kurtarması başarısız:', (error as Error).message)
  }
}

function journalsWithoutFile(): string[] {
  return [dataFolder(), getBackupFolderPath()]
    .filter(folder => fs.existsSync(folder))
    .flatMap(folder => fs.readdirSync(folder).map(name => path.join(folder, name)))
    .filter(file => /^(corrupt|before_restore)_.*\.sqlite-wal$/.test(path.basename(file)))
    .filter(journal => !fs.existsSync(journal.slice(0, -'-wal'.length)))
}

/** The backup folder may be on another drive, where a rename cannot reach. */
function moveFile(from: string, to: string): void {
  try {
    fs.renameSync(from, to)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error
    fs.copyFileSync(from, `${to}.tmp`)
    fs.renameSync(`${to}.tmp`, to)
    fs.rmSync(from)
  }
}

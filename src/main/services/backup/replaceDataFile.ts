import fs from 'node:fs'
import path from 'node:path'
import { onceLetGoSync, removeFileSync } from '../../../desktop/heldFile'
import { dataFolder } from '../../../desktop/paths'
import { closeDatabase, getDatabase, getDatabasePath, incomingFilePath } from '../../database/db'
import { log } from '../../utils/logService'
import { getBackupFolderPath, JOURNAL_ENDINGS, removeLeftovers, withSideFiles } from './backupFiles'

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
 * from the first to the last of them, and the journals go before their data file and come back after it.
 */
export function replaceDataFile(setAside: string): void {
  const live = getDatabasePath()
  const ready = incomingFilePath()
  closeDatabase()
  // A journal whose file the user deleted, or that a failed attempt left, must not be taken for ours after a crash.
  const strayJournals = [...journalsWithoutFile(), ...JOURNAL_ENDINGS.map(ending => ready + ending)]
  strayJournals.forEach(removeFileSync)
  moveFile(unfinishedFilePath(), ready)
  try {
    moveJournals(live, setAside)
    if (fs.existsSync(live)) moveFile(live, setAside)
    moveFile(ready, live)
    onceLetGoSync(getDatabase)
  } catch (error) {
    putBack(live, ready, setAside)
    throw error
  }
}

/** Before the first opening: a crash may have left the data file, or its journal, under another name. */
export function finishInterruptedReplacement(): void {
  const live = getDatabasePath()
  const ready = incomingFilePath()
  if (fs.existsSync(dataFolder())) removeLeftovers(dataFolder(), /\.restore-unfinished/)
  if (!fs.existsSync(ready)) return
  if (fs.existsSync(live)) {
    for (const journal of journalsWithoutFile()) moveJournals(fileOf(journal), live)
    withSideFiles(ready).forEach(removeFileSync)
  } else {
    moveJournals(ready, live)
    moveFile(ready, live)
    log.info('[backupService] Yarım kalan geri yükleme tamamlandı:', live)
  }
}

function putBack(live: string, ready: string, setAside: string): void {
  try {
    closeDatabase()
    if (!fs.existsSync(ready)) {
      moveFile(live, ready)
      moveJournals(live, ready)
    }
    if (fs.existsSync(setAside)) moveFile(setAside, live)
    moveJournals(setAside, live)
    withSideFiles(ready).forEach(removeFileSync)
  } catch (error) {
    log.error('[backupService] geri yükleme kurtarması başarısız:', (error as Error).message)
  }
}

function journalsWithoutFile(): string[] {
  return [dataFolder(), getBackupFolderPath()]
    .filter(folder => fs.existsSync(folder))
    .flatMap(folder => fs.readdirSync(folder).map(name => path.join(folder, name)))
    .filter(file => /^(corrupt|before_restore)_.*\.sqlite-(wal|journal)$/.test(path.basename(file)))
    .filter(journal => !fs.existsSync(fileOf(journal)))
}

function fileOf(journal: string): string {
  return journal.slice(0, journal.lastIndexOf('-'))
}

function moveJournals(from: string, to: string): void {
  for (const ending of JOURNAL_ENDINGS) if (fs.existsSync(from + ending)) moveFile(from + ending, to + ending)
  removeFileSync(`${from}-shm`)
}

/** The backup folder may be on another drive, where a rename cannot reach. */
function moveFile(from: string, to: string): void {
  try {
    onceLetGoSync(() => fs.renameSync(from, to))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error
    fs.copyFileSync(from, `${to}.tmp`)
    moveFile(`${to}.tmp`, to)
    removeFileSync(from)
  }
}

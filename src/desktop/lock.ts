import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'

let held: Database.Database | null = null

/**
 * One running program for each data folder. The lock is one that the operating system gives on a file and takes back
 * however the process ends; Node cannot ask for it, the database library can. A later start touches a second file,
 * which the first process watches.
 */
export function takeLock(folder: string, onSecondStart: () => void): boolean {
  makePrivateFolder(folder)
  const bell = path.join(folder, 'second-start')
  const file = path.join(folder, 'running.lock')
  let lock: Database.Database | null
  try {
    lock = lockFile(file)
  } catch {
    // A power cut can leave anything in the file. It is emptied, not replaced: two files would be two locks.
    fs.writeFileSync(file, '')
    lock = lockFile(file)
  }
  if (!lock) {
    fs.writeFileSync(bell, String(process.pid))
    return false
  }
  held = lock
  fs.writeFileSync(bell, '')
  try {
    fs.watch(bell, { persistent: false }, () => {
      if (!readQuietly(bell)) return
      fs.writeFileSync(bell, '')
      onSecondStart()
    }).on('error', () => {})
  } catch {
    // The system gives only so many watchers to a user. Without one, a later start cannot call this window to the front.
  }
  return true
}

export function releaseLock(): void {
  held?.close()
  held = null
}

/** Null when another process has the lock. */
function lockFile(file: string): Database.Database | null {
  const lock = new Database(file, { timeout: 0 })
  try {
    return lock.exec('BEGIN EXCLUSIVE')
  } catch (error) {
    lock.close()
    if ((error as { code?: string }).code === 'SQLITE_BUSY') return null
    throw error
  }
}

/** Other users of the computer have no business in it, also where an earlier release has made the folder. */
function makePrivateFolder(folder: string): void {
  fs.mkdirSync(folder, { recursive: true, mode: 0o700 })
  try {
    fs.chmodSync(folder, 0o700)
  } catch {
    // Some drives know no rights.
  }
}

function readQuietly(file: string): string {
  try {
    return fs.readFileSync(file, 'utf8')
  } catch {
    return ''
  }
}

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
  fs.mkdirSync(folder, { recursive: true })
  const bell = path.join(folder, 'second-start')
  const lock = new Database(path.join(folder, 'running.lock'), { timeout: 0 })
  try {
    lock.exec('BEGIN EXCLUSIVE')
  } catch (error) {
    lock.close()
    if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error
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

function readQuietly(file: string): string {
  try {
    return fs.readFileSync(file, 'utf8')
  } catch {
    return ''
  }
}

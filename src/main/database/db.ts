import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { dataFolder } from '../../desktop/paths'
import { foldText } from '../../shared/textFold'
import { quickCheck } from './integrity'
import { roughPattern } from './likeEscape'
import { markClosedInOrder, runMigrations } from './migrations'
import { createPreMigrationBackup, dropNeedlessBackup, prunePreMigrationBackups } from './preMigrationBackup'

export const DB_FILE_NAME = 'velmo_on_rudoreze.sqlite'

interface Connection {
  db: Database.Database
  transact: Database.Transaction<(work: () => unknown) => unknown>
  statements: Map<string, Database.Statement>
}

let connection: Connection | null = null

export function getDatabasePath(): string {
  return path.join(dataFolder(), DB_FILE_NAME)
}

/** Where a restored copy lies from the first to the last step of taking the data file's place. */
export function incomingFilePath(): string {
  return `${getDatabasePath()}.restore-tmp`
}

/** The one connection, opened, checked and upgraded on first demand. Ask for it each time: a restore replaces it. */
export function getDatabase(): Database.Database {
  return currentConnection().db
}

/** For the start: as the first `getDatabase`, but faster from a disk that has not been read yet. */
export function openDataFile(): void {
  if (!connection) readIntoMemory(getDatabasePath())
  currentConnection()
}

export function closeDatabase(): void {
  connection?.db.close()
  connection = null
}

/**
 * For the end of the program: afterwards the data file alone holds everything, for whoever copies it. Closing sees to
 * that only when no backup or reader has the file open.
 */
export function closeDatabaseForGood(): void {
  if (!connection) return
  try {
    markClosedInOrder(connection.db)
    connection.db.pragma('wal_checkpoint(TRUNCATE)')
  } finally {
    closeDatabase()
  }
}

/** Everything that `work` writes stands or falls together. A call inside another one joins it. */
export function inTransaction<T>(work: () => T): T {
  return currentConnection().transact.immediate(work) as T
}

/** Leaves out what would change the answer's form (`pluck`, `raw` …) for the statement's next user. */
type SharedStatement<Row> = Pick<Database.Statement<unknown[], Row>, 'get' | 'all' | 'run' | 'iterate'>

/** Prepares a text once per connection. For fixed texts only: each one is kept until the connection closes. */
export function statement<Row = unknown>(sql: string): SharedStatement<Row> {
  const { db, statements } = currentConnection()
  let prepared = statements.get(sql)
  if (!prepared) {
    prepared = db.prepare(sql)
    statements.set(sql, prepared)
  }
  return prepared as Database.Statement<unknown[], Row>
}

function currentConnection(): Connection {
  if (!connection) {
    // Such a copy is left when the data file could neither be replaced nor put back. A new one would hide the data.
    const mayCreate = !fs.existsSync(incomingFilePath())
    connection = connectionTo(openDatabase(getDatabasePath(), { mayCreate }))
  }
  return connection
}

function connectionTo(db: Database.Database): Connection {
  return { db, transact: db.transaction(work => work()), statements: new Map() }
}

/** Opens any file of this program as the data file is opened: checked, and upgraded where it is older. */
export function openDatabase(file: string, { mayCreate = true } = {}): Database.Database {
  fs.mkdirSync(path.dirname(file), { recursive: true })
  const db = new Database(file, { fileMustExist: !mayCreate })
  try {
    useWriteAheadLog(db)
    db.pragma('foreign_keys = ON')
    // WAL's usual NORMAL can lose the last entries on a power cut.
    db.pragma('synchronous = FULL')
    refuseDamagedFile(db)
    // Ten years of a shop fit into 64 MB; with the driver's 16 MB every long account is read from the file again.
    db.pragma('cache_size = -65536')
    addFunctions(db)
    upgradeWithBackup(db, file)
    return db
  } catch (error) {
    closeQuietly(db)
    throw error
  }
}

/**
 * For a reader process only, since it takes the place of the one connection: all that `work` reads is of one moment,
 * and it can write nothing. The connection stays for the next reading, but not the snapshot, which would keep the
 * journal from being emptied.
 */
export async function inSnapshot<T>(work: () => T): Promise<Awaited<T>> {
  if (connection?.db.name !== getDatabasePath()) {
    closeDatabase()
    connection = connectionTo(openForReading(getDatabasePath()))
  }
  const { db } = connection
  db.exec('BEGIN')
  try {
    return await work()
  } finally {
    if (db.inTransaction) db.exec('ROLLBACK')
  }
}

function openForReading(file: string): Database.Database {
  const db = new Database(file, { readonly: true })
  try {
    addFunctions(db)
    // Every entry empties a reader's cache; this way it reads the system's own, which all readers share.
    db.pragma('mmap_size = 2000000000')
    db.pragma('cache_size = -65536')
    return db
  } catch (error) {
    closeQuietly(db)
    throw error
  }
}

/**
 * SQLite would write a journal for the switch, and give it up when it can't delete that: on Windows a virus scanner may
 * hold each new file for seconds. The switch changes only the first sector of the file, which is written whole or not.
 */
function useWriteAheadLog(db: Database.Database): void {
  if (db.pragma('journal_mode', { simple: true }) !== 'wal') db.pragma('journal_mode = MEMORY')
  db.pragma('journal_mode = WAL')
}

function addFunctions(db: Database.Database): void {
  db.function('tr_lower', (value: unknown) => (value === null ? null : foldText(String(value))))
  db.function('rough_pattern', { deterministic: true }, roughPattern)
}

function upgradeWithBackup(db: Database.Database, file: string): void {
  const backup = createPreMigrationBackup(db, file)
  try {
    runMigrations(db)
  } catch (error) {
    if (backup) dropNeedlessBackup(db, backup)
    throw error
  }
  if (backup) prunePreMigrationBackups(backup)
}

/**
 * The check jumps through the whole file; a disk is several times faster when it may first read it in one go. Never do
 * this while the database is open: closing another handle on the file would drop SQLite's locks.
 */
function readIntoMemory(file: string): void {
  if (!fs.existsSync(file)) return
  const buffer = Buffer.allocUnsafe(256 * 1024)
  const handle = fs.openSync(file, 'r')
  try {
    while (fs.readSync(handle, buffer) > 0);
  } finally {
    fs.closeSync(handle)
  }
}

function refuseDamagedFile(db: Database.Database): void {
  // The check goes through the file page by page. It is fastest with a cache that fits into the processor's own.
  db.pragma('cache_size = -500')
  const answer = quickCheck(db)
  if (answer === 'ok') return
  throw Object.assign(new Error(`Veritabanı bütünlük kontrolünden geçemedi: ${answer}`), { code: 'DB_CORRUPT' })
}

function closeQuietly(db: Database.Database): void {
  try {
    db.close()
  } catch {
    // The error that led here is the one worth telling.
  }
}

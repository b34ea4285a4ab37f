import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { dataFolder } from '../../desktop/paths'
import { foldText } from '../../shared/textFold'
import { quickCheck } from './integrity'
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

/** The one connection, opened, checked and upgraded on first demand. Ask for it each time: a restore replaces it. */
export function getDatabase(): Database.Database {
  return currentConnection().db
}

export function closeDatabase(): void {
  connection?.db.close()
  connection = null
}

/**
 * For the end of the program: afterwards the data file alone holds everything, for whoever copies it. Closing sees to
 * that only when no backup or long reading has the file open.
 */
export function closeDatabaseForGood(): void {
  if (!connection) return
  try {
    markClosedInOrder(connection.db)
    connection.db.pragma('wal_checkpoint(FULL)')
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
    const db = openDatabase(getDatabasePath())
    connection = { db, transact: db.transaction(work => work()), statements: new Map() }
  }
  return connection
}

/** Opens any file of this program as the data file is opened: checked, and upgraded where it is older. */
export function openDatabase(file: string): Database.Database {
  fs.mkdirSync(path.dirname(file), { recursive: true })
  const db = new Database(file)
  try {
    db.pragma('journal_mode = WAL')
    db.pragma('foreign_keys = ON')
    // WAL's usual NORMAL can lose the last entries on a power cut.
    db.pragma('synchronous = FULL')
    refuseDamagedFile(db)
    addFunctions(db)
    upgradeWithBackup(db, file)
    // Ten years of a shop fit into 64 MB; with the driver's 16 MB every long account is read from the file again.
    // The check above reads each page once and would only lose time by keeping them.
    db.pragma('cache_size = -65536')
    return db
  } catch (error) {
    closeQuietly(db)
    throw error
  }
}

/**
 * For a reader process only, since it takes the place of the one connection: all that `work` reads is of one moment,
 * and it can write nothing.
 */
export async function inSnapshot<T>(work: () => T): Promise<Awaited<T>> {
  const db = new Database(getDatabasePath(), { readonly: true })
  connection = { db, transact: db.transaction(work => work()), statements: new Map() }
  try {
    addFunctions(db)
    // A new connection has nothing in its cache; this way it reads the system's own, without copying each page.
    db.pragma('mmap_size = 2000000000')
    db.pragma('cache_size = -65536')
    db.exec('BEGIN')
    return await work()
  } finally {
    connection = null
    db.close()
  }
}

function addFunctions(db: Database.Database): void {
  db.function('tr_lower', (value: unknown) => (value === null ? null : foldText(String(value))))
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

function refuseDamagedFile(db: Database.Database): void {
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

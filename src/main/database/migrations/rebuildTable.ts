import type { Database } from 'better-sqlite3'
import { columnNames } from './catalog'
import { addLaterColumns } from './laterColumns'

/**
 * SQLite can't change the keys and CHECKs of a table, so its rows move into a new one made from `definition`.
 * `values` gives the SQL expression of each column that doesn't keep its value. The table's indexes are lost.
 */
export function rebuildTable(
  db: Database,
  table: string,
  definition: string,
  values: Record<string, string> = {},
): void {
  const copy = `${table}_new`
  const highestId = db.prepare('SELECT seq FROM sqlite_sequence WHERE name = ?').pluck().get(table)
  db.exec(`DROP TABLE IF EXISTS ${copy}`)
  db.exec(definition.replace(`CREATE TABLE IF NOT EXISTS ${table}`, `CREATE TABLE ${copy}`))
  addLaterColumns(db, table, copy)

  const oldColumns = new Set(columnNames(db, table))
  const columns = columnNames(db, copy).filter(column => oldColumns.has(column) || column in values)
  const selected = columns.map(column => values[column] ?? column)
  db.exec(`INSERT INTO ${copy} (${columns.join(', ')}) SELECT ${selected.join(', ')} FROM ${table}`)
  db.exec(`DROP TABLE ${table}`)
  db.exec(`ALTER TABLE ${copy} RENAME TO ${table}`)
  keepIdsUnused(db, table, highestId)
}

/** The id of a deleted row must not come back: a link without a declared key may still hold it. */
function keepIdsUnused(db: Database, table: string, highestId: unknown): void {
  if (!Number.isSafeInteger(highestId)) return
  const raised = db.prepare('UPDATE sqlite_sequence SET seq = max(seq, ?) WHERE name = ?').run(highestId, table)
  if (raised.changes === 0) db.prepare('INSERT INTO sqlite_sequence (name, seq) VALUES (?, ?)').run(table, highestId)
}

/** Fails with `message` and the first fault found in the file. */
export function refuseDamage(db: Database, message: string): void {
  const [first] = db.pragma('integrity_check(1)') as { integrity_check: string }[]
  if (first?.integrity_check !== 'ok') throw new Error(`${message} ${JSON.stringify(first)}`)
}

import type { Database } from 'better-sqlite3'

export interface Column {
  name: string
  notnull: 0 | 1
}

interface ForeignKey {
  from: string
  table: string
}

/** For every name that was read from a file: whoever made the file has chosen it. */
export function quoteName(name: string): string {
  return `"${name.replaceAll('"', '""')}"`
}

/** The CREATE statement as the file keeps it; empty when there is no such table. */
export function storedDefinition(db: Database, table: string): string {
  const sql = db.prepare("SELECT sql FROM sqlite_master WHERE type = 'table' AND name = ?").pluck().get(table)
  return (sql as string | undefined) ?? ''
}

export function columnsOf(db: Database, table: string): Column[] {
  return db.prepare<[string], Column>('SELECT * FROM pragma_table_info(?)').all(table)
}

export function columnNames(db: Database, table: string): string[] {
  return columnsOf(db, table).map(column => column.name)
}

export function foreignKeysOf(db: Database, table: string): ForeignKey[] {
  return db.prepare<[string], ForeignKey>('SELECT * FROM pragma_foreign_key_list(?)').all(table)
}

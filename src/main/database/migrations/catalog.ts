import type { Database } from 'better-sqlite3'

export interface Column {
  name: string
  notnull: 0 | 1
}

interface ForeignKey {
  from: string
  table: string
}

export function tableNames(db: Database): string[] {
  return db.prepare("SELECT name FROM sqlite_master WHERE type = 'table'").pluck().all() as string[]
}

/** The CREATE statement as the file keeps it; empty when there is no such table. */
export function storedDefinition(db: Database, table: string): string {
  const sql = db.prepare("SELECT sql FROM sqlite_master WHERE type = 'table' AND name = ?").pluck().get(table)
  return (sql as string | undefined) ?? ''
}

export function columnsOf(db: Database, table: string): Column[] {
  return db.pragma(`table_info(${table})`) as Column[]
}

export function columnNames(db: Database, table: string): string[] {
  return columnsOf(db, table).map(column => column.name)
}

export function foreignKeysOf(db: Database, table: string): ForeignKey[] {
  return db.pragma(`foreign_key_list(${table})`) as ForeignKey[]
}

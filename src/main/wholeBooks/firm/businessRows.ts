import Database from 'better-sqlite3'
import { getDatabasePath } from '../../database/db'

const NOT_BUSINESS = ['app_settings', 'backups', 'sqlite_sequence']

/** Every row by its table. The file itself says which tables there are, so a new one can't be forgotten. */
export function businessRows(): Record<string, unknown[]> {
  const db = new Database(getDatabasePath(), { readonly: true })
  try {
    const tables = db.prepare("SELECT name FROM sqlite_master WHERE type = 'table'").pluck().all() as string[]
    return Object.fromEntries(
      tables
        .filter(table => !NOT_BUSINESS.includes(table))
        .map(table => [table, db.prepare(`SELECT * FROM ${table} ORDER BY rowid`).all()]),
    )
  } finally {
    db.close()
  }
}

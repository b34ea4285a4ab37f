import type { Database } from 'better-sqlite3'
import { columnsOf, foreignKeysOf, tableNames } from './catalog'

/**
 * Empties links to rows that don't exist: a single one would make every later backup unfit for a restore.
 * One query per link, so that each can run on its index.
 */
export function clearDanglingLinks(db: Database): void {
  for (const table of tableNames(db)) {
    const required = new Set(
      columnsOf(db, table)
        .filter(column => column.notnull)
        .map(column => column.name),
    )
    for (const { from, table: parent } of foreignKeysOf(db, table)) {
      const isDangling = `${from} IS NOT NULL AND ${from} NOT IN (SELECT id FROM ${parent})`
      const links = db.prepare(`SELECT id || ' → ' || ${from} FROM ${table} WHERE ${isDangling}`).pluck().all()
      if (links.length === 0) continue
      if (required.has(from)) {
        console.warn(
          `[migrations] ${table}.${from}: ${parent} içinde karşılığı olmayan zorunlu bağlar:`,
          links.join(', '),
        )
      } else {
        db.exec(`UPDATE ${table} SET ${from} = NULL WHERE ${isDangling}`)
        console.warn(
          `[migrations] ${table}.${from}: ${parent} içinde karşılığı olmayan bağlar boşaltıldı:`,
          links.join(', '),
        )
      }
    }
  }
}

/** Fails with `message` and the first broken link of these tables. */
export function refuseBrokenLinks(db: Database, tables: string[], message: string): void {
  for (const table of tables) {
    const [violation] = db.pragma(`foreign_key_check(${table})`) as unknown[]
    if (violation) throw new Error(`${message} ${JSON.stringify(violation)}`)
  }
}

import type { Database } from 'better-sqlite3'
import { forgetOrphans, noteOrphans } from '../orphans'
import { OWN_TABLES } from '../ownTables'
import { columnsOf, foreignKeysOf, quoteName } from './catalog'

interface Link {
  table: string
  column: string
  parent: string
  isRequired: boolean
}

/**
 * Empties links to rows that don't exist, and notes those that can't be empty: a single one would make every later
 * backup unfit for a restore. One query per link, so that each can run on its index.
 */
export function clearDanglingLinks(db: Database): void {
  let hasOrphans = false
  for (const { table, column, parent, isRequired } of OWN_TABLES.flatMap(table => linksOf(db, table))) {
    const [rows, link] = [quoteName(table), quoteName(column)]
    const isDangling = `${link} IS NOT NULL AND ${link} NOT IN (SELECT id FROM ${quoteName(parent)})`
    const dangling = db.prepare(`SELECT id || ' → ' || ${link} FROM ${rows} WHERE ${isDangling}`).pluck().all()
    if (dangling.length === 0) continue
    if (isRequired) hasOrphans = true
    else db.exec(`UPDATE ${rows} SET ${link} = NULL WHERE ${isDangling}`)
    const what = isRequired ? 'zorunlu bağlar' : 'bağlar boşaltıldı'
    console.warn(`[migrations] ${table}.${column}: ${parent} içinde karşılığı olmayan ${what}:`, dangling.join(', '))
  }
  if (hasOrphans) noteOrphans(db)
  else forgetOrphans(db)
}

/** Fails with `message` and the first broken link of these tables. */
export function refuseBrokenLinks(db: Database, tables: string[], message: string): void {
  for (const table of tables) {
    const violation = db.prepare('SELECT * FROM pragma_foreign_key_check(?)').get(table)
    if (violation) throw new Error(`${message} ${JSON.stringify(violation)}`)
  }
}

/** As the file declares them, so their names may be anything. */
function linksOf(db: Database, table: string): Link[] {
  const columns = columnsOf(db, table)
  return foreignKeysOf(db, table)
    .filter(key => OWN_TABLES.includes(key.table))
    .map(({ from: column, table: parent }) => ({
      table,
      column,
      parent,
      isRequired: columns.some(({ name, notnull }) => name === column && notnull),
    }))
}

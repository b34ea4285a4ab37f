import type { Database } from 'better-sqlite3'
import { deleteSetting, writeSetting } from './migrations/settings'
import { OWN_TABLES } from './ownTables'

/**
 * Old files can hold rows whose required parent is gone. The program goes on working with such a file, so its backups
 * must be fit for a restore too. The file itself notes these rows, and every copy of it carries the note along.
 */

const NOTE_KEY = 'known_orphans'
const IS_OWN = `IN (${OWN_TABLES.map(table => `'${table}'`).join(', ')})`

/** Each link into nothing, as `table.column:row`. The order of the joins is fixed, so each table is read once. */
const ORPHANS = `
  SELECT own.name || '.' || link."from" || ':' || broken.rowid AS orphan
  FROM sqlite_master own
  CROSS JOIN pragma_foreign_key_check(own.name) broken CROSS JOIN pragma_foreign_key_list(own.name) link
  WHERE own.type = 'table' AND own.name ${IS_OWN} AND broken.parent ${IS_OWN} AND link.id = broken.fkid`

/** Answers a row when the file has an orphan that it does not know of. */
export const FIND_UNKNOWN_ORPHAN = `
  SELECT orphan FROM (${ORPHANS})
  EXCEPT SELECT noted.value FROM app_settings, json_each(app_settings.value) noted WHERE app_settings.key = '${NOTE_KEY}'
  LIMIT 1`

export function noteOrphans(db: Database): void {
  const orphans = db.prepare(ORPHANS).pluck().all()
  if (orphans.length > 0) writeSetting(db, NOTE_KEY, JSON.stringify(orphans))
}

export function forgetOrphans(db: Database): void {
  deleteSetting(db, NOTE_KEY)
}

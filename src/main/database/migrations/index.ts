import type { Database } from 'better-sqlite3'
import * as schema from '../schema'
import { tableExists } from './catalog'
import { addAllLaterColumns } from './laterColumns'
import { CREATE_LATER_INDEXES, CREATE_UNIQUE_BARCODE_INDEX } from './laterIndexes'
import * as laterTables from './laterTables'
import { seedDefaultCashAccount, seedDefaultSettings } from './seeds'

export const CURRENT_SCHEMA_VERSION = 27

export function runMigrations(db: Database): void {
  db.exec(schema.CREATE_APP_SETTINGS_TABLE)
  const storedVersion = readSchemaVersion(db)
  if (storedVersion > CURRENT_SCHEMA_VERSION) {
    throw new Error(
      `Veritabanı şema versiyonu (${storedVersion}) bu uygulama sürümünden (${CURRENT_SCHEMA_VERSION}) yüksek. Lütfen uygulamayı güncelleyin.`,
    )
  }
  db.transaction(() => {
    createTables(db)
    addAllLaterColumns(db)
    db.exec(schema.CREATE_INDEXES)
    db.exec(CREATE_LATER_INDEXES)
    db.exec(CREATE_UNIQUE_BARCODE_INDEX)
    seedDefaultCashAccount(db)
    seedDefaultSettings(db)
    stampVersion(db)
  }).immediate()
}

export function inspectDatabaseState(db: Database): { hasData: boolean; version: number } {
  const version = tableExists(db, 'app_settings') ? readSchemaVersion(db) : 0
  return { hasData: tableExists(db, 'cash_transactions'), version: Number.isNaN(version) ? 0 : version }
}

/** NaN when the stored text is no number. */
function readSchemaVersion(db: Database): number {
  return Number(db.prepare("SELECT value FROM app_settings WHERE key = 'schema_version'").pluck().get() ?? 0)
}

function createTables(db: Database): void {
  const { CREATE_INDEXES: _, ...tables } = schema
  for (const sql of [...Object.values(tables), ...Object.values(laterTables)]) db.exec(sql)
}

function stampVersion(db: Database): void {
  const now = new Date().toISOString()
  db.prepare(
    `INSERT INTO app_settings (key, value, created_at, updated_at) VALUES ('schema_version', ?, ?, ?)
     ON CONFLICT (key) DO UPDATE SET value = excluded.value, updated_at = excluded.updated_at`,
  ).run(String(CURRENT_SCHEMA_VERSION), now, now)
}

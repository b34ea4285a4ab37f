import type { Database } from 'better-sqlite3'
import { TABLE_DEFINITIONS } from '../ownTables'
import { CREATE_APP_SETTINGS_TABLE } from '../schema'
import { backfillBounceCariTransactions } from './bouncedChecks'
import { convertCashLabels } from './cashLabels'
import { storedDefinition } from './catalog'
import { clearDanglingLinks } from './danglingLinks'
import { endDealsOfFormerTenants } from './endedDeals'
import { declareForeignKeys } from './foreignKeys'
import { addAllLaterColumns } from './laterColumns'
import { createAllIndexes } from './laterIndexes'
import {
  createUniqueBarcodeIndex,
  fillEmptySettingTimes,
  fillManualHeadCounts,
  markMovementsOfDocuments,
  renameDuplicateRestaurantTables,
} from './repairs'
import { seedDefaultCashAccount, seedDefaultSettings } from './seeds'
import { deleteSetting, writeSetting } from './settings'
import { backfillOpeningSettlements, backfillSettlements, maskCardNumbers } from './settlementBackfills'
import { convertTradeLabels } from './tradeLabels'
import { declareValueLists } from './valueLists'
import { convertVisaStatuses } from './visaStatuses'

export const CURRENT_SCHEMA_VERSION = 27
const CLOSED_IN_ORDER = 'closed_in_order'

/**
 * Brings a file of any older release to the current schema, all of it or nothing: whatever cuts the upgrade off, the
 * file stays as it was. Each step finds out from the file itself whether it has work to do.
 */
export function runMigrations(db: Database): void {
  db.exec(CREATE_APP_SETTINGS_TABLE)
  const storedVersion = readSchemaVersion(db)
  if (storedVersion > CURRENT_SCHEMA_VERSION) {
    throw new Error(
      `Veritabanı şema versiyonu (${storedVersion}) bu uygulama sürümünden (${CURRENT_SCHEMA_VERSION}) yüksek. ` +
        'Lütfen uygulamayı güncelleyin.',
    )
  }
  // A rebuilt table is dropped while others still point to it. SQLite ignores this switch inside a transaction.
  db.pragma('foreign_keys = OFF')
  try {
    db.transaction(upgrade).immediate(db, storedVersion)
  } finally {
    db.pragma('foreign_keys = ON')
  }
}

/**
 * The program writes neither old labels nor links into nothing, so the next start need not search all rows for them.
 * Opening takes the mark away: a backup, or a file whose program was killed, doesn't bear it.
 */
export function markClosedInOrder(db: Database): void {
  writeSetting(db, CLOSED_IN_ORDER, '1')
}

/** A file counts as holding data once it has the cash book, with or without rows. */
export function inspectDatabaseState(db: Database): { hasData: boolean; version: number } {
  return { hasData: storedDefinition(db, 'cash_transactions') !== '', version: versionOrZero(db) }
}

function versionOrZero(db: Database): number {
  try {
    return readSchemaVersion(db) || 0
  } catch {
    return 0
  }
}

/** NaN when the stored text is no number. */
function readSchemaVersion(db: Database): number {
  return Number(db.prepare("SELECT value FROM app_settings WHERE key = 'schema_version'").pluck().get() ?? 0)
}

function upgrade(db: Database, storedVersion: number): void {
  const isNewFile = storedDefinition(db, 'cash_transactions') === ''
  for (const definition of TABLE_DEFINITIONS) db.exec(definition)
  addAllLaterColumns(db)

  declareForeignKeys(db)
  declareValueLists(db)
  if (storedVersion !== CURRENT_SCHEMA_VERSION || !hasFlag(db, CLOSED_IN_ORDER)) {
    if (!isNewFile) convertCashLabels(db, storedVersion)
    convertTradeLabels(db)
    convertVisaStatuses(db)
    clearDanglingLinks(db)
  }
  deleteSetting(db, CLOSED_IN_ORDER)
  if (storedVersion !== CURRENT_SCHEMA_VERSION) markMovementsOfDocuments(db)

  renameDuplicateRestaurantTables(db)
  createAllIndexes(db)
  createUniqueBarcodeIndex(db)
  fillEmptySettingTimes(db)
  fillManualHeadCounts(db)
  endDealsOfFormerTenants(db)
  seedDefaultCashAccount(db)
  seedDefaultSettings(db)

  once(db, 'settlement_backfill_done', () => backfillSettlements(db))
  orWarn(db, 'v22: eski karşılıksız çek borçları çeke bağlanamadı:', () => backfillBounceCariTransactions(db))
  orWarn(db, 'v24: açılış eşleştirmesi / kart no maskeleme yapılamadı:', () =>
    once(db, 'opening_settlement_backfill_v24', () => {
      maskCardNumbers(db)
      backfillOpeningSettlements(db)
    }),
  )
  writeSetting(db, 'schema_version', String(CURRENT_SCHEMA_VERSION))
}

function hasFlag(db: Database, flag: string): boolean {
  return db.prepare('SELECT 1 FROM app_settings WHERE key = ?').get(flag) !== undefined
}

function once(db: Database, flag: string, work: () => void): void {
  if (hasFlag(db, flag)) return
  work()
  writeSetting(db, flag, '1')
}

/** For work that the program can do without: its failure undoes only itself. */
function orWarn(db: Database, warning: string, work: () => void): void {
  try {
    db.transaction(work)()
  } catch (error) {
    // A full disk can end the whole upgrade, not only this part of it.
    if (!db.inTransaction) throw error
    console.warn(`[migrations] ${warning} ${error instanceof Error ? error.message : error}`)
  }
}

/*
 * Tests the upgrade from the outside, by opening files that were made old on purpose. A test
 * closes the database, puts the file into an old state with the helpers, and opens it again
 * through getDatabase, which runs the upgrade. It then checks rows, index names, constraints or
 * the error thrown. Warnings are caught by a spy that all tests share and that is emptied before
 * each one.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ageDatabase, createVersion5File, insert } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { closeDatabase, closeDatabaseForGood, getDatabase } from '../db'
import { CREATE_CASH_TRANSACTIONS_TABLE, CREATE_SALES_TABLE, CREATE_VISA_APPLICATIONS_TABLE } from '../schema'
import { CURRENT_SCHEMA_VERSION } from '.'

useTestDatabase()

/**
 * The upgrade reports emptied links and repeated barcodes through console.warn. The spy keeps them
 * out of the output and records them for the tests that count them.
 */
const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {})

beforeEach(() => {
  warnings.mockClear()
})

/**
 * Spread first into an insert, so that a test can add columns or override one, as with
 * transaction_type 'Gelir'.
 */
const CASH_ROW = { transaction_type: 'income', amount_kurus: 100, transaction_date: '2021-03-04' }

/**
 * The database is fetched anew for each query, so the first query after closeDatabase opens the
 * file and thereby runs the upgrade. Several tests rely on this and have no explicit open.
 */
const rows = (sql: string) => getDatabase().prepare(sql).all()
/**
 * pluck keeps the first column alone, so results are flat lists such as ['cash'].
 */
const values = (sql: string) => getDatabase().prepare(sql).pluck().all()

/**
 * Sorted 'table.column' texts, so the position of a column within its table makes no difference
 * when two files are compared.
 */
const columnNames = () =>
  values("SELECT t.name || '.' || c.name FROM sqlite_master t JOIN pragma_table_info(t.name) c ORDER BY 1")
/**
 * Indexes that SQLite makes by itself for UNIQUE constraints have no sql and are left out.
 */
const indexNames = () => values("SELECT name FROM sqlite_master WHERE type = 'index' AND sql IS NOT NULL ORDER BY 1")

/** Everything but the time stamps, which differ between two runs. */
function content(): Record<string, unknown[]> {
  const tables = values("SELECT name FROM sqlite_master WHERE type = 'table' AND name != 'sqlite_sequence'") as string[]
  const withoutTimes = ({ created_at, updated_at, ...row }: Record<string, unknown>) => row
  return Object.fromEntries(
    tables.map(table => [table, (rows(`SELECT * FROM ${table}`) as Record<string, unknown>[]).map(withoutTimes)]),
  )
}

/**
 * The file has to be closed before it is aged. An error in the upgrade would come out of the last
 * call, so tests that expect a failure take these steps themselves.
 */
function upgradeFrom(version: string, change: Parameters<typeof ageDatabase>[1]): void {
  closeDatabase()
  ageDatabase(version, change)
  getDatabase()
}

test('a new file has the whole schema, the default account and the default settings', () => {
  // A new table in the schema changes this number. SQLite creates sqlite_sequence itself for
  // AUTOINCREMENT, so it isn't counted.
  expect(values("SELECT count(*) FROM sqlite_master WHERE type = 'table' AND name != 'sqlite_sequence'")).toEqual([37])
  expect(rows('SELECT name, account_type, is_default, is_active FROM cash_accounts')).toEqual([
    { name: 'Ana Kasa', account_type: 'kasa', is_default: 1, is_active: 1 },
  ])
  // The whole object is compared, so a setting that is added, or missing, fails the test too.
  expect(Object.fromEntries(getDatabase().prepare('SELECT key, value FROM app_settings').raw().all() as [])).toEqual({
    app_name: 'Velmo Ön Rudoreze',
    currency: 'TRY',
    default_cash_account_id: '1',
    schema_version: String(CURRENT_SCHEMA_VERSION),
    settlement_backfill_done: '1',
    opening_settlement_backfill_v24: '1',
  })
})

test('a file of version 5 gets the current schema and slugs for its Turkish labels, once and for all', () => {
  // Taken while the new file is still open, as the measure for the upgraded one.
  const newFile = { columns: columnNames(), indexes: indexNames() }
  closeDatabase()
  createVersion5File(db => {
    for (const [payment_type, category, provider] of [
      ['Nakit', 'Tur Geliri', 'Diğer'],
      ['Kredi Kartı', 'Kira', 'THY'],
      ['havale/eft', 'Bahçe', null],
      ['card', null, null],
      ['Takas', 'Diğer', null],
    ]) {
      insert(db, 'cash_transactions', { ...CASH_ROW, payment_type, category, provider })
    }
    insert(db, 'sales', { sale_date: '2021-03-04', payment_type: 'Cari' })
    insert(db, 'purchases', { purchase_date: '2021-03-04', payment_type: 'Çek' })
    insert(db, 'cari_accounts', { account_type: 'komşu', name: 'Ayşe' })
  })

  // A slug such as 'card' stays, and 'havale/eft' is understood despite its spelling. Unknown text
  // fares differently by column: the payment type 'Takas' becomes NULL, while the category 'Bahçe'
  // is kept. All rows are given to account 1.
  expect(rows('SELECT payment_type, category, provider, cash_account_id FROM cash_transactions')).toEqual([
    { payment_type: 'cash', category: 'tour', provider: 'other', cash_account_id: 1 },
    { payment_type: 'card', category: 'rent', provider: 'THY', cash_account_id: 1 },
    { payment_type: 'transfer', category: 'Bahçe', provider: null, cash_account_id: 1 },
    { payment_type: 'card', category: null, provider: null, cash_account_id: 1 },
    { payment_type: null, category: 'other', provider: null, cash_account_id: 1 },
  ])
  expect(values('SELECT payment_type FROM sales UNION ALL SELECT payment_type FROM purchases')).toEqual(['cari', 'cek'])
  expect(values('SELECT account_type FROM cari_accounts')).toEqual(['komşu'])
  // This compares names alone; types and CHECKs aren't seen by it.
  expect({ columns: columnNames(), indexes: indexNames() }).toEqual(newFile)
  // Shows that the upgraded table has the CHECK with slugs, which the comparison of names can't
  // tell.
  expect(() => getDatabase().exec("UPDATE sales SET payment_type = 'Nakit'")).toThrow('CHECK')

  // A second open must change nothing. The time stamps are left out of the comparison.
  const upgraded = content()
  closeDatabase()
  expect(content()).toEqual(upgraded)
})

describe('a file of version 20', () => {
  /** Puts a table back to an older definition, without its rows. */
  const redefine = (db: Parameters<typeof insert>[0], table: string, definition: string) => {
    // The table's indexes go with it, so the upgrade has to bring them back as well.
    db.exec(`DROP TABLE ${table}`)
    db.exec(definition)
  }

  test('loses the value lists that know only labels', () => {
    const indexes = indexNames()
    upgradeFrom('20', db => {
      // Builds the older definition from the current one by putting two labels where the CHECK has
      // their slugs.
      redefine(
        db,
        'cash_transactions',
        CREATE_CASH_TRANSACTIONS_TABLE.replace("'cash', 'card'", "'Nakit', 'Kredi Kartı'"),
      )
      redefine(db, 'sales', CREATE_SALES_TABLE.replace("'cash', 'card'", "'Nakit', 'Kredi Kartı'"))
      insert(db, 'cash_transactions', { ...CASH_ROW, payment_type: 'Nakit' })
      insert(db, 'sales', { sale_date: '2021-03-04', payment_type: 'Kredi Kartı' })
    })
    expect(values('SELECT payment_type FROM cash_transactions')).toEqual(['cash'])
    expect(values('SELECT payment_type FROM sales')).toEqual(['card'])
    // Would throw if the old CHECK were still in place.
    getDatabase().exec("UPDATE sales SET payment_type = 'cash'")
    // rebuildTable loses the indexes of a table, so this holds only if they are created after the
    // rebuild.
    expect(indexNames()).toEqual(indexes)
  })

  test('gets the missing declared keys without losing a column, a row or an id', () => {
    upgradeFrom('20', db => {
      // Read from the file and not from a constant, so the old definition differs from the current
      // one in the single key removed below.
      const definition = db.prepare("SELECT sql FROM sqlite_master WHERE name = 'checks'").pluck().get() as string
      redefine(
        db,
        'checks',
        definition.replace('related_sale_id INTEGER REFERENCES sales(id)', 'related_sale_id INTEGER'),
      )
      const check = { check_type: 'received', amount_kurus: 5, issue_date: '2021-03-04', due_date: '2021-04-04' }
      insert(db, 'checks', { ...check, id: 7, category: 'rent', cari_transaction_id: 3, status: 'bounced' })
      // Row 9 is inserted and deleted just to raise the id counter to 9, while 8 is the highest id
      // left in the table.
      insert(db, 'checks', { ...check, id: 9, related_sale_id: 404 })
      db.exec('DELETE FROM checks WHERE id = 9')
      insert(db, 'checks', { ...check, id: 8, related_sale_id: 404 })
    })
    // The link to sale 404 is emptied because related_sale_id becomes a declared key and no such
    // sale exists. cari_transaction_id keeps its 3, although the test creates no such row.
    expect(rows('SELECT id, category, cari_transaction_id, related_sale_id, status FROM checks')).toEqual([
      { id: 7, category: 'rent', cari_transaction_id: 3, related_sale_id: null, status: 'bounced' },
      { id: 8, category: null, cari_transaction_id: null, related_sale_id: null, status: 'pending' },
    ])
    // Copying rows 7 and 8 alone would leave the counter at 8, and the next check would get the id
    // of the deleted row 9.
    expect(values("SELECT seq FROM sqlite_sequence WHERE name = 'checks'")).toEqual([9])
    expect(() => getDatabase().exec('UPDATE checks SET related_sale_id = 404')).toThrow('FOREIGN KEY')
  })

  test('can book visa appointments', () => {
    upgradeFrom('20', db => {
      // The older table knows no 'randevu_alindi' and lets country be NULL.
      const old = CREATE_VISA_APPLICATIONS_TABLE.replace("'randevu_alindi', ", '').replace(
        'country TEXT NOT NULL',
        'country TEXT',
      )
      redefine(db, 'visa_applications', old)
      const visa = { applicant_name: 'Ali', application_date: '2021-03-04', cari_account_id: 404 }
      insert(db, 'visa_applications', { ...visa, country: 'Japonya', status: 'onaylandi' })
      insert(db, 'visa_applications', { ...visa, country: null, status: 'kayıp' })
    })
    // Values that the current table doesn't take are replaced: a NULL country by an empty text and
    // the unknown status 'kayıp' by 'beklemede'. The link to the missing account 404 is emptied.
    expect(rows('SELECT country, status, cari_account_id FROM visa_applications')).toEqual([
      { country: 'Japonya', status: 'onaylandi', cari_account_id: null },
      { country: '', status: 'beklemede', cari_account_id: null },
    ])
    getDatabase().exec("UPDATE visa_applications SET status = 'randevu_alindi'")
  })
})

test('old labels that an earlier upgrade left in a current file are converted at the next open', () => {
  upgradeFrom('27', db => {
    insert(db, 'cash_transactions', { ...CASH_ROW, payment_type: 'Çek', category: 'Masraf' })
    insert(db, 'cash_transactions', { ...CASH_ROW, payment_type: 'Nakit', transaction_type: 'Gelir' })
    insert(db, 'purchases', { purchase_date: '2021-03-04', payment_type: 'Nakit' })
  })
  // transaction_type isn't among the converted columns: 'Gelir' comes back as written, though the
  // payment type of the same row is converted.
  expect(rows('SELECT payment_type, category, transaction_type FROM cash_transactions')).toEqual([
    { payment_type: 'cek', category: 'expense', transaction_type: 'income' },
    { payment_type: 'cash', category: null, transaction_type: 'Gelir' },
  ])
  expect(values('SELECT payment_type FROM purchases')).toEqual(['cash'])
})

test('the rows are not searched after an ordinary quit, but again after a kill', () => {
  insert(getDatabase(), 'cash_transactions', { ...CASH_ROW, category: 'Masraf' })
  // After this kind of close the next open skips the search for labels, so 'Masraf' is still
  // there.
  closeDatabaseForGood()
  expect(values('SELECT category FROM cash_transactions')).toEqual(['Masraf'])
  // closeDatabase alone plays the part of the kill. The open in between has used up the mark of
  // the ordinary quit, so the next one searches again.
  closeDatabase()
  expect(values('SELECT category FROM cash_transactions')).toEqual(['expense'])
})

test('an index that an earlier release defined otherwise is made anew', () => {
  const definition = () => values("SELECT sql FROM sqlite_master WHERE name = 'idx_checks_status'")
  const current = definition()
  // Same name, other column: CREATE INDEX IF NOT EXISTS alone would leave this one in place.
  upgradeFrom('27', db => db.exec('DROP INDEX idx_checks_status; CREATE INDEX idx_checks_status ON checks (due_date)'))
  expect(definition()).toEqual(current)
})

test('links to rows that are gone are emptied and told; a required one stays', () => {
  upgradeFrom('27', db => {
    // Tour 404 doesn't exist, while account 1 is the default one, so a single link of this row is
    // broken.
    insert(db, 'cash_transactions', { ...CASH_ROW, tour_id: 404, cash_account_id: 1 })
    db.exec("INSERT INTO property_photos (property_id, file_path, created_at) VALUES (505, 'a.jpg', '')")
  })
  expect(rows('SELECT tour_id, cash_account_id FROM cash_transactions')).toEqual([
    { tour_id: null, cash_account_id: 1 },
  ])
  // A photo can't be without its property, so the broken link is reported but not emptied.
  expect(values('SELECT property_id FROM property_photos')).toEqual([505])
  const told = warnings.mock.calls.map(call => call.join(' '))
  // Exactly two messages in this order; the valid link to account 1 brings none.
  expect(told).toEqual([expect.stringContaining('1 → 404'), expect.stringContaining('1 → 505')])
})

test('a file of a newer version is refused and stays as it is', () => {
  const newer = String(CURRENT_SCHEMA_VERSION + 1)
  closeDatabase()
  // The missing table is a marker: an upgrade that had begun its work before refusing would be
  // likely to leave traces such as a new tours table.
  ageDatabase(newer, db => db.exec('DROP TABLE tours'))
  expect(() => getDatabase()).toThrow(
    `Veritabanı şema versiyonu (${newer}) bu uygulama sürümünden (${CURRENT_SCHEMA_VERSION}) yüksek.`,
  )
  // ageDatabase serves here to look into the file without an upgrade, which getDatabase would
  // refuse.
  ageDatabase(newer, db => {
    expect(db.prepare("SELECT count(*) FROM sqlite_master WHERE name = 'tours'").pluck().get()).toBe(0)
  })
})

test('a failed step leaves the whole file as it was, and the next open tries again', () => {
  closeDatabase()
  // 'Gelir' isn't converted to 'income', so the row breaks a CHECK during the upgrade.
  createVersion5File(db => insert(db, 'cash_transactions', { ...CASH_ROW, transaction_type: 'Gelir' }))
  expect(() => getDatabase()).toThrow('CHECK')
  // The file still has no tours table, so the failed upgrade left none behind. Correcting the row
  // then lets the next open succeed.
  ageDatabase('5', db => {
    expect(db.prepare("SELECT count(*) FROM sqlite_master WHERE name = 'tours'").pluck().get()).toBe(0)
    db.exec("UPDATE cash_transactions SET transaction_type = 'income'")
  })
  expect(values('SELECT transaction_type FROM cash_transactions')).toEqual(['income'])
})

test('names and barcodes that repeat are sorted out before they must be unique', () => {
  upgradeFrom('27', db => {
    // With these unique indexes in place the repeated names and barcodes below couldn't be
    // inserted.
    db.exec('DROP INDEX idx_restaurant_tables_name_unique; DROP INDEX idx_products_barcode_unique')
    for (const name of ['A', 'A', 'A', 'A (2)']) insert(db, 'restaurant_tables', { name })
    insert(db, 'restaurant_tables', { name: 'A', is_deleted: 1 })
    for (const barcode of ['869', '869', '', '']) insert(db, 'products', { name: 'Çay', barcode })
  })
  // The second A would become 'A (2)', but the fourth table has that name already, so it takes 3.
  // The third starts at 3, finds it taken and gets 4. The deleted A needs no new name.
  expect(values('SELECT name FROM restaurant_tables')).toEqual(['A', 'A (3)', 'A (4)', 'A (2)', 'A'])
  expect(indexNames()).not.toContain('idx_products_barcode_unique')
  // The one warning is for the barcode 869; the two empty barcodes don't count as a repeat.
  expect(warnings).toHaveBeenCalledTimes(1)

  // With product 1 deleted, one live product has the barcode 869, so the next upgrade can create
  // the index.
  upgradeFrom('27', db => db.exec('UPDATE products SET is_deleted = 1 WHERE id = 1'))
  expect(indexNames()).toContain('idx_products_barcode_unique')
})

test('a tour whose participants set the head count gets a hand-entered one to come back to', () => {
  upgradeFrom('27', db => {
    // Two tours alike but for their participant, who is live in the first and deleted in the
    // second.
    for (const is_deleted of [0, 1]) {
      const tour_id = insert(db, 'tours', { name: 'Kapadokya' })
      insert(db, 'travel_participants', { tour_id, full_name: 'Ali', is_deleted })
    }
    const agency_cari_account_id = insert(db, 'cari_accounts', { name: 'Acenta', account_type: 'agency' })
    const tour_id = insert(db, 'tours', { name: 'Efes', agency_cari_account_id })
    insert(db, 'travel_participants', { tour_id, full_name: 'Ali' })
  })
  // The first tour gets 0. The second has no live participant and the third belongs to an agency,
  // so both stay NULL.
  expect(values('SELECT manual_sold_pax FROM tours ORDER BY id')).toEqual([0, null, null])
})

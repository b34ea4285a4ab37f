/*
 * Puts database files of earlier versions where the program looks for its own. One way builds a
 * file from scratch with the version 5 tables, the other alters the existing test database and
 * relabels it. Both go through a connection of their own instead of `getDatabase`, and close it at
 * the end, so the next one to open that path finds a finished file.
 */
import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { getDatabasePath } from '../database/db'

/** The time stamp of every row in these files. */
export const LONG_AGO = '2021-03-04T05:06:07.000Z'

/**
 * Column lists shared by the tables below. They end without a comma, which the place of use has to
 * add.
 */
const TIMES = 'created_at TEXT NOT NULL, updated_at TEXT NOT NULL'
const SOFT_DELETE = 'is_deleted INTEGER NOT NULL DEFAULT 0, deleted_at TEXT'
const CANCEL = 'is_cancelled INTEGER NOT NULL DEFAULT 0, cancelled_at TEXT'
const SETTINGS = `
  CREATE TABLE app_settings (id INTEGER PRIMARY KEY AUTOINCREMENT, key TEXT NOT NULL UNIQUE, value TEXT,
    description TEXT, created_at TEXT NOT NULL, updated_at TEXT NOT NULL);`

/**
 * The names go into the SQL as they are: 'sales', 'sale_no' and 'sale_date' give the table `sales`
 * with those two columns.
 */
const tradeDocument = (name: string, no: string, date: string) => `
  CREATE TABLE ${name} (id INTEGER PRIMARY KEY AUTOINCREMENT, ${no} TEXT, cari_account_id INTEGER,
    ${date} TEXT NOT NULL, payment_type TEXT NOT NULL, subtotal_kurus INTEGER NOT NULL DEFAULT 0,
    total_kurus INTEGER NOT NULL DEFAULT 0, description TEXT, related_cash_transaction_id INTEGER,
    related_cari_transaction_id INTEGER, ${CANCEL}, ${SOFT_DELETE}, ${TIMES});`

/**
 * `document` names the column that holds the id of the head row, such as `sale_id` in
 * `sale_items`.
 */
const tradeLine = (name: string, document: string) => `
  CREATE TABLE ${name} (id INTEGER PRIMARY KEY AUTOINCREMENT, ${document} INTEGER NOT NULL,
    product_id INTEGER NOT NULL, quantity_milliunit INTEGER NOT NULL, unit TEXT NOT NULL,
    unit_price_kurus INTEGER NOT NULL, line_total_kurus INTEGER NOT NULL, related_stock_movement_id INTEGER,
    ${TIMES});`

/** No value lists, no declared keys, Turkish labels in place of slugs, and none of the later tables. */
const VERSION_5 = `${SETTINGS}
  CREATE TABLE cari_accounts (id INTEGER PRIMARY KEY AUTOINCREMENT, account_type TEXT NOT NULL, name TEXT NOT NULL,
    phone TEXT, email TEXT, tax_number TEXT, tax_office TEXT, address TEXT, notes TEXT,
    opening_balance_kurus INTEGER NOT NULL DEFAULT 0, opening_balance_type TEXT NOT NULL DEFAULT 'none',
    is_active INTEGER NOT NULL DEFAULT 1, ${SOFT_DELETE}, ${TIMES});
  CREATE TABLE cari_transactions (id INTEGER PRIMARY KEY AUTOINCREMENT, cari_account_id INTEGER NOT NULL,
    transaction_type TEXT NOT NULL, amount_kurus INTEGER NOT NULL, description TEXT, transaction_date TEXT NOT NULL,
    related_cash_transaction_id INTEGER, ${CANCEL}, ${SOFT_DELETE}, ${TIMES});
  CREATE TABLE cash_transactions (id INTEGER PRIMARY KEY AUTOINCREMENT, transaction_type TEXT NOT NULL,
    amount_kurus INTEGER NOT NULL, description TEXT, category TEXT, transaction_date TEXT NOT NULL, payment_type TEXT,
    provider TEXT, card_no TEXT, related_cari_account_id INTEGER, related_cari_transaction_id INTEGER,
    ${CANCEL}, ${SOFT_DELETE}, ${TIMES});
  CREATE TABLE products (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL, sku TEXT, barcode TEXT,
    unit TEXT NOT NULL DEFAULT 'adet', category TEXT, purchase_price_kurus INTEGER, sale_price_kurus INTEGER,
    critical_stock_milliunit INTEGER NOT NULL DEFAULT 0, notes TEXT, is_active INTEGER NOT NULL DEFAULT 1,
    ${SOFT_DELETE}, ${TIMES});
  CREATE TABLE stock_movements (id INTEGER PRIMARY KEY AUTOINCREMENT, product_id INTEGER NOT NULL,
    movement_type TEXT NOT NULL, quantity_milliunit INTEGER NOT NULL, unit TEXT NOT NULL, description TEXT,
    movement_date TEXT NOT NULL, ${CANCEL}, ${SOFT_DELETE}, ${TIMES});
  ${tradeDocument('sales', 'sale_no', 'sale_date')}
  ${tradeDocument('purchases', 'purchase_no', 'purchase_date')}
  ${tradeLine('sale_items', 'sale_id')}
  ${tradeLine('purchase_items', 'purchase_id')}`

export function createVersion5File(fill: (db: Database.Database) => void = () => {}): void {
  const db = createFile()
  db.exec(VERSION_5)
  // Written before `fill` runs. As `key` is unique, `fill` can't insert a second 'schema_version'.
  insert(db, 'app_settings', { key: 'schema_version', value: '5' })
  fill(db)
  db.close()
}

/** Turns the open test database, closed by now, into a file of another version after `change` has worked on it. */
export function ageDatabase(version: string, change: (db: Database.Database) => void = () => {}): void {
  const db = new Database(getDatabasePath())
  // This and the next setting hold for this connection only. They let `change` rebuild tables and
  // write values that the current keys and checks would refuse.
  db.pragma('foreign_keys = OFF')
  db.pragma('ignore_check_constraints = ON')
  change(db)
  // Comes after `change`, so `version` wins over whatever that wrote. It updates a row that must
  // already be there.
  db.prepare("UPDATE app_settings SET value = ? WHERE key = 'schema_version'").run(version)
  db.close()
}

/** Fills in the time stamps and answers the new row's id. */
export function insert(db: Database.Database, table: string, row: Record<string, unknown>): number {
  // `created_at` comes after the spread and replaces one given in `row`, while a given
  // `updated_at` is kept.
  const values = { ...row, created_at: LONG_AGO, updated_at: row.updated_at ?? LONG_AGO }
  const columns = Object.keys(values)
  const sql = `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${columns.map(column => `@${column}`).join(', ')})`
  return Number(db.prepare(sql).run(values).lastInsertRowid)
}

function createFile(): Database.Database {
  fs.mkdirSync(path.dirname(getDatabasePath()), { recursive: true })
  // A file left at this path would already have tables, and the plain CREATE TABLE statements
  // would fail. `force` accepts that there is none.
  fs.rmSync(getDatabasePath(), { force: true })
  return new Database(getDatabasePath())
}

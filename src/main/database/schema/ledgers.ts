/**
 * Creates the tables behind settings, backups, customer and supplier accounts, cash, checks,
 * recurring entries and exchange rates. Each statement carries IF NOT EXISTS, so running it again
 * is harmless, but a column or CHECK edited here does not reach a table that already exists. Money
 * is held in whole kurus: 12.50 lira is 1250. Cash and cari transactions can point at each other
 * through nullable columns, so a linked pair is written as one row, then the other with the first
 * one's id, then an update of the first.
 */
export const CREATE_APP_SETTINGS_TABLE = `CREATE TABLE IF NOT EXISTS app_settings (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  key TEXT NOT NULL UNIQUE,
  value TEXT,
  description TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL DEFAULT (datetime('now'))
)`

/**
 * There is no updated_at here, so `insertRow`, which puts that column into each insert, cannot
 * write to this table.
 */
export const CREATE_BACKUPS_TABLE = `CREATE TABLE IF NOT EXISTS backups (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  backup_path TEXT NOT NULL,
  backup_type TEXT NOT NULL CHECK (backup_type IN ('auto', 'manual', 'restore')),
  file_size INTEGER,
  status TEXT NOT NULL CHECK (status IN ('success', 'failed')),
  message TEXT,
  created_at TEXT NOT NULL
)`

/**
 * The side of the opening balance stands in opening_balance_type, apart from the amount. The table
 * does not tie the two together, so code that changes one has to keep the other in step.
 */
export const CREATE_CARI_ACCOUNTS_TABLE = `CREATE TABLE IF NOT EXISTS cari_accounts (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_type TEXT NOT NULL CHECK (account_type IN ('customer', 'supplier', 'both', 'agency')),
  name TEXT NOT NULL,
  phone TEXT,
  email TEXT,
  tax_number TEXT,
  tax_office TEXT,
  address TEXT,
  notes TEXT,
  opening_balance_kurus INTEGER NOT NULL DEFAULT 0,
  opening_balance_type TEXT NOT NULL DEFAULT 'none' CHECK (opening_balance_type IN ('none', 'debt', 'credit')),
  is_active INTEGER NOT NULL DEFAULT 1,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * Cancelling and deleting are separate states, each with its own flag and time, as `markCancelled`
 * and `markDeleted` write them. A query for rows still in force has to test both flags.
 */
export const CREATE_CARI_TRANSACTIONS_TABLE = `CREATE TABLE IF NOT EXISTS cari_transactions (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  cari_account_id INTEGER NOT NULL REFERENCES cari_accounts(id),
  transaction_type TEXT NOT NULL CHECK (transaction_type IN ('debt', 'credit', 'collection', 'payment', 'opening', 'adjustment')),
  amount_kurus INTEGER NOT NULL,
  settled_amount_kurus INTEGER NOT NULL DEFAULT 0,
  description TEXT,
  transaction_date TEXT NOT NULL,
  due_date TEXT,
  related_cash_transaction_id INTEGER REFERENCES cash_transactions(id),
  is_cancelled INTEGER NOT NULL DEFAULT 0,
  cancelled_at TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * is_deleted has no deleted_at beside it, so `markDeleted` would fail on this table and the flag
 * has to be set through `updateRow`. No constraint limits is_default to one row; whoever sets it
 * must clear the others.
 */
export const CREATE_CASH_ACCOUNTS_TABLE_V2 = `CREATE TABLE IF NOT EXISTS cash_accounts (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  account_type TEXT NOT NULL DEFAULT 'kasa' CHECK (account_type IN ('kasa', 'banka', 'pos')),
  is_default INTEGER NOT NULL DEFAULT 0,
  is_active INTEGER NOT NULL DEFAULT 1,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  opening_balance_kurus INTEGER NOT NULL DEFAULT 0,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * The direction lies in transaction_type; the CHECKs say nothing about the sign of the amount. A
 * NULL payment_type passes its CHECK, because SQLite rejects a row only when the condition is
 * false. The nullable references name what the money was for, and the table accepts several of
 * them on one row.
 */
export const CREATE_CASH_TRANSACTIONS_TABLE = `CREATE TABLE IF NOT EXISTS cash_transactions (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  transaction_type TEXT NOT NULL CHECK (transaction_type IN ('income', 'expense')),
  amount_kurus INTEGER NOT NULL,
  description TEXT,
  category TEXT,
  transaction_date TEXT NOT NULL,
  payment_type TEXT CHECK (payment_type IN ('cash', 'card', 'transfer', 'cek', 'other')),
  cash_account_id INTEGER REFERENCES cash_accounts(id),
  tour_id INTEGER REFERENCES tours(id),
  provider TEXT,
  ticket_no TEXT,
  passenger_name TEXT,
  card_holder TEXT,
  card_no TEXT,
  bank_name TEXT,
  iban TEXT,
  hotel_reservation_id INTEGER REFERENCES hotel_reservations(id),
  vehicle_rental_id INTEGER REFERENCES vehicle_rentals(id),
  visa_application_id INTEGER REFERENCES visa_applications(id),
  insurance_id INTEGER REFERENCES travel_insurances(id),
  property_id INTEGER REFERENCES real_estate_properties(id),
  rent_period TEXT,
  related_cari_account_id INTEGER REFERENCES cari_accounts(id),
  related_cari_transaction_id INTEGER REFERENCES cari_transactions(id),
  is_cancelled INTEGER NOT NULL DEFAULT 0,
  cancelled_at TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL,
  travel_participant_id INTEGER REFERENCES travel_participants(id)
)`

/**
 * The transaction columns and cash_account_id are plain integers without REFERENCES, so SQLite
 * does not check that their rows exist. Cancelling is a status here, not a flag, and there is no
 * deleted_at: neither `markCancelled` nor `markDeleted` fits this table.
 */
export const CREATE_CHECKS_TABLE = `CREATE TABLE IF NOT EXISTS checks (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  check_type TEXT NOT NULL CHECK (check_type IN ('received', 'issued')),
  amount_kurus INTEGER NOT NULL,
  check_no TEXT,
  bank_name TEXT,
  drawer TEXT,
  issue_date TEXT NOT NULL,
  due_date TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'pending' CHECK (status IN ('pending', 'cleared', 'cancelled', 'bounced')),
  source_type TEXT CHECK (source_type IN ('manual', 'income', 'expense', 'sale', 'purchase')),
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  related_sale_id INTEGER REFERENCES sales(id),
  related_purchase_id INTEGER REFERENCES purchases(id),
  cash_transaction_id INTEGER,
  cari_transaction_id INTEGER,
  bounce_cari_transaction_id INTEGER,
  cash_account_id INTEGER,
  category TEXT,
  notes TEXT,
  cleared_at TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * The payment types lack 'cek', which cash_transactions accepts, so such an entry cannot be made
 * recurring. A day of 31 is valid even though some months end sooner; code that builds a date from
 * it has to allow for that.
 */
export const CREATE_RECURRING_TRANSACTIONS_TABLE = `CREATE TABLE IF NOT EXISTS recurring_transactions (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  transaction_type TEXT NOT NULL CHECK (transaction_type IN ('income', 'expense')),
  amount_kurus INTEGER NOT NULL,
  category TEXT,
  payment_type TEXT CHECK (payment_type IN ('cash', 'card', 'transfer', 'other')),
  description TEXT,
  cash_account_id INTEGER REFERENCES cash_accounts(id),
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  day_of_month INTEGER NOT NULL CHECK (day_of_month BETWEEN 1 AND 31),
  is_active INTEGER NOT NULL DEFAULT 1,
  last_generated_month TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * A currency has at most one rate a day: a second plain insert for the same pair fails, so a
 * refreshed rate must replace or update the row. `insertRow` does not fit, as there is no
 * updated_at.
 */
export const CREATE_EXCHANGE_RATES_TABLE = `CREATE TABLE IF NOT EXISTS exchange_rates (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  currency TEXT NOT NULL,
  rate_date TEXT NOT NULL,
  rate REAL NOT NULL,
  source TEXT,
  created_at TEXT NOT NULL,
  UNIQUE (currency, rate_date)
)`

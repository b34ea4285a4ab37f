/**
 * Creates the tables for products, stock movements, sales and purchases. A product row holds no
 * stock figure, only the critical level; quantities are recorded as movements. A sale or purchase
 * is a header with item rows, where the header can point to its cash transaction, cari transaction
 * or check and each item to its stock movement. Since the links run from the document to what it
 * caused, those rows are inserted first or the links are filled in afterwards.
 */
export const CREATE_PRODUCTS_TABLE = `CREATE TABLE IF NOT EXISTS products (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  sku TEXT,
  barcode TEXT,
  unit TEXT NOT NULL DEFAULT 'adet',
  category TEXT,
  purchase_price_kurus INTEGER,
  sale_price_kurus INTEGER,
  vat_rate REAL,
  critical_stock_milliunit INTEGER NOT NULL DEFAULT 0,
  notes TEXT,
  is_active INTEGER NOT NULL DEFAULT 1,
  is_service INTEGER NOT NULL DEFAULT 0,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * source_type tells the kind of document but not which one; that is found from the other side,
 * through related_stock_movement_id in the item tables. It is NULL for a movement without such a
 * source, which the CHECK lets through.
 */
export const CREATE_STOCK_MOVEMENTS_TABLE = `CREATE TABLE IF NOT EXISTS stock_movements (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  product_id INTEGER NOT NULL REFERENCES products(id),
  movement_type TEXT NOT NULL CHECK (movement_type IN ('in', 'out', 'adjustment', 'opening', 'fire')),
  quantity_milliunit INTEGER NOT NULL,
  unit TEXT NOT NULL,
  description TEXT,
  movement_date TEXT NOT NULL,
  source_type TEXT CHECK (source_type IN ('satis', 'alis')),
  is_cancelled INTEGER NOT NULL DEFAULT 0,
  cancelled_at TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * 'cari' is a payment type for sales and purchases only: the CHECK of cash_transactions would
 * reject it, so the value cannot be copied there unchanged. sale_no may be missing and is not
 * unique; the id is what identifies a sale.
 */
export const CREATE_SALES_TABLE = `CREATE TABLE IF NOT EXISTS sales (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  sale_no TEXT,
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  sale_date TEXT NOT NULL,
  payment_type TEXT NOT NULL CHECK (payment_type IN ('cash', 'card', 'transfer', 'cek', 'other', 'cari')),
  subtotal_kurus INTEGER NOT NULL DEFAULT 0,
  vat_total_kurus INTEGER NOT NULL DEFAULT 0,
  total_kurus INTEGER NOT NULL DEFAULT 0,
  description TEXT,
  related_cash_transaction_id INTEGER REFERENCES cash_transactions(id),
  related_cari_transaction_id INTEGER REFERENCES cari_transactions(id),
  related_check_id INTEGER REFERENCES checks(id),
  is_cancelled INTEGER NOT NULL DEFAULT 0,
  cancelled_at TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * Unit, price and rate are stored per line, so later changes to the product do not alter old
 * sales. A quantity of 2500 means 2.5 units. Lines have no is_cancelled: whether they count must
 * be read from their sale. Deleted lines stay in the table, so a `hasRow` condition on product_id
 * alone finds them too.
 */
export const CREATE_SALE_ITEMS_TABLE = `CREATE TABLE IF NOT EXISTS sale_items (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  sale_id INTEGER NOT NULL REFERENCES sales(id),
  product_id INTEGER NOT NULL REFERENCES products(id),
  quantity_milliunit INTEGER NOT NULL,
  unit TEXT NOT NULL,
  unit_price_kurus INTEGER NOT NULL,
  line_total_kurus INTEGER NOT NULL,
  vat_rate INTEGER NOT NULL DEFAULT 0,
  vat_amount_kurus INTEGER NOT NULL DEFAULT 0,
  related_stock_movement_id INTEGER REFERENCES stock_movements(id),
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * Has the same columns as sales under its own names. A new payment type has to be added to both
 * CHECKs, and to databases that already have these tables.
 */
export const CREATE_PURCHASES_TABLE = `CREATE TABLE IF NOT EXISTS purchases (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  purchase_no TEXT,
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  purchase_date TEXT NOT NULL,
  payment_type TEXT NOT NULL CHECK (payment_type IN ('cash', 'card', 'transfer', 'cek', 'other', 'cari')),
  subtotal_kurus INTEGER NOT NULL DEFAULT 0,
  vat_total_kurus INTEGER NOT NULL DEFAULT 0,
  total_kurus INTEGER NOT NULL DEFAULT 0,
  description TEXT,
  related_cash_transaction_id INTEGER REFERENCES cash_transactions(id),
  related_cari_transaction_id INTEGER REFERENCES cari_transactions(id),
  related_check_id INTEGER REFERENCES checks(id),
  is_cancelled INTEGER NOT NULL DEFAULT 0,
  cancelled_at TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * Mirrors sale_items, with the cancelled state again kept only on the header.
 */
export const CREATE_PURCHASE_ITEMS_TABLE = `CREATE TABLE IF NOT EXISTS purchase_items (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  purchase_id INTEGER NOT NULL REFERENCES purchases(id),
  product_id INTEGER NOT NULL REFERENCES products(id),
  quantity_milliunit INTEGER NOT NULL,
  unit TEXT NOT NULL,
  unit_price_kurus INTEGER NOT NULL,
  line_total_kurus INTEGER NOT NULL,
  vat_rate INTEGER NOT NULL DEFAULT 0,
  vat_amount_kurus INTEGER NOT NULL DEFAULT 0,
  related_stock_movement_id INTEGER REFERENCES stock_movements(id),
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

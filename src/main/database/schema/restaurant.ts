/**
 * Creates the tables for a restaurant's open tabs, its menu and tables, and its cost calculation.
 * A tab gathers items and payments and can point to the sale it led to, while menu items lead to
 * the products that are sold. The cost tables form a group of their own: ingredients with their
 * earlier prices, cost products made of ingredient lines, and expenses. Here too IF NOT EXISTS
 * leaves an existing table as it is. merged_into_tab_id holds another tab's id without a foreign
 * key, so SQLite does not check it.
 */
export const CREATE_OPEN_TABS_TABLE = `CREATE TABLE IF NOT EXISTS open_tabs (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  table_no TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'open' CHECK (status IN ('open', 'closed', 'cancelled')),
  opened_at TEXT NOT NULL,
  closed_at TEXT,
  sale_id INTEGER REFERENCES sales(id),
  notes TEXT,
  merged_into_tab_id INTEGER,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * The unit price is stored with the item, so a later change of the menu price leaves open tabs
 * alone. Quantities count thousandths: 1500 is one and a half. menu_item_id and paid_sale_id are
 * not checked against their tables.
 */
export const CREATE_OPEN_TAB_ITEMS_TABLE = `CREATE TABLE IF NOT EXISTS open_tab_items (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  open_tab_id INTEGER NOT NULL REFERENCES open_tabs(id),
  product_id INTEGER NOT NULL REFERENCES products(id),
  menu_item_id INTEGER,
  quantity_milliunit INTEGER NOT NULL,
  unit_price_kurus INTEGER NOT NULL,
  sent_at TEXT,
  paid_sale_id INTEGER,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * An amount must be above zero, so a payment is taken back by cancelling its row, not by a
 * negative one. `markCancelled` fits this table; `markDeleted` does not, for lack of its columns.
 */
export const CREATE_OPEN_TAB_PAYMENTS_TABLE = `CREATE TABLE IF NOT EXISTS open_tab_payments (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  open_tab_id INTEGER NOT NULL REFERENCES open_tabs(id),
  amount_kurus INTEGER NOT NULL CHECK (amount_kurus > 0),
  payment_type TEXT NOT NULL CHECK (payment_type IN ('cash', 'card', 'transfer', 'other')),
  cash_account_id INTEGER REFERENCES cash_accounts(id),
  cash_transaction_id INTEGER REFERENCES cash_transactions(id),
  sale_id INTEGER REFERENCES sales(id),
  note TEXT,
  is_cancelled INTEGER NOT NULL DEFAULT 0,
  cancelled_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

export const CREATE_MENU_CATEGORIES_TABLE = `CREATE TABLE IF NOT EXISTS menu_categories (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  sort_order INTEGER NOT NULL DEFAULT 0,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * The category may be missing but the product may not, so the product row has to exist before the
 * menu item is inserted.
 */
export const CREATE_MENU_ITEMS_TABLE = `CREATE TABLE IF NOT EXISTS menu_items (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  category_id INTEGER REFERENCES menu_categories(id),
  name TEXT NOT NULL,
  price_kurus INTEGER NOT NULL DEFAULT 0,
  vat_rate REAL,
  product_id INTEGER NOT NULL REFERENCES products(id),
  sort_order INTEGER NOT NULL DEFAULT 0,
  is_active INTEGER NOT NULL DEFAULT 1,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * open_tabs keeps its table_no as text and not as a reference to this table, so renaming a table
 * here does not rename it on its tabs. Without a deleted_at column, `markDeleted` cannot be used.
 */
export const CREATE_RESTAURANT_TABLES_TABLE = `CREATE TABLE IF NOT EXISTS restaurant_tables (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  sort_order INTEGER NOT NULL DEFAULT 0,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * Ingredients are priced in kg, lt or adet only, while a product line may also use g or ml. A cost
 * worked out from both has to convert first: 250 g of an ingredient priced by the kg is a quarter
 * of its price.
 */
export const CREATE_COST_INGREDIENTS_TABLE = `CREATE TABLE IF NOT EXISTS cost_ingredients (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  price_kurus INTEGER NOT NULL DEFAULT 0,
  unit TEXT NOT NULL CHECK (unit IN ('kg', 'lt', 'adet')),
  waste_bp INTEGER NOT NULL DEFAULT 0,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * Several rows may share an ingredient and a day, as nothing here is unique but the id.
 * `insertRow` cannot write them, because updated_at is missing.
 */
export const CREATE_COST_INGREDIENT_PRICES_TABLE = `CREATE TABLE IF NOT EXISTS cost_ingredient_prices (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  ingredient_id INTEGER NOT NULL REFERENCES cost_ingredients(id),
  price_kurus INTEGER NOT NULL,
  changed_on TEXT NOT NULL,
  created_at TEXT NOT NULL
)`

/**
 * The link to the menu, the name, the price and the rate may each be NULL, so readers must cope
 * with a row that lacks its own values.
 */
export const CREATE_COST_PRODUCTS_TABLE = `CREATE TABLE IF NOT EXISTS cost_products (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  menu_item_id INTEGER REFERENCES menu_items(id),
  name TEXT,
  price_kurus INTEGER,
  vat_rate INTEGER,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * product_id refers to cost_products here, not to products as it does in open_tab_items and
 * menu_items.
 */
export const CREATE_COST_PRODUCT_LINES_TABLE = `CREATE TABLE IF NOT EXISTS cost_product_lines (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  product_id INTEGER NOT NULL REFERENCES cost_products(id),
  ingredient_id INTEGER NOT NULL REFERENCES cost_ingredients(id),
  quantity_milli INTEGER NOT NULL,
  unit TEXT NOT NULL CHECK (unit IN ('kg', 'g', 'lt', 'ml', 'adet')),
  sort_order INTEGER NOT NULL DEFAULT 0,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

export const CREATE_COST_EXPENSES_TABLE = `CREATE TABLE IF NOT EXISTS cost_expenses (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  amount_kurus INTEGER NOT NULL DEFAULT 0,
  divisor INTEGER NOT NULL DEFAULT 1,
  is_active INTEGER NOT NULL DEFAULT 1,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/**
 * Holds the CREATE TABLE statements for restaurant tables, cost calculation, rent periods and
 * property requests. IF NOT EXISTS leaves a table that is already there as it is, so a change made
 * here reaches existing files only through a rebuild or an added column. The time stamps that are
 * NOT NULL have no default, so an insert has to supply them.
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
 * The units 'g' and 'ml', which cost_product_lines accepts, are refused here.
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
 * Nothing forbids two prices of one ingredient on the same day; the index on ingredient_id and
 * changed_on isn't unique.
 */
export const CREATE_COST_INGREDIENT_PRICES_TABLE = `CREATE TABLE IF NOT EXISTS cost_ingredient_prices (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  ingredient_id INTEGER NOT NULL REFERENCES cost_ingredients(id),
  price_kurus INTEGER NOT NULL,
  changed_on TEXT NOT NULL,
  created_at TEXT NOT NULL
)`

/**
 * menu_item_id may be NULL, and so may name, price and VAT rate. A unique index made elsewhere
 * allows one live row for a menu item; deleted rows and rows without a menu item don't count.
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
 * The same ingredient may stand in several lines of one product, as no constraint or index forbids
 * it.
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

/**
 * The default divisor of 1 leaves the amount whole when it is divided.
 */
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

/**
 * A property has at most one row for a period. There is no is_deleted mark, so a period can be
 * entered again only after its row is really deleted.
 */
export const CREATE_REAL_ESTATE_RENT_PERIODS_TABLE = `CREATE TABLE IF NOT EXISTS real_estate_rent_periods (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  property_id INTEGER NOT NULL REFERENCES real_estate_properties(id),
  rent_period TEXT NOT NULL,
  period_total_kurus INTEGER NOT NULL,
  cari_transaction_id INTEGER REFERENCES cari_transactions(id),
  created_at TEXT NOT NULL,
  UNIQUE (property_id, rent_period)
)`

/**
 * An insert with just a name and the time stamps becomes an 'aktif' request of type 'kiralik' with
 * both budgets at 0. The table doesn't tie status to matched_property_id. A further status or type
 * needs a rebuild, since SQLite can't change a CHECK in place.
 */
export const CREATE_REAL_ESTATE_REQUESTS_TABLE = `CREATE TABLE IF NOT EXISTS real_estate_requests (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  customer_name TEXT NOT NULL,
  customer_phone TEXT,
  request_type TEXT NOT NULL DEFAULT 'kiralik' CHECK (request_type IN ('kiralik', 'satilik')),
  property_type TEXT CHECK (property_type IS NULL OR property_type IN ('daire', 'arsa', 'is_yeri', 'mustakil', 'diger')),
  budget_min_kurus INTEGER NOT NULL DEFAULT 0,
  budget_max_kurus INTEGER NOT NULL DEFAULT 0,
  region TEXT,
  room_count INTEGER,
  area_m2 INTEGER,
  notes TEXT,
  status TEXT NOT NULL DEFAULT 'aktif' CHECK (status IN ('aktif', 'karsilandi', 'vazgecti')),
  matched_property_id INTEGER REFERENCES real_estate_properties(id),
  give_up_note TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

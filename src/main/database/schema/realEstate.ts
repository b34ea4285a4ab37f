export const CREATE_REAL_ESTATE_PROPERTIES_TABLE = `CREATE TABLE IF NOT EXISTS real_estate_properties (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  title TEXT NOT NULL,
  property_type TEXT NOT NULL CHECK (property_type IN ('daire', 'arsa', 'is_yeri', 'mustakil', 'diger')),
  status TEXT NOT NULL DEFAULT 'kiralik' CHECK (status IN ('kiralik', 'satilik')),
  transaction_status TEXT NOT NULL DEFAULT 'portfoy' CHECK (transaction_status IN ('portfoy', 'kiralandi', 'satildi', 'pasif')),
  price_kurus INTEGER NOT NULL DEFAULT 0,
  address TEXT,
  google_maps_url TEXT,
  listing_url TEXT,
  room_count INTEGER,
  area_m2 INTEGER,
  floor INTEGER,
  tenant_name TEXT,
  tenant_phone TEXT,
  rent_day INTEGER,
  rent_amount_kurus INTEGER NOT NULL DEFAULT 0,
  lease_start_date TEXT,
  lease_end_date TEXT,
  notes TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

export const CREATE_PROPERTY_PHOTOS_TABLE = `CREATE TABLE IF NOT EXISTS property_photos (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  property_id INTEGER NOT NULL REFERENCES real_estate_properties(id),
  file_path TEXT NOT NULL,
  created_at TEXT NOT NULL
)`

export const CREATE_PROPERTY_TENANT_HISTORY_TABLE = `CREATE TABLE IF NOT EXISTS property_tenant_history (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  property_id INTEGER NOT NULL REFERENCES real_estate_properties(id),
  tenant_name TEXT NOT NULL,
  tenant_phone TEXT,
  rent_amount_kurus INTEGER NOT NULL DEFAULT 0,
  start_date TEXT,
  end_date TEXT,
  notes TEXT,
  created_at TEXT NOT NULL
)`

/**
 * `rent_period` is a month, or begins with "komisyon": such a row is the commission of a deal that has ended, with what was
 * owed for it and the debt on its payer's account. `properties/endedDeals.ts` says why it is kept. Who reads months asks for
 * one or for a range of them, and that never meets such a row.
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

CREATE TABLE app_settings (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  key TEXT NOT NULL UNIQUE,
  value TEXT,
  description TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL DEFAULT (datetime('now'))
);
CREATE TABLE backups (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  backup_path TEXT NOT NULL,
  backup_type TEXT NOT NULL CHECK (backup_type IN ('auto', 'manual', 'restore')),
  file_size INTEGER,
  status TEXT NOT NULL CHECK (status IN ('success', 'failed')),
  message TEXT,
  created_at TEXT NOT NULL
);
CREATE TABLE cari_accounts (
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
);
CREATE TABLE cari_transactions (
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
);
CREATE TABLE cash_accounts (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  account_type TEXT NOT NULL DEFAULT 'kasa' CHECK (account_type IN ('kasa', 'banka', 'pos')),
  is_default INTEGER NOT NULL DEFAULT 0,
  is_active INTEGER NOT NULL DEFAULT 1,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  opening_balance_kurus INTEGER NOT NULL DEFAULT 0,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE cash_transactions (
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
);
CREATE TABLE checks (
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
);
CREATE TABLE cost_expenses (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  amount_kurus INTEGER NOT NULL DEFAULT 0,
  divisor INTEGER NOT NULL DEFAULT 1,
  is_active INTEGER NOT NULL DEFAULT 1,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE cost_ingredient_prices (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  ingredient_id INTEGER NOT NULL REFERENCES cost_ingredients(id),
  price_kurus INTEGER NOT NULL,
  changed_on TEXT NOT NULL,
  created_at TEXT NOT NULL
);
CREATE TABLE cost_ingredients (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  price_kurus INTEGER NOT NULL DEFAULT 0,
  unit TEXT NOT NULL CHECK (unit IN ('kg', 'lt', 'adet')),
  waste_bp INTEGER NOT NULL DEFAULT 0,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE cost_product_lines (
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
);
CREATE TABLE cost_products (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  menu_item_id INTEGER REFERENCES menu_items(id),
  name TEXT,
  price_kurus INTEGER,
  vat_rate INTEGER,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE exchange_rates (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  currency TEXT NOT NULL,
  rate_date TEXT NOT NULL,
  rate REAL NOT NULL,
  source TEXT,
  created_at TEXT NOT NULL,
  UNIQUE (currency, rate_date)
);
CREATE TABLE hotel_reservations (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  hotel_name TEXT NOT NULL,
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  tour_id INTEGER REFERENCES tours(id),
  room_type TEXT,
  check_in_date TEXT NOT NULL,
  check_out_date TEXT NOT NULL,
  pax INTEGER NOT NULL DEFAULT 1,
  room_count INTEGER NOT NULL DEFAULT 1,
  price_per_night_kurus INTEGER NOT NULL DEFAULT 0,
  total_kurus INTEGER NOT NULL DEFAULT 0,
  payment_status TEXT NOT NULL DEFAULT 'odenmedi' CHECK (payment_status IN ('odenmedi', 'kismi', 'odendi')),
  notes TEXT,
  related_cari_transaction_id INTEGER,
  paid_date TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE menu_categories (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  sort_order INTEGER NOT NULL DEFAULT 0,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE menu_items (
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
);
CREATE TABLE open_tab_items (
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
, kitchen_status TEXT CHECK (kitchen_status IS NULL OR kitchen_status IN ('pending', 'preparing', 'ready')), kitchen_status_at TEXT, discount_type TEXT CHECK (discount_type IS NULL OR discount_type IN ('percent', 'amount', 'comp')), discount_value INTEGER, discount_kurus INTEGER NOT NULL DEFAULT 0, discount_note TEXT, delete_reason TEXT, item_note TEXT, cancel_request_status TEXT
      CHECK (cancel_request_status IS NULL OR cancel_request_status IN ('pending', 'approved', 'rejected')), cancel_request_reason TEXT, cancel_request_by TEXT, cancel_requested_at TEXT, cancel_resolved_at TEXT);
CREATE TABLE open_tab_payments (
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
);
CREATE TABLE open_tabs (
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
, cancel_reason TEXT, guest_count INTEGER);
CREATE TABLE products (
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
);
CREATE TABLE property_photos (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  property_id INTEGER NOT NULL REFERENCES real_estate_properties(id),
  file_path TEXT NOT NULL,
  created_at TEXT NOT NULL
);
CREATE TABLE property_tenant_history (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  property_id INTEGER NOT NULL REFERENCES real_estate_properties(id),
  tenant_name TEXT NOT NULL,
  tenant_phone TEXT,
  rent_amount_kurus INTEGER NOT NULL DEFAULT 0,
  start_date TEXT,
  end_date TEXT,
  notes TEXT,
  created_at TEXT NOT NULL
);
CREATE TABLE purchase_items (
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
);
CREATE TABLE purchases (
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
);
CREATE TABLE real_estate_properties (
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
, tenant_cari_account_id INTEGER, commission_kurus INTEGER NOT NULL DEFAULT 0, commission_cari_account_id INTEGER, commission_cari_transaction_id INTEGER, buyer_cari_account_id INTEGER, buyer_name TEXT, buyer_phone TEXT, sale_price_kurus INTEGER NOT NULL DEFAULT 0, sale_date TEXT, is_shared INTEGER NOT NULL DEFAULT 0, partner_name TEXT, partner_phone TEXT);
CREATE TABLE real_estate_rent_periods (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  property_id INTEGER NOT NULL REFERENCES real_estate_properties(id),
  rent_period TEXT NOT NULL,
  period_total_kurus INTEGER NOT NULL,
  cari_transaction_id INTEGER REFERENCES cari_transactions(id),
  created_at TEXT NOT NULL,
  UNIQUE (property_id, rent_period)
);
CREATE TABLE real_estate_requests (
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
);
CREATE TABLE recurring_transactions (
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
);
CREATE TABLE restaurant_tables (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  sort_order INTEGER NOT NULL DEFAULT 0,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE sale_items (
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
, discount_kurus INTEGER NOT NULL DEFAULT 0, is_comp INTEGER NOT NULL DEFAULT 0);
CREATE TABLE sales (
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
);
CREATE TABLE stock_movements (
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
);
CREATE TABLE tours (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  type TEXT DEFAULT 'tur' CHECK (type IN ('tur', 'transfer', 'ozel_gezi', 'diger')),
  start_date TEXT,
  end_date TEXT,
  capacity INTEGER,
  sold_pax INTEGER NOT NULL DEFAULT 0,
  manual_sold_pax INTEGER,
  price_per_person_kurus INTEGER NOT NULL DEFAULT 0,
  agency_cari_account_id INTEGER REFERENCES cari_accounts(id),
  notes TEXT,
  details TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
, agency_commission_bp INTEGER NOT NULL DEFAULT 0, related_cari_transaction_id INTEGER);
CREATE TABLE travel_insurances (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  policy_no TEXT,
  insurance_company TEXT NOT NULL,
  insured_name TEXT NOT NULL,
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  tour_id INTEGER REFERENCES tours(id),
  start_date TEXT NOT NULL,
  end_date TEXT NOT NULL,
  premium_kurus INTEGER NOT NULL DEFAULT 0,
  commission_kurus INTEGER NOT NULL DEFAULT 0,
  payment_status TEXT NOT NULL DEFAULT 'odenmedi' CHECK (payment_status IN ('odenmedi', 'kismi', 'odendi')),
  notes TEXT,
  related_cari_transaction_id INTEGER,
  paid_date TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE travel_participants (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  tour_id INTEGER REFERENCES tours(id),
  hotel_reservation_id INTEGER REFERENCES hotel_reservations(id),
  vehicle_rental_id INTEGER REFERENCES vehicle_rentals(id),
  insurance_id INTEGER REFERENCES travel_insurances(id),
  visa_application_id INTEGER REFERENCES visa_applications(id),
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  full_name TEXT NOT NULL,
  birth_date TEXT,
  phone TEXT,
  email TEXT,
  national_id TEXT,
  price_kurus INTEGER NOT NULL DEFAULT 0,
  notes TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL,
  debt_cari_transaction_id INTEGER
);
CREATE TABLE vehicle_rentals (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  plate TEXT,
  vehicle_desc TEXT NOT NULL,
  rental_company TEXT,
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  tour_id INTEGER REFERENCES tours(id),
  start_date TEXT NOT NULL,
  end_date TEXT NOT NULL,
  daily_rate_kurus INTEGER NOT NULL DEFAULT 0,
  total_kurus INTEGER NOT NULL DEFAULT 0,
  payment_status TEXT NOT NULL DEFAULT 'odenmedi' CHECK (payment_status IN ('odenmedi', 'kismi', 'odendi')),
  notes TEXT,
  related_cari_transaction_id INTEGER,
  paid_date TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE visa_applications (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  applicant_name TEXT NOT NULL,
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  country TEXT NOT NULL,
  visa_type TEXT,
  application_date TEXT NOT NULL,
  appointment_date TEXT,
  result_date TEXT,
  status TEXT NOT NULL DEFAULT 'beklemede' CHECK (status IN ('beklemede', 'randevu_alindi', 'onaylandi', 'reddedildi', 'teslim_edildi')),
  fee_kurus INTEGER NOT NULL DEFAULT 0,
  related_cari_transaction_id INTEGER,
  tour_id INTEGER,
  notes TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  deleted_at TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE INDEX idx_cari_accounts_name ON cari_accounts (name);
CREATE INDEX idx_cari_accounts_type ON cari_accounts (account_type);
CREATE INDEX idx_cari_transactions_account_id ON cari_transactions (cari_account_id);
CREATE INDEX idx_cari_transactions_date ON cari_transactions (transaction_date);
CREATE INDEX idx_cari_transactions_live_amounts ON cari_transactions (cari_account_id, transaction_type, amount_kurus) WHERE is_deleted = 0 AND is_cancelled = 0;
CREATE INDEX idx_cari_transactions_open_debts ON cari_transactions (due_date, cari_account_id, amount_kurus, settled_amount_kurus) WHERE transaction_type = 'debt' AND is_deleted = 0 AND is_cancelled = 0 AND amount_kurus > settled_amount_kurus;
CREATE INDEX idx_cari_transactions_related_cash_transaction_id ON cari_transactions (related_cash_transaction_id) WHERE related_cash_transaction_id IS NOT NULL;
CREATE INDEX idx_cash_transactions_airline ON cash_transactions (transaction_date) WHERE category = 'airline_revenue';
CREATE INDEX idx_cash_transactions_cash_account_id ON cash_transactions (cash_account_id);
CREATE INDEX idx_cash_transactions_date ON cash_transactions (transaction_date);
CREATE INDEX idx_cash_transactions_hotel_reservation_id ON cash_transactions (hotel_reservation_id);
CREATE INDEX idx_cash_transactions_insurance_id ON cash_transactions (insurance_id);
CREATE INDEX idx_cash_transactions_listed ON cash_transactions (transaction_date, id, is_cancelled, transaction_type, amount_kurus, category, payment_type, cash_account_id, related_cari_account_id, description) WHERE is_deleted = 0;
CREATE INDEX idx_cash_transactions_live_amounts ON cash_transactions (cash_account_id, transaction_type, amount_kurus) WHERE is_deleted = 0 AND is_cancelled = 0;
CREATE INDEX idx_cash_transactions_property_id ON cash_transactions (property_id);
CREATE INDEX idx_cash_transactions_property_rent_period ON cash_transactions (property_id, rent_period);
CREATE INDEX idx_cash_transactions_related_cari_account_id ON cash_transactions (related_cari_account_id);
CREATE INDEX idx_cash_transactions_related_cari_transaction_id ON cash_transactions (related_cari_transaction_id);
CREATE INDEX idx_cash_transactions_tour_id ON cash_transactions (tour_id);
CREATE INDEX idx_cash_transactions_travel_participant_id ON cash_transactions (travel_participant_id);
CREATE INDEX idx_cash_transactions_type ON cash_transactions (transaction_type);
CREATE INDEX idx_cash_transactions_vehicle_rental_id ON cash_transactions (vehicle_rental_id);
CREATE INDEX idx_cash_transactions_visa_application_id ON cash_transactions (visa_application_id);
CREATE INDEX idx_checks_cari_account_id ON checks (cari_account_id);
CREATE INDEX idx_checks_cash_transaction_id ON checks (cash_transaction_id);
CREATE INDEX idx_checks_due_date ON checks (due_date);
CREATE INDEX idx_checks_status ON checks (status);
CREATE INDEX idx_cost_ingredient_prices_ingredient ON cost_ingredient_prices (ingredient_id, changed_on);
CREATE INDEX idx_cost_product_lines_ingredient ON cost_product_lines (ingredient_id) WHERE is_deleted = 0;
CREATE INDEX idx_cost_product_lines_product ON cost_product_lines (product_id) WHERE is_deleted = 0;
CREATE UNIQUE INDEX idx_cost_products_menu_item_unique ON cost_products (menu_item_id) WHERE menu_item_id IS NOT NULL AND is_deleted = 0;
CREATE INDEX idx_hotel_reservations_check_in ON hotel_reservations (check_in_date);
CREATE INDEX idx_hotel_reservations_related_cari_transaction_id ON hotel_reservations (related_cari_transaction_id) WHERE related_cari_transaction_id IS NOT NULL;
CREATE INDEX idx_hotel_reservations_tour_id ON hotel_reservations (tour_id);
CREATE INDEX idx_open_tab_items_kitchen ON open_tab_items (kitchen_status, sent_at);
CREATE INDEX idx_open_tab_items_paid_sale_id ON open_tab_items (paid_sale_id);
CREATE INDEX idx_open_tab_items_product_id ON open_tab_items (product_id);
CREATE INDEX idx_open_tab_items_tab_id ON open_tab_items (open_tab_id);
CREATE INDEX idx_open_tab_items_voided ON open_tab_items (deleted_at) WHERE is_deleted = 1;
CREATE INDEX idx_open_tab_payments_cash_tx ON open_tab_payments (cash_transaction_id);
CREATE INDEX idx_open_tab_payments_sale_id ON open_tab_payments (sale_id);
CREATE INDEX idx_open_tab_payments_tab_id ON open_tab_payments (open_tab_id, is_cancelled);
CREATE INDEX idx_open_tabs_closed_at ON open_tabs (closed_at);
CREATE INDEX idx_open_tabs_status ON open_tabs (status, is_deleted);
CREATE INDEX idx_products_barcode ON products (barcode);
CREATE UNIQUE INDEX idx_products_barcode_unique ON products (barcode)
WHERE barcode IS NOT NULL AND barcode != '' AND is_deleted = 0
;
CREATE INDEX idx_products_is_deleted ON products (is_deleted);
CREATE INDEX idx_products_name ON products (name);
CREATE INDEX idx_products_sku ON products (sku);
CREATE INDEX idx_property_photos_property_id ON property_photos (property_id);
CREATE INDEX idx_property_tenant_history_property_id ON property_tenant_history (property_id);
CREATE INDEX idx_purchase_items_product_id ON purchase_items (product_id);
CREATE INDEX idx_purchase_items_purchase_id ON purchase_items (purchase_id);
CREATE INDEX idx_purchases_cari_account_id ON purchases (cari_account_id);
CREATE INDEX idx_purchases_date ON purchases (purchase_date);
CREATE INDEX idx_purchases_related_cari_transaction_id ON purchases (related_cari_transaction_id) WHERE related_cari_transaction_id IS NOT NULL;
CREATE INDEX idx_purchases_related_cash_transaction_id ON purchases (related_cash_transaction_id) WHERE related_cash_transaction_id IS NOT NULL;
CREATE INDEX idx_real_estate_properties_status ON real_estate_properties (transaction_status);
CREATE INDEX idx_real_estate_properties_type ON real_estate_properties (property_type);
CREATE INDEX idx_real_estate_rent_periods_cari_transaction_id ON real_estate_rent_periods (cari_transaction_id) WHERE cari_transaction_id IS NOT NULL;
CREATE INDEX idx_real_estate_requests_status ON real_estate_requests (status, request_type);
CREATE INDEX idx_recurring_transactions_active ON recurring_transactions (is_active, is_deleted);
CREATE UNIQUE INDEX idx_restaurant_tables_name_unique ON restaurant_tables (name) WHERE is_deleted = 0;
CREATE INDEX idx_sale_items_listed ON sale_items (product_id, sale_id) WHERE is_deleted = 0;
CREATE INDEX idx_sale_items_product_id ON sale_items (product_id);
CREATE INDEX idx_sale_items_sale_id ON sale_items (sale_id);
CREATE INDEX idx_sales_cari_account_id ON sales (cari_account_id);
CREATE INDEX idx_sales_date ON sales (sale_date);
CREATE INDEX idx_sales_deli ON sales (id) WHERE description IN ('Şarküteri satışı', 'Deli sale');
CREATE INDEX idx_sales_listed ON sales (sale_date, id, is_cancelled, payment_type, cari_account_id, sale_no, description) WHERE is_deleted = 0;
CREATE INDEX idx_sales_related_cari_transaction_id ON sales (related_cari_transaction_id) WHERE related_cari_transaction_id IS NOT NULL;
CREATE INDEX idx_sales_related_cash_transaction_id ON sales (related_cash_transaction_id) WHERE related_cash_transaction_id IS NOT NULL;
CREATE INDEX idx_sales_related_check_id ON sales (related_check_id) WHERE related_check_id IS NOT NULL;
CREATE INDEX idx_stock_movements_date ON stock_movements (movement_date);
CREATE INDEX idx_stock_movements_live_quantities ON stock_movements (product_id, movement_type, quantity_milliunit) WHERE is_deleted = 0 AND is_cancelled = 0;
CREATE INDEX idx_stock_movements_product_id ON stock_movements (product_id);
CREATE INDEX idx_tours_agency ON tours (agency_cari_account_id);
CREATE INDEX idx_tours_name ON tours (name);
CREATE INDEX idx_travel_insurances_cari_id ON travel_insurances (cari_account_id);
CREATE INDEX idx_travel_insurances_tour_id ON travel_insurances (tour_id);
CREATE INDEX idx_travel_participants_cari_account_id ON travel_participants (cari_account_id);
CREATE INDEX idx_travel_participants_debt_cari_transaction_id ON travel_participants (debt_cari_transaction_id) WHERE debt_cari_transaction_id IS NOT NULL;
CREATE INDEX idx_travel_participants_hotel_reservation_id ON travel_participants (hotel_reservation_id);
CREATE INDEX idx_travel_participants_insurance_id ON travel_participants (insurance_id);
CREATE INDEX idx_travel_participants_tour_id ON travel_participants (tour_id);
CREATE INDEX idx_travel_participants_vehicle_rental_id ON travel_participants (vehicle_rental_id);
CREATE INDEX idx_travel_participants_visa_application_id ON travel_participants (visa_application_id);
CREATE INDEX idx_vehicle_rentals_start_date ON vehicle_rentals (start_date);
CREATE INDEX idx_vehicle_rentals_tour_id ON vehicle_rentals (tour_id);
CREATE INDEX idx_visa_applications_cari_id ON visa_applications (cari_account_id);
CREATE INDEX idx_visa_applications_status ON visa_applications (status);
CREATE INDEX idx_visa_applications_tour_id ON visa_applications (tour_id);

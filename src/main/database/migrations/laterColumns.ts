/*
 * Brings tables of an older file up to the columns of a new one. The list holds column definitions
 * by table, and a definition is run as ALTER TABLE ADD COLUMN when the table has no column of that
 * name yet. What a table has is read from the file itself, not from a version number, so a second
 * run finds nothing to add. The work for one table stands apart because rebuildTable needs it too,
 * for the copy that it fills.
 */
import type { Database } from 'better-sqlite3'
import { columnNames } from './catalog'

/**
 * Every column that came to an existing table with some release, in the order of the releases. SQLite appends a new
 * column, so this order is also the one in a new file.
 */
const LATER_COLUMNS: Record<string, string[]> = {
  cash_accounts: ['opening_balance_kurus INTEGER NOT NULL DEFAULT 0'],
  cash_transactions: [
    'payment_type TEXT',
    'tour_id INTEGER',
    'provider TEXT',
    'ticket_no TEXT',
    'passenger_name TEXT',
    'card_holder TEXT',
    'card_no TEXT',
    'bank_name TEXT',
    'iban TEXT',
    'hotel_reservation_id INTEGER',
    'vehicle_rental_id INTEGER',
    'visa_application_id INTEGER',
    'insurance_id INTEGER',
    'property_id INTEGER',
    'cash_account_id INTEGER',
    'travel_participant_id INTEGER REFERENCES travel_participants(id)',
    'rent_period TEXT',
  ],
  cari_transactions: ['due_date TEXT', 'settled_amount_kurus INTEGER NOT NULL DEFAULT 0'],
  checks: [
    'source_type TEXT',
    'related_sale_id INTEGER',
    'related_purchase_id INTEGER',
    'cash_transaction_id INTEGER',
    'cari_transaction_id INTEGER',
    'cash_account_id INTEGER',
    'category TEXT',
    'bounce_cari_transaction_id INTEGER',
  ],
  products: ['is_service INTEGER NOT NULL DEFAULT 0', 'vat_rate REAL'],
  stock_movements: ['source_type TEXT'],
  sales: ['related_check_id INTEGER', 'vat_total_kurus INTEGER NOT NULL DEFAULT 0'],
  purchases: ['related_check_id INTEGER', 'vat_total_kurus INTEGER NOT NULL DEFAULT 0'],
  sale_items: [
    'is_deleted INTEGER NOT NULL DEFAULT 0',
    'deleted_at TEXT',
    'vat_rate INTEGER NOT NULL DEFAULT 0',
    'vat_amount_kurus INTEGER NOT NULL DEFAULT 0',
    'discount_kurus INTEGER NOT NULL DEFAULT 0',
    'is_comp INTEGER NOT NULL DEFAULT 0',
  ],
  purchase_items: [
    'is_deleted INTEGER NOT NULL DEFAULT 0',
    'deleted_at TEXT',
    'vat_rate INTEGER NOT NULL DEFAULT 0',
    'vat_amount_kurus INTEGER NOT NULL DEFAULT 0',
  ],
  tours: [
    "type TEXT DEFAULT 'tur'",
    'details TEXT',
    'capacity INTEGER',
    'sold_pax INTEGER NOT NULL DEFAULT 0',
    'price_per_person_kurus INTEGER NOT NULL DEFAULT 0',
    'manual_sold_pax INTEGER',
    'agency_commission_bp INTEGER NOT NULL DEFAULT 0',
    'related_cari_transaction_id INTEGER',
  ],
  hotel_reservations: ['related_cari_transaction_id INTEGER', 'paid_date TEXT'],
  vehicle_rentals: ['related_cari_transaction_id INTEGER', 'paid_date TEXT'],
  travel_insurances: ['related_cari_transaction_id INTEGER', 'paid_date TEXT'],
  travel_participants: ['debt_cari_transaction_id INTEGER'],
  visa_applications: ['related_cari_transaction_id INTEGER', 'tour_id INTEGER'],
  real_estate_properties: [
    'lease_start_date TEXT',
    'lease_end_date TEXT',
    'tenant_cari_account_id INTEGER',
    'commission_kurus INTEGER NOT NULL DEFAULT 0',
    'commission_cari_account_id INTEGER',
    'commission_cari_transaction_id INTEGER',
    'listing_url TEXT',
    'buyer_cari_account_id INTEGER',
    'buyer_name TEXT',
    'buyer_phone TEXT',
    'sale_price_kurus INTEGER NOT NULL DEFAULT 0',
    'sale_date TEXT',
    'is_shared INTEGER NOT NULL DEFAULT 0',
    'partner_name TEXT',
    'partner_phone TEXT',
  ],
  menu_items: ['vat_rate REAL'],
  open_tabs: ['merged_into_tab_id INTEGER', 'cancel_reason TEXT', 'guest_count INTEGER'],
  open_tab_items: [
    'menu_item_id INTEGER',
    'sent_at TEXT',
    'paid_sale_id INTEGER',
    "kitchen_status TEXT CHECK (kitchen_status IS NULL OR kitchen_status IN ('pending', 'preparing', 'ready'))",
    'kitchen_status_at TEXT',
    "discount_type TEXT CHECK (discount_type IS NULL OR discount_type IN ('percent', 'amount', 'comp'))",
    'discount_value INTEGER',
    'discount_kurus INTEGER NOT NULL DEFAULT 0',
    'discount_note TEXT',
    'delete_reason TEXT',
    'item_note TEXT',
    `cancel_request_status TEXT
      CHECK (cancel_request_status IS NULL OR cancel_request_status IN ('pending', 'approved', 'rejected'))`,
    'cancel_request_reason TEXT',
    'cancel_request_by TEXT',
    'cancel_requested_at TEXT',
    'cancel_resolved_at TEXT',
  ],
}

/**
 * The tables of the list must exist before this runs, for ALTER TABLE fails on a missing one. It
 * must also run before createAllIndexes, whose statements name columns from this list, such as
 * property_id of cash_transactions.
 */
export function addAllLaterColumns(db: Database): void {
  for (const table of Object.keys(LATER_COLUMNS)) addLaterColumns(db, table)
}

/** `asTable` names a copy of the table that is still under its temporary name. */
export function addLaterColumns(db: Database, table: string, asTable = table): void {
  // The list is looked up under `table` but columns are read and added under `asTable`: with
  // checks and checks_new, the definitions of checks go into checks_new. Reading the names once is
  // enough, as no list names a column twice.
  const present = new Set(columnNames(db, asTable))
  // A table without an entry, such as restaurant_tables, gets no columns and raises no error.
  for (const definition of LATER_COLUMNS[table] ?? []) {
    // The name is the text up to the first space: 'due_date TEXT' gives due_date. A definition
    // therefore has to start with the bare name and a space, even when it goes on over two lines.
    const name = definition.slice(0, definition.indexOf(' '))
    // Rows already in the table take the column's default, so SQLite accepts a NOT NULL column
    // here only with a default that isn't NULL. A column that is present is skipped by name alone,
    // even if its type or CHECK differs from the list.
    if (!present.has(name)) db.exec(`ALTER TABLE ${asTable} ADD COLUMN ${definition}`)
  }
}

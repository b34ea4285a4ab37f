/*
 * Makes the indexes in a file match the definitions in the code. The statements of the base schema
 * and the later ones are joined, split into lines and compared with the text that SQLite stored
 * for the index of the same name. An index that is missing or differs is dropped and created, and
 * the rest stay untouched, which spares an ordinary open the cost of building them. The unique
 * barcode index is kept out of this list because it depends on the data; createUniqueBarcodeIndex
 * decides about it.
 */
import type { Database } from 'better-sqlite3'
import { CREATE_INDEXES } from '../schema'

/** Indexes on tables and columns that came after the first releases; they need every column to exist. */
const CREATE_LATER_INDEXES = `
CREATE INDEX IF NOT EXISTS idx_cash_transactions_property_id ON cash_transactions (property_id);
CREATE INDEX IF NOT EXISTS idx_cash_transactions_hotel_reservation_id ON cash_transactions (hotel_reservation_id);
CREATE INDEX IF NOT EXISTS idx_cash_transactions_vehicle_rental_id ON cash_transactions (vehicle_rental_id);
CREATE INDEX IF NOT EXISTS idx_cash_transactions_visa_application_id ON cash_transactions (visa_application_id);
CREATE INDEX IF NOT EXISTS idx_cash_transactions_insurance_id ON cash_transactions (insurance_id);
CREATE INDEX IF NOT EXISTS idx_cash_transactions_property_rent_period ON cash_transactions (property_id, rent_period);
CREATE INDEX IF NOT EXISTS idx_cash_transactions_travel_participant_id ON cash_transactions (travel_participant_id);
CREATE INDEX IF NOT EXISTS idx_cash_transactions_airline ON cash_transactions (transaction_date) WHERE category = 'airline_revenue';
CREATE INDEX IF NOT EXISTS idx_cash_transactions_listed ON cash_transactions (transaction_date, id, is_cancelled, transaction_type, amount_kurus, category, payment_type, cash_account_id, related_cari_account_id, description) WHERE is_deleted = 0;
CREATE INDEX IF NOT EXISTS idx_cari_transactions_related_cash_transaction_id ON cari_transactions (related_cash_transaction_id) WHERE related_cash_transaction_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_checks_cash_transaction_id ON checks (cash_transaction_id);
CREATE INDEX IF NOT EXISTS idx_sales_related_cash_transaction_id ON sales (related_cash_transaction_id) WHERE related_cash_transaction_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_sales_related_cari_transaction_id ON sales (related_cari_transaction_id) WHERE related_cari_transaction_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_purchases_related_cash_transaction_id ON purchases (related_cash_transaction_id) WHERE related_cash_transaction_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_purchases_related_cari_transaction_id ON purchases (related_cari_transaction_id) WHERE related_cari_transaction_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_travel_participants_debt_cari_transaction_id ON travel_participants (debt_cari_transaction_id) WHERE debt_cari_transaction_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_hotel_reservations_related_cari_transaction_id ON hotel_reservations (related_cari_transaction_id) WHERE related_cari_transaction_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_real_estate_rent_periods_cari_transaction_id ON real_estate_rent_periods (cari_transaction_id) WHERE cari_transaction_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_visa_applications_tour_id ON visa_applications (tour_id);
CREATE INDEX IF NOT EXISTS idx_real_estate_requests_status ON real_estate_requests (status, request_type);
CREATE INDEX IF NOT EXISTS idx_open_tab_items_paid_sale_id ON open_tab_items (paid_sale_id);
CREATE INDEX IF NOT EXISTS idx_sales_related_check_id ON sales (related_check_id) WHERE related_check_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_sales_listed ON sales (sale_date, id, is_cancelled, payment_type, cari_account_id, sale_no, description) WHERE is_deleted = 0;
CREATE INDEX IF NOT EXISTS idx_sales_deli ON sales (id) WHERE description IN ('Şarküteri satışı', 'Deli sale');
CREATE INDEX IF NOT EXISTS idx_sale_items_listed ON sale_items (product_id, sale_id) WHERE is_deleted = 0;
CREATE INDEX IF NOT EXISTS idx_open_tabs_closed_at ON open_tabs (closed_at);
CREATE INDEX IF NOT EXISTS idx_open_tab_items_voided ON open_tab_items (deleted_at) WHERE is_deleted = 1;
CREATE INDEX IF NOT EXISTS idx_open_tab_items_kitchen ON open_tab_items (kitchen_status, sent_at);
CREATE UNIQUE INDEX IF NOT EXISTS idx_restaurant_tables_name_unique ON restaurant_tables (name) WHERE is_deleted = 0;
CREATE INDEX IF NOT EXISTS idx_cost_ingredient_prices_ingredient ON cost_ingredient_prices (ingredient_id, changed_on);
CREATE INDEX IF NOT EXISTS idx_cost_product_lines_product ON cost_product_lines (product_id) WHERE is_deleted = 0;
CREATE INDEX IF NOT EXISTS idx_cost_product_lines_ingredient ON cost_product_lines (ingredient_id) WHERE is_deleted = 0;
CREATE UNIQUE INDEX IF NOT EXISTS idx_cost_products_menu_item_unique ON cost_products (menu_item_id) WHERE menu_item_id IS NOT NULL AND is_deleted = 0;
`

/** Only where no two live products share a barcode. */
export const CREATE_UNIQUE_BARCODE_INDEX = `
CREATE UNIQUE INDEX IF NOT EXISTS idx_products_barcode_unique ON products (barcode)
WHERE barcode IS NOT NULL AND barcode != '' AND is_deleted = 0
`

/** SQLite would keep an index whose definition has changed under its name, so such a one is made anew. */
export function createAllIndexes(db: Database): void {
  // The result also holds the indexes that SQLite makes by itself for UNIQUE constraints. Their
  // sql is NULL, but their names start with sqlite_autoindex_, so no statement below looks them
  // up.
  const definitions = db.prepare("SELECT name, sql FROM sqlite_master WHERE type = 'index'").raw().all()
  const stored = new Map(definitions as [string, string][])
  // One line is taken as one statement, so a definition broken over two lines would be cut apart.
  // The blank lines at the start and end of the template texts are dropped by the filter.
  const statements = (CREATE_INDEXES + CREATE_LATER_INDEXES).split('\n').filter(Boolean)
  for (const statement of statements) {
    // The name is the word after EXISTS, in plain and UNIQUE statements alike. A statement written
    // without IF NOT EXISTS has no match and would throw here.
    const name = statement.match(/EXISTS (\w+)/)![1]!
    // An index that is in the file but no longer in the lists is never looked at, so taking a line
    // out of them doesn't remove the index from existing files.
    const present = stored.get(name)
    // An index on checks (due_date) stored under a name that now stands for checks (status)
    // differs here and goes on to be replaced.
    if (present && withoutBlanks(present) === withoutBlanks(statement)) continue
    // Without the DROP, IF NOT EXISTS would silently keep the old definition. A unique index fails
    // on rows that repeat, so restaurant tables with the same name must be renamed before this.
    // The two statements are undone together only inside a transaction of the caller.
    db.exec(`DROP INDEX IF EXISTS ${name}; ${statement}`)
  }
}

/**
 * SQLite stores an index without IF NOT EXISTS and without the closing semicolon, so both have to
 * go before the texts can be equal.
 */
function withoutBlanks(statement: string): string {
  // The words go first, since their pattern contains blanks. 'CREATE INDEX IF NOT EXISTS a ON b
  // (c);' becomes 'CREATEINDEXaONb(c)', the same as its stored form. Upper and lower case still
  // count.
  return statement.replace('IF NOT EXISTS', '').replace(/[\s;]/g, '')
}

import type { Database } from 'better-sqlite3'
import { CREATE_CASH_TRANSACTIONS_TABLE, CREATE_PURCHASES_TABLE, CREATE_SALES_TABLE } from '../schema'
import { foreignKeysOf } from './catalog'
import { clearDanglingLinks, refuseBrokenLinks } from './danglingLinks'
import { rebuildTable } from './rebuildTable'

/** The columns of the cheques' own release; later ones follow them. */
const CHECKS_TABLE = `CREATE TABLE IF NOT EXISTS checks (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  check_type TEXT NOT NULL,
  amount_kurus INTEGER NOT NULL,
  check_no TEXT,
  bank_name TEXT,
  drawer TEXT,
  issue_date TEXT NOT NULL,
  due_date TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'pending',
  source_type TEXT,
  cari_account_id INTEGER REFERENCES cari_accounts(id),
  related_sale_id INTEGER REFERENCES sales(id),
  related_purchase_id INTEGER REFERENCES purchases(id),
  cash_transaction_id INTEGER,
  notes TEXT,
  cleared_at TEXT,
  is_deleted INTEGER NOT NULL DEFAULT 0,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL
)`

/** A table that lacks a key from one of `links` is older than its declared keys. */
const LINKED_TABLES = [
  { table: 'cash_transactions', links: ['tour_id', 'property_id'], definition: CREATE_CASH_TRANSACTIONS_TABLE },
  { table: 'checks', links: ['related_sale_id'], definition: CHECKS_TABLE },
  { table: 'sales', links: ['related_check_id'], definition: CREATE_SALES_TABLE },
  { table: 'purchases', links: ['related_check_id'], definition: CREATE_PURCHASES_TABLE },
]

export function declareForeignKeys(db: Database): void {
  const due = LINKED_TABLES.filter(({ table, links }) => {
    const declared = foreignKeysOf(db, table).map(key => key.from)
    return !links.every(link => declared.includes(link))
  })
  if (due.length === 0) return
  for (const { table, definition } of due) rebuildTable(db, table, withoutChecks(definition))
  clearDanglingLinks(db)
  refuseBrokenLinks(
    db,
    LINKED_TABLES.map(({ table }) => table),
    'FK migration sonrası veri bütünlüğü hatası:',
  )
}

/** These rows may still hold the old labels, which the value lists would refuse. */
function withoutChecks(definition: string): string {
  return definition.replace(/ CHECK \((?:[^()]|\([^()]*\))*\)/g, '')
}

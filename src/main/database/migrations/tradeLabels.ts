import type { Database } from 'better-sqlite3'
import { ignoringValueLists } from '../integrity'
import { CREATE_PURCHASES_TABLE, CREATE_SALES_TABLE } from '../schema'
import { storedDefinition } from './catalog'
import { quotedList, slugOf, TRADE_PAYMENT_TYPE_SLUGS } from './oldLabels'
import { rebuildTable, refuseDamage } from './rebuildTable'

export const TRADE_PAYMENT_TYPE = slugOf('payment_type', TRADE_PAYMENT_TYPE_SLUGS)

const TRADE_TABLES = { sales: CREATE_SALES_TABLE, purchases: CREATE_PURCHASES_TABLE }

export function convertTradeLabels(db: Database): void {
  const due = Object.entries(TRADE_TABLES).filter(([table]) => holdsOldLabels(db, table))
  if (due.length === 0) return
  ignoringValueLists(db, () => {
    for (const [table, definition] of due) rebuildTable(db, table, definition, { payment_type: TRADE_PAYMENT_TYPE })
    refuseDamage(db, 'Sales/purchases slug migration sonrası bütünlük hatası:')
  })
}

function holdsOldLabels(db: Database, table: string): boolean {
  if (storedDefinition(db, table).includes("'Nakit'")) return true
  const labels = quotedList(Object.keys(TRADE_PAYMENT_TYPE_SLUGS))
  return db.prepare(`SELECT 1 FROM ${table} WHERE payment_type IN ${labels} LIMIT 1`).get() !== undefined
}

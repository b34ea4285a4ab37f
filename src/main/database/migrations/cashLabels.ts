import type { Database } from 'better-sqlite3'
import { CREATE_CASH_TRANSACTIONS_TABLE } from '../schema'
import { storedDefinition } from './catalog'
import { CASH_CATEGORY_SLUGS, PAYMENT_TYPE_SLUGS, PROVIDER_SLUGS, quotedList, slugOf } from './oldLabels'
import { rebuildTable } from './rebuildTable'

/** The first release that stored slugs in the cash book. */
const SLUGS_SINCE_VERSION = 7

/** Transfers were also written with other capitals and blanks. What no list knows can't be kept by the new table. */
export const CASH_PAYMENT_TYPE = `CASE
  WHEN payment_type IN ${quotedList(Object.values(PAYMENT_TYPE_SLUGS))} THEN payment_type
  WHEN lower(replace(replace(payment_type, ' ', ''), '/', '')) = 'havaleeft' THEN 'transfer'
  ELSE ${slugOf('payment_type', PAYMENT_TYPE_SLUGS, 'NULL')}
END`

const SLUGS = {
  payment_type: CASH_PAYMENT_TYPE,
  category: slugOf('category', CASH_CATEGORY_SLUGS),
  provider: slugOf('provider', PROVIDER_SLUGS),
}

export function convertCashLabels(db: Database, storedVersion: number): void {
  const knowsOnlyLabels = storedDefinition(db, 'cash_transactions').includes("'Nakit'")
  if (storedVersion < SLUGS_SINCE_VERSION || knowsOnlyLabels) {
    // Left by an upgrade that was cut off in an older release.
    db.exec('DROP TABLE IF EXISTS cash_transactions_final')
    rebuildTable(db, 'cash_transactions', CREATE_CASH_TRANSACTIONS_TABLE, SLUGS)
  } else {
    convertSingleRows(db)
  }
}

/** Earlier upgrades left some labels behind. */
function convertSingleRows(db: Database): void {
  db.exec(
    `UPDATE cash_transactions
     SET ${Object.entries(SLUGS)
       .map(([column, slug]) => `${column} = ${slug}`)
       .join(', ')}
     WHERE payment_type IN ${quotedList(Object.keys(PAYMENT_TYPE_SLUGS))}
       OR category IN ${quotedList(Object.keys(CASH_CATEGORY_SLUGS))}
       OR provider IN ${quotedList(Object.keys(PROVIDER_SLUGS))}`,
  )
}

import type { Database } from 'better-sqlite3'
import { ignoringValueLists } from '../integrity'
import * as schema from '../schema'
import { CASH_PAYMENT_TYPE } from './cashLabels'
import { storedDefinition } from './catalog'
import { rebuildTable, refuseDamage } from './rebuildTable'
import { TRADE_PAYMENT_TYPE } from './tradeLabels'

/** The first releases had no CHECKs. Rows keep values that the new lists don't know. */
export function declareValueLists(db: Database): void {
  if (storedDefinition(db, 'cari_accounts').includes('CHECK')) return
  ignoringValueLists(db, () => {
    rebuildTable(db, 'backups', schema.CREATE_BACKUPS_TABLE)
    rebuildTable(db, 'cari_accounts', schema.CREATE_CARI_ACCOUNTS_TABLE)
    rebuildTable(db, 'cash_accounts', schema.CREATE_CASH_ACCOUNTS_TABLE_V2)
    rebuildTable(db, 'tours', schema.CREATE_TOURS_TABLE)
    rebuildTable(db, 'hotel_reservations', schema.CREATE_HOTEL_RESERVATIONS_TABLE)
    rebuildTable(db, 'vehicle_rentals', schema.CREATE_VEHICLE_RENTALS_TABLE)
    rebuildTable(db, 'visa_applications', schema.CREATE_VISA_APPLICATIONS_TABLE)
    rebuildTable(db, 'travel_insurances', schema.CREATE_TRAVEL_INSURANCES_TABLE)
    rebuildTable(db, 'cari_transactions', schema.CREATE_CARI_TRANSACTIONS_TABLE)
    rebuildTable(db, 'cash_transactions', schema.CREATE_CASH_TRANSACTIONS_TABLE, { payment_type: CASH_PAYMENT_TYPE })
    rebuildTable(db, 'stock_movements', schema.CREATE_STOCK_MOVEMENTS_TABLE)
    rebuildTable(db, 'checks', schema.CREATE_CHECKS_TABLE)
    rebuildTable(db, 'sales', schema.CREATE_SALES_TABLE, { payment_type: TRADE_PAYMENT_TYPE })
    rebuildTable(db, 'purchases', schema.CREATE_PURCHASES_TABLE, { payment_type: TRADE_PAYMENT_TYPE })
    refuseDamage(db, 'CHECK migration sonrası bütünlük hatası:')
  })
}

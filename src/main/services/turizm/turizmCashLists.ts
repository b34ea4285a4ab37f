import type { EntitySummary } from '../../../shared/api/kasa'
import type { AirlineEntry } from '../../../shared/api/turizm'
import { statement } from '../../database/db'
import { listCashTransactions } from '../kasa/cashService'
import { summarize } from '../recordMoney/entitySummaryHelper'
import { IS_LIVE } from './money/paid'

/** The two tabs that are views on the cash book. Their totals cover every row, so they can't use its pages. */

export function getAgencyCash(cariAccountId: number): EntitySummary {
  return summarize(listCashTransactions({ cari_account_id: cariAccountId }))
}

export function listAirlineEntries(): AirlineEntry[] {
  return statement<AirlineEntry>(`
    SELECT id, transaction_date, transaction_type, provider, ticket_no, passenger_name, description, amount_kurus
    FROM cash_transactions cash INDEXED BY idx_cash_transactions_airline
    WHERE category = 'airline_revenue' AND ${IS_LIVE}
    ORDER BY transaction_date DESC, id DESC`).all()
}

import { IS_LIVE } from './paid'
import { SERVICE_REFS } from './serviceRefs'

/**
 * A tour's cash is its own rows and those of its live reservations, rentals, insurances and visas. A row counts once
 * for a tour, in however many ways it belongs to it.
 */

/** The condition on `cash` for one tour. Joined to all tours, it would be tried on every pair of tour and row. */
export function tourCashMatchSql(tourId: string): string {
  const ofRecords = Object.values(SERVICE_REFS).map(
    ({ table, column }) => `cash.${column} IN (SELECT id FROM ${table} WHERE tour_id = ${tourId} AND is_deleted = 0)`,
  )
  return `(cash.tour_id = ${tourId} OR ${ofRecords.join(' OR ')})`
}

/** A table of `tid`, `income_kurus` and `expense_kurus` for all tours that have live rows, read in one pass. */
export function tourCashTotalsSql(): string {
  const money = 'cash.id, cash.transaction_type, cash.amount_kurus'
  // CROSS keeps this order. Left to itself, SQLite reads the whole cash book once for each kind of record.
  const ofRecords = Object.values(SERVICE_REFS).map(
    ({ table, column }) => `
      SELECT record.tour_id, ${money} FROM ${table} record
      CROSS JOIN cash_transactions cash ON cash.${column} = record.id
      WHERE record.tour_id IS NOT NULL AND record.is_deleted = 0 AND ${IS_LIVE}`,
  )
  return `(
    SELECT tid,
      SUM(IIF(transaction_type = 'income', amount_kurus, 0)) AS income_kurus,
      SUM(IIF(transaction_type = 'expense', amount_kurus, 0)) AS expense_kurus
    FROM (
      SELECT cash.tour_id AS tid, ${money} FROM cash_transactions cash WHERE cash.tour_id IS NOT NULL AND ${IS_LIVE}
      UNION ${ofRecords.join(' UNION ')}
    )
    GROUP BY tid
  )`
}

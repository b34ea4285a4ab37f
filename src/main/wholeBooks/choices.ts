import fc from 'fast-check'
import { sumOf } from '../../shared/arithmetic'
import { statement } from '../database/db'
import { addDays, todayLocal } from '../utils/dateUtils'
import { Refusal } from './page'

/** What users type and pick. A pick is a number, which becomes a record only when its step is taken. */

/** Equal amounts are common, so that balances often come out even. */
export const amount = fc.oneof(
  { weight: 2, arbitrary: fc.constantFrom(50_00, 100_00) },
  { weight: 1, arbitrary: fc.integer({ min: 1, max: 500_00 }) },
)
/** Often the first of a list, so that several steps meet on one record. */
export const pick = fc.oneof({ weight: 2, arbitrary: fc.constant(0) }, { weight: 3, arbitrary: fc.nat({ max: 30 }) })
export const picks = fc.array(pick, { minLength: 1, maxLength: 5 })
export const optionalPick = fc.option(pick)
export const daysFromToday = fc.integer({ min: -90, max: 30 })

export function dayIn(days: number): string {
  return addDays(todayLocal(), days)
}

/** With nothing to choose from, the user gives the step up. */
export function chosen<Item>(items: readonly Item[], index: number): Item {
  if (items.length === 0) throw new Refusal('There is nothing to choose')
  return items[index % items.length]!
}

export function chosenOrNone<Item>(items: readonly Item[], index: number | null): Item | null {
  return index === null ? null : (items[index % items.length] ?? null)
}

/** The records of a table that a screen shows, the newest first: `shown('checks', "status = 'pending'")`. */
export function shown(table: string, condition = 'TRUE'): number[] {
  return idsOf(`SELECT id FROM ${table} WHERE is_deleted = 0 AND (${condition}) ORDER BY id DESC`)
}

/** The rows of a ledger that a screen shows, the cancelled ones last. */
export function shownRows(ledger: string): number[] {
  return [...shown(ledger, 'is_cancelled = 0'), ...shown(ledger, 'is_cancelled = 1')]
}

/** The first column of every row. */
export function idsOf(sql: string): number[] {
  return all<Record<string, number>>(sql).map(row => Object.values(row)[0]!)
}

export function all<Row>(sql: string, ...values: unknown[]): Row[] {
  return statement<Row>(sql).all(...values)
}

/** The first column of the only row. */
export function figureOf(sql: string, ...values: unknown[]): number {
  return Object.values(all<object>(sql, ...values)[0]!)[0]
}

export function totalKurus(rows: readonly { amount_kurus: number }[]): number {
  return sumOf(rows, row => row.amount_kurus)
}

export function isLive(row: { is_deleted: 0 | 1; is_cancelled: 0 | 1 }): boolean {
  return !row.is_deleted && !row.is_cancelled
}

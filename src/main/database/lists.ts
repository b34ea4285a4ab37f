import type { DateRange, ListPage, ListPart } from '../../shared/api/contract'
import { endOf } from '../utils/dateUtils'
import { isEmpty } from '../utils/fields'
import { getDatabase } from './db'
import { containsAny, likeParam } from './likeEscape'

/** A filter's value and the condition that holds it under the filter's name: `type: [type, 'account_type = @type']`. */
export type Filter = [value: unknown, condition: string]

/** What follows a list's own condition, and its values. A filter without a value asks for nothing. */
export function filterList(filters: Record<string, Filter>): { conditions: string; values: Record<string, unknown> } {
  const given = Object.entries(filters).filter(([, [value]]) => !isEmpty(value))
  return {
    conditions: given.map(([, [, condition]]) => ` AND ${condition}`).join(''),
    values: Object.fromEntries(given.map(([name, [value]]) => [name, value])),
  }
}

/**
 * The filters of whole days, both included. A time may follow the day in the column and in the bounds; the range is
 * still one that an index serves.
 */
export function dayRange(column: string, { date_from, date_to }: DateRange): Record<'from' | 'to', Filter> {
  return {
    from: [date_from?.slice(0, 10), `${column} >= @from`],
    to: [date_to && endOf(date_to.slice(0, 10)), `${column} < @to`],
  }
}

/** The filter of a text that any of the columns may hold. */
export function searchIn(columns: readonly string[], text: string | null | undefined): { search: Filter } {
  return { search: [text && likeParam(text), containsAny(columns, 'search')] }
}

/** Any other status asks for both kinds of rows. */
export function cancelStatus(column: string, status: unknown): { isCancelled: Filter } {
  return { isCancelled: [status === 'active' ? 0 : status === 'cancelled' ? 1 : null, `${column} = @isCancelled`] }
}

/** Reads a list whose text depends on its filters, and so is not worth keeping as a `statement`. */
export function readList<Row extends object>(sql: string, values: object = {}): Row[] {
  return getDatabase().prepare<object, Row>(sql).all(values)
}

/** `countRows('sales WHERE payment_type = @type', values)` */
export function countRows(tableAndCondition: string, values: object): number {
  return readList<{ total: number }>(`SELECT COUNT(*) AS total FROM ${tableAndCondition}`, values)[0]!.total
}

/** Follows a column; the parameter is a list of values as JSON. */
export const IS_ASKED = 'IN (SELECT value FROM json_each(?))'

export const WHOLE_LIST: ListPart = { offset: 0, limit: -1, isOldestFirst: false }

/** A first page with room left holds everything, so that a search needn't be made twice. */
export function pageOf<Row>(rows: Row[], part: ListPart, countAll: () => number): ListPage<Row> {
  const isAll = part.offset === 0 && rows.length < part.limit
  return { rows, total: isAll ? rows.length : countAll() }
}

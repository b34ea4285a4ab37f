import type { ListPage, ListPart } from '../../shared/api/contract'
import { getDatabase } from './db'

/** A filter's value and the condition that holds it under the filter's name: `type: [type, 'account_type = @type']`. */
export type Filter = [value: unknown, condition: string]

/** What follows a list's own condition, and its values. A filter without a value asks for nothing. */
export function filterList(filters: Record<string, Filter>): { conditions: string; values: Record<string, unknown> } {
  const given = Object.entries(filters).filter(([, [value]]) => value !== undefined && value !== null && value !== '')
  return {
    conditions: given.map(([, [, condition]]) => ` AND ${condition}`).join(''),
    values: Object.fromEntries(given.map(([name, [value]]) => [name, value])),
  }
}

/** Reads a list whose text depends on its filters, and so is not worth keeping as a `statement`. */
export function readList<Row extends object>(sql: string, values: object = {}): Row[] {
  return getDatabase().prepare<object, Row>(sql).all(values)
}

export const WHOLE_LIST: ListPart = { offset: 0, limit: -1, isOldestFirst: false }

/** A first page with room left holds everything, so that a search needn't be made twice. */
export function pageOf<Row>(rows: Row[], part: ListPart, countAll: () => number): ListPage<Row> {
  const isAll = part.offset === 0 && rows.length < part.limit
  return { rows, total: isAll ? rows.length : countAll() }
}

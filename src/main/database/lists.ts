import { setImmediate as nextTurn } from 'node:timers/promises'
import type { Database } from 'better-sqlite3'
import { getDatabase, openReader } from './db'

const ROWS_PER_TURN = 2_000

/** A filter's value and the condition that holds it under the filter's name: `type: [type, 'account_type = @type']`. */
type Filter = [value: unknown, condition: string]

/** What follows a list's own condition, and its values. A filter without a value asks for nothing. */
export function filterList(filters: Record<string, Filter>): { conditions: string; values: Record<string, unknown> } {
  const given = Object.entries(filters).filter(([, [value]]) => value !== undefined && value !== null && value !== '')
  return {
    conditions: given.map(([, [, condition]]) => ` AND ${condition}`).join(''),
    values: Object.fromEntries(given.map(([name, [value]]) => [name, value])),
  }
}

/**
 * Reads a list of any length. The driver's own records are slow to build and to send; copies of one record of the
 * right form take half the time.
 */
export function readList<Row extends object>(sql: string, values: object = {}): Row[] {
  return [...readRecords<Row>(getDatabase(), sql, values)]
}

/**
 * The same for a list that nobody sees grow, such as an export: the core goes on answering between its rows, and what
 * is entered meanwhile is left out.
 */
export async function readInTurns<Row extends object, Result>(
  sql: string,
  values: object,
  convert: (row: Row) => Result,
): Promise<Result[]> {
  const reader = openReader()
  try {
    const results: Result[] = []
    for (const record of readRecords<Row>(reader, sql, values)) {
      results.push(convert(record))
      if (results.length % ROWS_PER_TURN === 0) await nextTurn()
    }
    return results
  } finally {
    reader.close()
  }
}

/** One row at a time: holding every row's cells as well would cost a third more. */
function* readRecords<Row extends object>(db: Database, sql: string, values: object): Generator<Row> {
  const query = db.prepare<object, unknown[]>(sql).raw()
  const names = query.columns().map(column => column.name)
  const emptyRecord = Object.fromEntries(names.map(name => [name, null as unknown]))
  for (const cells of query.iterate(values)) {
    const record = { ...emptyRecord }
    for (let i = 0; i < names.length; i++) record[names[i]!] = cells[i]
    yield record as Row
  }
}

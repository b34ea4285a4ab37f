import { getDatabase } from '../../src/main/database/db'
import { addDays, todayLocal } from '../../src/main/utils/dateUtils'

export const TEN_YEARS_IN_DAYS = 3_650

/** What the rows of a company are made with. */
export interface Rows {
  /** A whole number from 0 to `below` - 1; the same ones in every run, so that two runs measure the same books. */
  next(below: number): number
  /** A day of the last ten years. */
  anyDay(): string
  /** Writes a row and answers its id. `created_at` and `updated_at` are filled in; all rows name the same columns. */
  into(table: string): (row: Record<string, unknown>) => number
}

export function rowMaker(): Rows {
  const today = todayLocal()
  const days = Array.from({ length: TEN_YEARS_IN_DAYS }, (_, ago) => addDays(today, -ago))
  let state = 20
  const next = (below: number) => {
    state = (state * 48_271) % 2_147_483_647
    return state % below
  }
  return { next, anyDay: () => days[next(days.length)]!, into }
}

function into(table: string): (row: Record<string, unknown>) => number {
  let insert: ReturnType<typeof prepareInsert> | undefined
  return row => {
    insert ??= prepareInsert(table, Object.keys(row))
    return Number(insert.run(row).lastInsertRowid)
  }
}

function prepareInsert(table: string, columns: string[]) {
  const db = getDatabase()
  const stamps = (db.pragma(`table_info(${table})`) as { name: string }[])
    .map(({ name }) => name)
    .filter(name => ['created_at', 'updated_at'].includes(name) && !columns.includes(name))
  const values = [...columns.map(name => `@${name}`), ...stamps.map(() => `'${new Date().toISOString()}'`)]
  return db.prepare<object>(
    `INSERT INTO ${table} (${[...columns, ...stamps].join(', ')}) VALUES (${values.join(', ')})`,
  )
}

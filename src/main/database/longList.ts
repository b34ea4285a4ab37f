import { getDatabase } from './db'

/**
 * Reads a list that may have hundreds of thousands of rows. The driver's own records are slow to build and to send;
 * copies of one record of the right form take half the time.
 */
export function readLongList<Row extends object>(sql: string, values: object = {}): Row[] {
  const query = getDatabase().prepare<object, unknown[]>(sql).raw()
  const names = query.columns().map(column => column.name)
  const emptyRecord = Object.fromEntries(names.map(name => [name, null as unknown]))
  const records: Row[] = []
  // One row at a time: holding every row's cells as well would cost a third more.
  for (const cells of query.iterate(values)) {
    const record = { ...emptyRecord }
    for (let i = 0; i < names.length; i++) record[names[i]!] = cells[i]
    records.push(record as Row)
  }
  return records
}

import type Database from 'better-sqlite3'
import { getDatabase, statement } from '../database/db'

/** Watches every write to the data file: counts those that stay, and lets one of them fail. */

export const DISK_FULL = 'The disk is full'

const watched = new WeakSet<Database.Database>()
let writesLeft = Number.POSITIVE_INFINITY

/** The disk is full for a moment after so many of the records that `work` writes. Answers whether it came to that. */
export async function withDiskFullAfter(writes: number, work: () => Promise<unknown>): Promise<boolean> {
  writesLeft = writes
  try {
    await work()
    return isDiskFull()
  } finally {
    writesLeft = Number.POSITIVE_INFINITY
  }
}

/** Whether a write of the running `work` has met the full disk. */
export function isDiskFull(): boolean {
  return writesLeft < 0
}

/** The count lies in a table, so a rollback takes it back together with the writes. */
export function keptWrites(): number {
  const database = getDatabase()
  if (!watched.has(database)) watch(database)
  return statement<{ count: number }>('SELECT count FROM kept_writes').get()!.count
}

function watch(database: Database.Database): void {
  database.function('one_write', () => {
    if (writesLeft-- === 0) throw new Error(DISK_FULL)
    return 1
  })
  database.exec('CREATE TEMP TABLE kept_writes AS SELECT 0 AS count')
  const tables = database.prepare(`SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite%'`)
  for (const table of tables.pluck().all()) {
    for (const write of ['INSERT', 'UPDATE', 'DELETE']) {
      database.exec(`
        CREATE TEMP TRIGGER ${write}_${table} BEFORE ${write} ON main.${table}
        BEGIN UPDATE kept_writes SET count = count + one_write(); END`)
    }
  }
  watched.add(database)
}

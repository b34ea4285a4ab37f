import fs from 'node:fs'
import os from 'node:os'
import Database from 'better-sqlite3'
import { CHECK_CACHE } from './integrity'
import { queryFile } from './queryFile'

/**
 * SQLite's quick check, shared among threads table by table. Asked for one table, SQLite leaves out what concerns the
 * file as a whole: that each page belongs to exactly one table, index or the list of free pages, and that the header's
 * two fields for shrinking the file agree. That is made up for here.
 */

const THREADS = Math.min(os.availableParallelism(), 6)
/** With fewer threads or a smaller file, counting the pages costs what the sharing wins. */
const WORTH_IT = { threads: 4, bytes: 200_000_000 }
/** SQLite keeps its locks at this place of a file and leaves the page there unused. */
const LOCK_OFFSET = 2 ** 30
const HEADER = { pageSize: 16, firstFreeTrunk: 32, autoVacuum: 52, incrementalVacuum: 64, length: 100 }

/** The pages of a sound table and its indexes, else null. With `sqlite_schema`, the list of free pages is checked. */
const CHECK_TABLE = `
  SELECT CASE WHEN (SELECT quick_check FROM pragma_quick_check(:table)) = 'ok' THEN (
    SELECT json_group_array(pageno)
    FROM (SELECT :table AS name UNION SELECT name FROM pragma_index_list(:table)) CROSS JOIN dbstat USING (name)
  ) END AS pages`

export function isWorthSharing(file: string): boolean {
  return THREADS >= WORTH_IT.threads && sizeOf(file) >= WORTH_IT.bytes
}

/**
 * True only for a file that `quickCheck` would pass. False says nothing: `quickCheck` has to decide, and to name the
 * damage. The file must not be open: closing another handle on it would drop SQLite's locks.
 */
export async function passesParallelCheck(file: string): Promise<boolean> {
  let db: Database.Database | undefined
  try {
    // The free pages are read from the file itself, so no journal may hold newer ones.
    if (sizeOf(`${file}-wal`) > 0 || sizeOf(`${file}-journal`) > 0) return false
    const unusedPages = readUnusedPages(file)
    db = new Database(file, { fileMustExist: true })
    const usedPages = await checkTables(file, shareTables(db))
    return isEachPageThereOnce([...usedPages, unusedPages], db.pragma('page_count', { simple: true }) as number)
  } catch {
    return false
  } finally {
    db?.close()
  }
}

/** The largest table first, each to the thread that has the least to do so far. */
function shareTables(db: Database.Database): string[][] {
  const names = db.prepare<[], string>("SELECT name FROM pragma_table_list WHERE schema = 'main' AND type != 'view'")
  const tables = names
    .pluck()
    .all()
    .map(name => ({ name, entries: estimateEntries(db, name) }))
  const shares = Array.from({ length: THREADS }, () => ({ names: [] as string[], entries: 0 }))
  for (const { name, entries } of tables.sort((a, b) => b.entries - a.entries)) {
    const lightest = shares.reduce((a, b) => (b.entries < a.entries ? b : a))
    lightest.names.push(name)
    lightest.entries += entries
  }
  return shares.map(share => share.names)
}

function estimateEntries(db: Database.Database, table: string): number {
  const sql = `SELECT ifnull(max(rowid), 0) * (SELECT count(*) + 1 FROM pragma_index_list(?)) FROM "${table.replaceAll('"', '""')}"`
  return db.prepare(sql).pluck().get(table) as number
}

/** Answers the pages of each table. Also after a failure it waits for all threads: the file may be replaced next. */
async function checkTables(file: string, shares: string[][]): Promise<number[][]> {
  const threads = shares.map(tables =>
    queryFile(
      file,
      ['PRAGMA ignore_check_constraints = ON'],
      [`PRAGMA ${CHECK_CACHE}`],
      ...tables.map(table => [CHECK_TABLE, { table }] as [string, object]),
    ),
  )
  await Promise.allSettled(threads)
  const rows = (await Promise.all(threads)).flat(2) as { pages: string | null }[]
  return rows.map(({ pages }) => {
    if (pages === null) throw new Error('A table is damaged')
    return JSON.parse(pages)
  })
}

/** The free pages are a chain of trunks, each with the next trunk's number, a count, and that many other free pages. */
function readUnusedPages(file: string): number[] {
  const handle = fs.openSync(file, 'r')
  const read = (position: number, length: number) => {
    const bytes = Buffer.alloc(length)
    fs.readSync(handle, bytes, 0, length, position)
    return bytes
  }
  try {
    const header = read(0, HEADER.length)
    if (header.readUInt32BE(HEADER.autoVacuum) || header.readUInt32BE(HEADER.incrementalVacuum)) {
      throw new Error('Not a file as this program writes them')
    }
    const pageSize = header.readUInt16BE(HEADER.pageSize)
    const pages = new Set(sizeOf(file) > LOCK_OFFSET ? [LOCK_OFFSET / pageSize + 1] : [])
    const add = (page: number) => {
      if (pages.has(page)) throw new Error('A page is free twice')
      pages.add(page)
    }
    for (let next = header.readUInt32BE(HEADER.firstFreeTrunk); next !== 0; ) {
      add(next)
      const trunk = read((next - 1) * pageSize, pageSize)
      for (let index = 0; index < trunk.readUInt32BE(4); index++) add(trunk.readUInt32BE(8 + 4 * index))
      next = trunk.readUInt32BE(0)
    }
    return [...pages]
  } finally {
    fs.closeSync(handle)
  }
}

function sizeOf(file: string): number {
  return fs.statSync(file, { throwIfNoEntry: false })?.size ?? 0
}

function isEachPageThereOnce(lists: number[][], pageCount: number): boolean {
  const pages = Uint32Array.from(lists.flat()).sort()
  return pages.length === pageCount && pages.every((page, index) => page === index + 1)
}

/*
 * Runs the chosen areas, or the whole list, against the built program in a temporary data folder.
 * The company is written first, while no program has the file open; then the program is started as
 * a child process, and its page, a plain database connection and the stopwatch are handed to one
 * area after another. The folder is removed at the end, also after a failure.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import Database from 'better-sqlite3'
import { connect } from '../../src/desktop/testing'
import { DB_FILE_NAME } from '../../src/main/database/db'
import type { BenchArea } from './area'
import { provideCompany } from './company'
import { HOME_FIGURES, Stopwatch } from './stopwatch'

/** The files of `areas/`, in the order in which their rows are made and they are measured. */
const AREAS = [
  'cari', // one line for each area
  'kasa',
  'cek',
  'trade',
  'restoran',
  'maliyet',
  'stok',
  'turizm',
  'emlak',
  'rapor',
  'lan',
  'settings',
]

const chosen = process.argv.length > 2 ? process.argv.slice(2) : AREAS
const unknown = chosen.find(name => !AREAS.includes(name))
if (unknown) {
  console.error(`There is no area "${unknown}". Choose from: ${AREAS.join(', ')}`)
  process.exit(1)
}
const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-bench-'))
try {
  const areas = await withWhatTheyNeed(chosen)
  provideCompany(folder, areas)
  // Areas that were loaded only because another needs them have their rows filled but are not
  // measured.
  await measure(areas.filter(([name]) => chosen.includes(name)))
} finally {
  fs.rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
}
process.exit()

async function withWhatTheyNeed(names: string[]): Promise<[string, BenchArea][]> {
  const areas = new Map<string, BenchArea>()
  const wanted = new Set(names)
  // A Set's loop also visits names added while it runs, so needs of needs are loaded too. A name
  // already in it is not added again, so areas that need each other do not loop forever.
  for (const name of wanted) {
    const area: BenchArea = (await import(`./areas/${name}.ts`)).default
    areas.set(name, area)
    for (const needed of area.needs ?? []) wanted.add(needed)
  }
  return [...areas].sort(([a], [b]) => AREAS.indexOf(a) - AREAS.indexOf(b))
}

async function measure(areas: [string, BenchArea][]): Promise<void> {
  const startedAt = performance.now()
  // The probe calls gc(), which exists only with --expose-gc, and answers over the message channel
  // that fork opens.
  const core = fork('dist/main/main.js', {
    execArgv: ['--expose-gc', '--import', './scripts/bench/heldProbe.mjs'],
    env: { ...process.env, VELMO_E2E_USER_DATA: folder, VELMO_AUTOMATION: '1' },
  })
  // Listened for from the start, so that an early exit is not missed. The wait for it below keeps
  // the folder from being removed under a running program.
  const ended = once(core, 'exit')
  let sql: Database.Database | undefined
  try {
    const { ui } = await connect(folder)
    // A locator would soon look only twice a second.
    await ui.evaluate(async figures => {
      while (!document.querySelector(figures)) await new Promise(requestAnimationFrame)
    }, HOME_FIGURES)
    const startMs = performance.now() - startedAt
    sql = openPlainSide()
    const bench = new Stopwatch(core, ui, sql, folder)
    bench.printHeading('start')
    bench.print('open the program', { ms: startMs })
    for (const [name, area] of areas) {
      bench.printHeading(name)
      await area.measure(bench)
    }
  } finally {
    sql?.close()
    core.kill()
    await ended
  }
}

/** Set up as the program's connections are: an entry counts as saved only once it is on the disk. */
function openPlainSide(): Database.Database {
  const sql = new Database(path.join(folder, DB_FILE_NAME))
  sql.pragma('synchronous = FULL')
  // A negative size counts in KiB: 64 MiB.
  sql.pragma('cache_size = -65536')
  sql.pragma('mmap_size = 2000000000')
  return sql
}

/*
 * Provides the database file for a run, copying a kept one where it can. A kept file is found by a
 * fingerprint of the day and the sources. If the one for the areas is missing, the base company is
 * provided first, itself kept or made, and the areas fill on top of it.
 */
import { createHash } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { setDataFolder, setLogFolder } from '../../src/desktop/paths'
import { closeDatabaseForGood, getDatabasePath, inTransaction } from '../../src/main/database/db'
import { todayLocal } from '../../src/main/utils/dateUtils'
import type { BenchArea } from './area'
import { fillBaseCompany } from './baseCompany'
import { type Rows, rowMaker } from './rows'

const KEPT_FOLDER = 'node_modules/.cache/bench'
const BASE_SOURCES = ['scripts/bench/baseCompany.ts', 'scripts/bench/rows.ts', 'src/main/database']

/** Puts the base company, with the rows of these areas, into an empty data folder. */
export function provideCompany(folder: string, areas: [name: string, area: BenchArea][]): void {
  setDataFolder(folder)
  setLogFolder(path.join(folder, 'logs'))
  const provideBase = () => keptOrMade('base', BASE_SOURCES, () => fillWith([fillBaseCompany]))
  const filling = areas.filter(([, { fill }]) => fill)
  if (filling.length === 0) {
    provideBase()
    return
  }
  const names = filling.map(([name]) => name)
  // An area may be a file, a folder of helpers, or both; filesIn answers nothing for a path that
  // does not exist.
  const sources = names.flatMap(name => [`scripts/bench/areas/${name}.ts`, `scripts/bench/areas/${name}`])
  keptOrMade(names.join('+'), [...BASE_SOURCES, ...sources], () => {
    provideBase()
    fillWith(filling.map(([, { fill }]) => fill!))
  })
}

/** A company is kept until one of its sources changes, or the day: its dates count back from today. */
function keptOrMade(name: string, sources: string[], make: () => void): void {
  const folder = path.join(KEPT_FOLDER, name)
  const kept = path.join(folder, fingerprint(sources))
  if (fs.existsSync(kept)) {
    fs.copyFileSync(kept, getDatabasePath())
    return
  }
  console.log(`Making ten years of data: ${name} …`)
  // Has to leave the database closed, as fillWith does, because its file is copied next.
  make()
  fs.rmSync(folder, { recursive: true, force: true })
  fs.mkdirSync(folder, { recursive: true })
  // Copied under a name of this process and then renamed, so that an interrupted copy is never
  // taken for a kept company.
  fs.copyFileSync(getDatabasePath(), `${kept}.${process.pid}`)
  fs.renameSync(`${kept}.${process.pid}`, kept)
}

function fillWith(fills: ((rows: Rows) => void)[]): void {
  // Each fill gets its own transaction and a new row maker, so its number sequence starts afresh
  // whatever was filled before it.
  for (const fill of fills) inTransaction(() => fill(rowMaker()))
  closeDatabaseForGood()
}

function fingerprint(sources: string[]): string {
  const hash = createHash('sha256').update(todayLocal())
  for (const file of sources.flatMap(filesIn)) hash.update(fs.readFileSync(file))
  return hash.digest('hex').slice(0, 16)
}

function filesIn(source: string): string[] {
  const found = fs.statSync(source, { throwIfNoEntry: false })
  if (!found?.isDirectory()) return found ? [source] : []
  return fs.readdirSync(source).flatMap(name => filesIn(path.join(source, name)))
}

import fs from 'node:fs'
import path from 'node:path'
import { mock } from 'node:test'
import fc from 'fast-check'
import { setDataFolder, setLogFolder } from '../../desktop/paths'
import { sumOf } from '../../shared/arithmetic'
import { SHARED_LEDGERS } from './area'
import { AREAS } from './areas'
import { anyStepOf, savedSoFar, takeStep } from './books'
import { figureOf } from './choices'

// Books without pause until it is killed, mostly in one area, and says after each step at once what is saved by then.

export interface Announcement {
  saved: number[]
  /** How many rows the steps of that area have posted into the shared ledgers. */
  posted: number
}

const [folder, name, now] = process.argv.slice(2) as [string, string, string]
setDataFolder(folder)
setLogFolder(path.join(folder, 'logs'))
mock.timers.enable({ apis: ['Date'], now: Number(now) })

const anyStep = fc.oneof(
  { weight: 3, arbitrary: anyStepOf({ [name]: AREAS[name]! }) },
  { weight: 1, arbitrary: anyStepOf(AREAS) },
)
const countRows = () => sumOf(SHARED_LEDGERS, ledger => figureOf(`SELECT COUNT(*) FROM ${ledger}`))
let posted = 0

for (;;) {
  for (const step of fc.sample(anyStep, 1_000)) {
    const rowsBefore = countRows()
    await takeStep(AREAS, step)
    if (step.area === name) posted += countRows() - rowsBefore
    // Not through a stream: what waits in one would be lost with the process.
    fs.writeSync(1, `${JSON.stringify({ saved: savedSoFar(), posted } satisfies Announcement)}\n`)
  }
}

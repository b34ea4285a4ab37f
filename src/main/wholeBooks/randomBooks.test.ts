import fs from 'node:fs'
import fc from 'fast-check'
import { afterEach, expect, it, vi } from 'vitest'
import { closeDatabase, getDatabasePath } from '../database/db'
import { useTestDatabase } from '../testing/testDatabase'
import { type Area, SHARED_LEDGERS } from './area'
import { AREAS } from './areas'
import { anyStepOf, auditBooks, checkBooks, prepareBooks, takeEverythingBack, takeStep, type UserStep } from './books'
import { dataFile } from './dataFile'
import { withDiskFullAfter } from './disk'
import { claimsOn, ownedRows, owners } from './owners'
import { prepareRegularCustomer } from './regularCustomer'
import { passTime, surroundings } from './surroundings'

// `VELMO_BOOKS_RUNS=5000 npm test -- randomBooks -t cek` searches longer in one area. VELMO_BOOKS_STEPS lengthens the
// sequences, and VELMO_BOOKS_SEED repeats a search that has failed.
const numRuns = Number(process.env.VELMO_BOOKS_RUNS ?? 15)
const maxLength = Number(process.env.VELMO_BOOKS_STEPS ?? 120)
const seed = process.env.VELMO_BOOKS_SEED ? Number(process.env.VELMO_BOOKS_SEED) : undefined
const STEPS_BETWEEN_AUDITS = 100
const LONG = { timeout: 3_600_000 }
/** A fault that was found is told after it, however short its story could still become. */
const SHORTENING_S = 120
const EVERYTHING: Record<string, Area> = { ...AREAS, owners, surroundings, dataFile }

/** Which steps are drawn, each group with its weight. */
type Mix = [weight: number, areas: Record<string, Area>][]

// A backup and a restore cost as much as a hundred other steps.
const ALL_AT_ONCE: Mix = [
  [88, AREAS],
  [4, { owners }],
  [6, { surroundings }],
  [2, { dataFile }],
]

useTestDatabase()
afterEach(() => vi.useRealTimers())

// Among the steps of all areas, few would meet on one record. So each area also has a run that is mostly its own.
it.each(Object.keys(AREAS))('keeps the books right through anything that users do in %s', LONG, async name => {
  await prepareFirstDay()
  await tryRandomBooks(mostly(name))
})

it('keeps the books right through anything that users do in all areas at once', LONG, async () => {
  await prepareFirstDay()
  await prepareRegularCustomer()
  await tryRandomBooks(ALL_AT_ONCE)
})

// A step that is always refused proves nothing, nor does an owner that never has a row. A short search may miss the
// end of a long chain, so this one has fixed seeds.
it('reaches every step, and a row of every owner', LONG, async () => {
  await prepareFirstDay()
  const startAnew = keepFirstDay()
  const steps = new Set(
    Object.entries(EVERYTHING).flatMap(([area, { steps }]) => Object.keys(steps).map(name => `${area}.${name}`)),
  )
  const claims = new Set(SHARED_LEDGERS.flatMap(claimsOn))
  const mixes = [...Object.keys(AREAS).map(mostly), ALL_AT_ONCE]

  for (let seed = 0; seed < 100 && steps.size + claims.size > 0; seed++) {
    await startAnew()
    for (const step of fc.sample(fc.noBias(anyStepIn(mixes[seed % mixes.length]!)), { seed, numRuns: 400 })) {
      const name = `${step.area}.${step.do}`
      if (step.area === 'dataFile' && !steps.has(name)) continue
      if (await takeInTime(step)) steps.delete(name)
      const firstRows = SHARED_LEDGERS.flatMap(ownedRows).filter(({ claim }) => claims.delete(claim))
      if (firstRows.length > 0) await auditBooks()
    }
    await auditBooks()
  }
  expect([...steps, ...claims]).toEqual([])
})

function mostly(name: string): Mix {
  const own = { [name]: AREAS[name]! }
  const others = Object.fromEntries((AREAS[name]!.mixesWith ?? []).map(other => [other, AREAS[other]!]))
  return [
    [60, own],
    [30, { ...others, ...own }],
    [4, { owners }],
    [6, { surroundings }],
  ]
}

function anyStepIn(mix: Mix): fc.Arbitrary<UserStep> {
  return fc.oneof(...mix.map(([weight, areas]) => ({ weight, arbitrary: anyStepOf(areas) })))
}

async function tryRandomBooks(mix: Mix): Promise<void> {
  const areas = Object.assign({}, ...mix.map(([, areas]) => areas))
  const writesUntilDiskIsFull = fc.option(fc.nat({ max: 12 }), { nil: Number.POSITIVE_INFINITY })
  // Without the bias most sequences would be too short to lead anywhere.
  const sequence = fc.noBias(
    fc.array(fc.tuple(anyStepIn(mix), writesUntilDiskIsFull), { minLength: 1, maxLength, size: 'max' }),
  )
  const startAnew = keepFirstDay()
  const liveThrough = async (steps: [UserStep, number][]) => {
    await startAnew()
    for (const [index, [step, writes]] of steps.entries()) {
      // Half of a request must never stay. The user makes room and tries again.
      if (await withDiskFullAfter(writes, () => takeInTime(step))) await takeInTime(step)
      await ((index + 1) % STEPS_BETWEEN_AUDITS === 0 ? auditBooks() : checkBooks(areas))
    }
    await auditBooks()
    await takeEverythingBack()
    await auditBooks()
  }

  // The steps move the clock, but not this one.
  let tellAt = Number.POSITIVE_INFINITY
  await fc.assert(
    fc.asyncProperty(sequence, async steps => {
      // A story that passes ends the search for a shorter one.
      if (process.uptime() > tellAt) return
      try {
        await liveThrough(steps)
      } catch (fault) {
        tellAt = Math.min(tellAt, process.uptime() + SHORTENING_S)
        throw fault
      }
    }),
    { numRuns, seed },
  )
}

function takeInTime(step: UserStep): Promise<boolean> {
  passTime(1)
  return takeStep(EVERYTHING, step)
}

async function prepareFirstDay(): Promise<void> {
  await surroundings.prepare?.()
  await prepareBooks()
}

/** Answers the function that puts the books back as they are now. */
function keepFirstDay(): () => Promise<void> {
  closeDatabase()
  const prepared = fs.readFileSync(getDatabasePath())
  return async () => {
    closeDatabase()
    fs.writeFileSync(getDatabasePath(), prepared)
    await dataFile.prepare?.()
    await surroundings.prepare?.()
  }
}

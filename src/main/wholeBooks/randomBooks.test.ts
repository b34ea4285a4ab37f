import fs from 'node:fs'
import fc from 'fast-check'
import { afterEach, expect, it, vi } from 'vitest'
import { closeDatabase, getDatabase, getDatabasePath } from '../database/db'
import { useTestDatabase } from '../testing/testDatabase'
import type { Area } from './area'
import { AREAS } from './areas'
import { anyStepOf, checkBooks, checkLinks, prepareBooks, takeEverythingBack, takeStep } from './books'
import { withDiskFullAfter } from './disk'
import { passTime, surroundings } from './surroundings'

// `VELMO_BOOKS_RUNS=5000 npm test -- randomBooks -t cek` searches longer in one area.
const numRuns = Number(process.env.VELMO_BOOKS_RUNS ?? 15)
const LONG = { timeout: 3_600_000 }

useTestDatabase()
afterEach(() => vi.useRealTimers())

// Among the steps of all areas, few would meet on one record. So each area also has a run that is mostly its own.
it.each(Object.keys(AREAS))('keeps the books right through anything that users do in %s', LONG, async name => {
  const own = AREAS[name]!
  const others = Object.fromEntries((own.mixesWith ?? []).map(other => [other, AREAS[other]!]))
  await tryRandomBooks({ [name]: own }, others)
})

it('keeps the books right through anything that users do in all areas at once', LONG, () => tryRandomBooks(AREAS, {}))

async function tryRandomBooks(often: Record<string, Area>, others: Record<string, Area>): Promise<void> {
  const areas = { ...others, ...often, surroundings }
  const anyStep = fc.oneof({ weight: 2, arbitrary: anyStepOf(often) }, { weight: 1, arbitrary: anyStepOf(areas) })
  const writesUntilDiskIsFull = fc.option(fc.nat({ max: 12 }), { nil: Number.POSITIVE_INFINITY })
  // Without the bias most sequences would be too short to lead anywhere.
  const sequence = fc.noBias(
    fc.array(fc.tuple(anyStep, writesUntilDiskIsFull), { minLength: 1, maxLength: 120, size: 'max' }),
  )
  const startAnew = await prepareFirstDay()
  const accepted = new Set<string>()

  await fc.assert(
    fc.asyncProperty(sequence, async steps => {
      await startAnew()
      for (const [step, writes] of steps) {
        const take = async () => {
          passTime(1)
          if (await takeStep(areas, step)) accepted.add(`${step.area}.${step.do}`)
        }
        // Half of a request must never stay. The user makes room and tries again.
        if (await withDiskFullAfter(writes, take)) await take()
        await checkBooks(areas)
      }
      await checkBooks()
      await takeEverythingBack()
      await checkBooks()
      checkLinks()
    }),
    { numRuns },
  )

  // A step that is always refused proves nothing. Short searches may miss the end of a long chain.
  const names = stepNames(often)
  const alwaysRefused = names.filter(name => !accepted.has(name))
  expect(alwaysRefused.length, `${alwaysRefused}`).toBeLessThanOrEqual(numRuns < 100 ? names.length / 2 : 0)
}

/** Answers the function that puts the prepared books back in place. */
async function prepareFirstDay(): Promise<() => Promise<void>> {
  await surroundings.prepare?.()
  await prepareBooks()
  closeDatabase()
  const prepared = fs.readFileSync(getDatabasePath())
  return async () => {
    closeDatabase()
    fs.writeFileSync(getDatabasePath(), prepared)
    // No power fails here, and waiting for the disk would take most of the time.
    getDatabase().pragma('synchronous = OFF')
    await surroundings.prepare?.()
  }
}

function stepNames(areas: Record<string, Area>): string[] {
  return Object.entries(areas).flatMap(([area, { steps }]) => Object.keys(steps).map(name => `${area}.${name}`))
}

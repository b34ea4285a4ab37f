/*
 * Lets a second process book in the same data folder, kills it at a random moment, and audits here
 * what it left behind. The database is closed before each round, and the child gets this process's
 * time.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { fileURLToPath } from 'node:url'
import { afterEach, expect, it, vi } from 'vitest'
import { dataFolder } from '../../desktop/paths'
import { closeDatabase } from '../database/db'
import { useTestDatabase } from '../testing/testDatabase'
import { AREAS } from './areas'
import type { Announcement } from './bookingProcess'
import { auditBooks, prepareBooks, savedSoFar } from './books'
import { passTime, surroundings } from './surroundings'

useTestDatabase()
afterEach(() => vi.useRealTimers())

const bookingProcess = fileURLToPath(new URL('./bookingProcess.ts', import.meta.url))
const names = Object.keys(AREAS)
// One for each area; `VELMO_CRASHES=200 npm test -- crash` tries more moments.
const crashes = Number(process.env.VELMO_CRASHES ?? names.length)
const ROWS_BEFORE_KILL = 5

it('keeps every saved record and half of none when the program is killed', { timeout: 600_000 }, async ({ signal }) => {
  await surroundings.prepare?.()
  await prepareBooks()
  for (let crash = 0; crash < crashes; crash++) {
    closeDatabase()
    passTime(24 * 3600)
    const { saved } = await bookUntilKilled(names[crash % names.length]!, signal)
    const found = savedSoFar()
    // No count may be below the last one announced. More is fine, as the kill can fall between
    // saving and announcing: 5 for an announced 4 passes, 3 fails.
    expect(found.map((count, index) => Math.max(count, saved[index]!))).toEqual(found)
    await auditBooks()
  }
})

/** Answers what the process had last said. It is killed at some moment after the area has posted its first rows. */
async function bookUntilKilled(area: string, signal: AbortSignal): Promise<Announcement> {
  const child = spawn(process.execPath, ['--import', 'tsx', bookingProcess, dataFolder(), area, `${Date.now()}`], {
    stdio: ['ignore', 'pipe', 'inherit'],
    signal,
  })
  let output = ''
  // The piece after the last line break is empty or unfinished, so the one before it is the last
  // whole message; before any message this gives null.
  const lastWord = (): Announcement | null => JSON.parse(output.split('\n').at(-2) ?? 'null')
  const hasPosted = () => (lastWord()?.posted ?? 0) >= ROWS_BEFORE_KILL
  child.stdout.on('data', chunk => {
    // Comparing before and after the chunk starts the timer only once.
    const hadPosted = hasPosted()
    output += chunk
    if (hasPosted() && !hadPosted) setTimeout(() => child.kill('SIGKILL'), Math.random() * 100)
  })
  // `close` comes after the output has ended, so no announcement is missed.
  const [, endedBy] = await once(child, 'close')
  expect(endedBy, 'the process has failed before it was killed').toBe('SIGKILL')
  return lastWord()!
}

import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { fileURLToPath } from 'node:url'
import { expect, it } from 'vitest'
import { dataFolder } from '../../desktop/paths'
import { closeDatabase } from '../database/db'
import { useTestDatabase } from '../testing/testDatabase'
import { checkBooks, checkLinks, prepareBooks, savedSoFar } from './books'

useTestDatabase()

const bookingProcess = fileURLToPath(new URL('./bookingProcess.ts', import.meta.url))
// `VELMO_CRASHES=200 npm test -- crash` tries more moments.
const crashes = Number(process.env.VELMO_CRASHES ?? 5)

it('keeps every saved record and half of none when the program is killed', { timeout: 600_000 }, async () => {
  await prepareBooks()
  for (let crash = 0; crash < crashes; crash++) {
    closeDatabase()
    const announced = await bookUntilKilled(Math.random() * 150)
    const found = savedSoFar()
    expect(found.map((count, index) => Math.max(count, announced[index]!))).toEqual(found)
    await checkBooks()
    checkLinks()
  }
})

/** Answers what the process had last said to be saved. It is killed so many milliseconds after its first word. */
async function bookUntilKilled(lifeMs: number): Promise<number[]> {
  const child = spawn(process.execPath, ['--import', 'tsx', bookingProcess, dataFolder()], {
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  let output = ''
  child.stdout.on('data', chunk => {
    if (!output) setTimeout(() => child.kill('SIGKILL'), lifeMs)
    output += chunk
  })
  const [, signal] = await once(child, 'close')
  expect(signal, 'the process has failed before it was killed').toBe('SIGKILL')
  return JSON.parse(output.split('\n').at(-2)!)
}

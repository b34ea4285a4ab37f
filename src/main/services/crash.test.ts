import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { fileURLToPath } from 'node:url'
import { expect, it } from 'vitest'
import { dataFolder } from '../../desktop/paths'
import { closeDatabase, statement } from '../database/db'
import { checkBooks, unexplainedMovements } from '../testing/checkBooks'
import { useTestDatabase } from '../testing/testDatabase'

useTestDatabase()

const bookingProcess = fileURLToPath(new URL('../testing/bookingProcess.ts', import.meta.url))
// `VELMO_CRASHES=200 npm test -- crash` tries more moments.
const crashes = Number(process.env.VELMO_CRASHES ?? 5)

it('keeps every saved record and half of none when the program is killed', { timeout: 600_000 }, async () => {
  for (let crash = 0; crash < crashes; crash++) {
    closeDatabase()
    const announced = await bookUntilKilled(Math.random() * 150)
    const missing = announced.filter(([table, id]) => !statement(`SELECT 1 FROM ${table} WHERE id = ?`).get(id))
    expect(announced.length).toBeGreaterThan(0)
    expect(missing).toEqual([])
    checkBooks({ isOldestFirst: true })
    expect(unexplainedMovements()).toEqual([])
  }
})

/** Answers what the process had said to be saved. It is killed so many milliseconds after its first record. */
async function bookUntilKilled(lifeMs: number): Promise<[table: string, id: number][]> {
  const child = spawn(process.execPath, ['--import', 'tsx', bookingProcess, dataFolder()], {
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  let output = ''
  child.stdout.on('data', chunk => {
    if (!output) setTimeout(() => child.kill('SIGKILL'), lifeMs)
    output += chunk
  })
  await once(child, 'close')
  const lines = output.split('\n').slice(0, -1)
  return lines.map(line => {
    const [table = '', id] = line.split(' ')
    return [table, Number(id)]
  })
}

/*
 * Offers large answers to one shared `WaitingPieces` and takes the pieces back by address and
 * number, as the page would. The first test drives the patience timer with a fake clock, the
 * second changes a real file between two fetches.
 */
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterEach, expect, it, onTestFinished, vi } from 'vitest'
import { type Notice, WaitingPieces } from './pieces'

const pieces = new WaitingPieces()
const offer = (answer: unknown): Notice => JSON.parse(pieces.offer(answer))

afterEach(() => void vi.useRealTimers())

it('hands out each piece once, and keeps the rest only while the page goes on fetching', async () => {
  vi.useFakeTimers()
  const { address, count } = offer(Array.from({ length: 5_000 }, (_, id) => ({ id })))
  // One outline with the list left empty, then 5,000 rows in pieces of 2,000, 2,000 and 1,000.
  expect(count).toBe(4)
  expect(await pieces.take(`${address}0`)).not.toBeNull()
  expect(await pieces.take(`${address}0`)).toBeNull()
  // Together the two waits of 45 seconds exceed the minute of patience, so the second piece is
  // there only because each `take` starts the timer again.
  for (const number of [1, 2]) {
    vi.advanceTimersByTime(45_000)
    expect(await pieces.take(address + number)).not.toBeNull()
  }
  vi.advanceTimersByTime(61_000)
  expect(await pieces.take(`${address}3`)).toBeNull()
})

it('gives no mixture of a file that has changed while it was fetched', async () => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'pieces-'))
  // The piece that was read last lets go of the file a moment later.
  onTestFinished(() => fs.promises.rm(folder, { recursive: true, maxRetries: 5 }))
  const file = path.join(folder, 'photo')
  // More than 256 KiB, so the file makes two slices and the second is still unread when the
  // content changes.
  fs.writeFileSync(file, Buffer.alloc(300_000, 1))
  const { address } = offer(await fs.openAsBlob(file))
  expect((await pieces.take(`${address}0`))?.[0]).toBe(1)
  fs.writeFileSync(file, Buffer.alloc(400_000, 2))
  expect(await pieces.take(`${address}1`)).toBeNull()
})

import { randomBytes } from 'node:crypto'
import fs from 'node:fs'
import { open } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { copyInPortions, flushWhileWritten } from './flushing'

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-flushing-'))
afterAll(() => fs.rmSync(folder, { recursive: true, force: true }))

async function watchFlushes() {
  const handle = await open(import.meta.filename)
  await handle.close()
  const flushes = vi.spyOn(Object.getPrototypeOf(handle), 'datasync')
  onTestFinished(() => flushes.mockRestore())
  return flushes
}

test('a large file is copied whole, and flushed on the way', async () => {
  const [source, copy] = [path.join(folder, 'source'), path.join(folder, 'copy')]
  const content = randomBytes(17 * 2 ** 20)
  fs.writeFileSync(source, content)
  const flushes = await watchFlushes()
  await copyInPortions(source, copy)
  expect(fs.readFileSync(copy).equals(content)).toBe(true)
  expect(flushes.mock.calls.length).toBeGreaterThan(2)
})

test('a flush that fails on the way fails the copy, once its writer has let go of it', async () => {
  const file = path.join(folder, 'growing')
  const flushes = (await watchFlushes()).mockResolvedValueOnce(undefined).mockRejectedValueOnce(new Error('EIO'))
  let finishWriting = () => {}
  const outcome = vi.fn()
  const ended = flushWhileWritten(file, new Promise<void>(resolve => (finishWriting = resolve))).catch(outcome)
  fs.writeFileSync(file, 'first pages')
  await expect.poll(() => flushes.mock.calls.length).toBe(2)
  expect(outcome).not.toHaveBeenCalled()
  finishWriting()
  await ended
  expect(outcome.mock.calls).toEqual([[new Error('EIO')]])
})

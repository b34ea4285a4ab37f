import type fs from 'node:fs/promises'
import { expect, test } from 'vitest'
import { writeZip } from './zipFile'

/** A disk that takes at most so many bytes of each write, as a full one does with its last. */
async function archiveWritten(bytesPerWrite: number): Promise<Buffer> {
  const disk = Buffer.alloc(2_000)
  const write = async (bytes: Buffer, offset: number, length: number, position: number) => {
    const bytesWritten = Math.min(length, bytesPerWrite)
    disk.set(bytes.subarray(offset, offset + bytesWritten), position)
    return { bytesWritten }
  }
  await writeZip({ write } as unknown as fs.FileHandle, { 'a.txt': ['Ö'.repeat(50), 'z'], 'b/c.txt': ['ş'] })
  return disk
}

test('a write that stops halfway goes on where it stopped', async () => {
  expect(await archiveWritten(7)).toEqual(await archiveWritten(Number.POSITIVE_INFINITY))
})

import { createReadStream } from 'node:fs'
import { type FileHandle, open, stat } from 'node:fs/promises'
import { setTimeout as wait } from 'node:timers/promises'

/**
 * Every entry of the core waits for the disk, and so for all that is on its way there. A large file that is flushed
 * only at its end would hold up the desk and the kitchen for as long as that takes; here it goes out in small portions.
 */

const PORTION_BYTES = 8 * 2 ** 20
const FLUSH_EVERY_MS = 20

/** The copy is as private as its source. */
export async function copyInPortions(source: string, target: string): Promise<void> {
  const { mode } = await stat(source)
  await thenClose(await open(target, 'w', mode), async copy => {
    for await (const portion of createReadStream(source, { highWaterMark: PORTION_BYTES })) {
      await copy.appendFile(portion)
      await copy.datasync()
    }
  })
}

/** For a file that another thread writes. Never ends before `writing` does, so that the caller may clean up. */
export async function flushWhileWritten(file: string, writing: Promise<unknown>): Promise<void> {
  const written = writing.then(
    () => true,
    () => true,
  )
  try {
    while (!(await Promise.race([written, wait(FLUSH_EVERY_MS, false)]))) {
      // It may not be there yet. A flush that fails does count: the system reports a lost write only once.
      const growing = await open(file, 'r+').catch(() => null)
      if (growing) await thenClose(growing, () => growing.datasync())
    }
  } finally {
    await writing
  }
}

export async function flush(target: string, mode: 'r' | 'r+'): Promise<void> {
  await thenClose(await open(target, mode), handle => handle.sync())
}

async function thenClose(handle: FileHandle, work: (handle: FileHandle) => Promise<void>): Promise<void> {
  try {
    await work(handle)
  } finally {
    await handle.close()
  }
}

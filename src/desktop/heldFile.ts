import fs from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'

/**
 * On Windows nobody can rename or delete a file while a virus scanner looks at it, which happens to every new one, or
 * while another program copies it. So each of these steps is tried until the file is let go.
 */

const PATIENCE_MS = 10_000
const PAUSE_MS = 20
/** The refusals of Windows, and what the database makes of them. */
const HELD = /^(EBUSY|EPERM|EACCES|ENOTEMPTY|SQLITE_(CANTOPEN|READONLY))/

export function isHeld(error: unknown): boolean {
  const { code = '' } = error as NodeJS.ErrnoException
  return code === 'SQLITE_BUSY' || (process.platform === 'win32' && HELD.test(code))
}

export function removeFile(file: string): Promise<void> {
  return onceLetGo(() => fs.promises.rm(file, { force: true }))
}

export function removeFileSync(file: string): void {
  onceLetGoSync(() => fs.rmSync(file, { force: true }))
}

/** The first try comes at once, others are served between the next ones. */
export async function onceLetGo<Result>(
  step: () => Result | Promise<Result>,
  patienceMs = PATIENCE_MS,
): Promise<Result> {
  for (const end = performance.now() + patienceMs; ; await wait(PAUSE_MS)) {
    try {
      return await step()
    } catch (error) {
      if (!isHeld(error) || performance.now() >= end) throw error
    }
  }
}

/** For steps between which nothing may happen: the whole program stands still until the file is let go. */
export function onceLetGoSync<Result>(step: () => Result): Result {
  const clock = new Int32Array(new SharedArrayBuffer(4))
  for (const end = performance.now() + PATIENCE_MS; ; Atomics.wait(clock, 0, 0, PAUSE_MS)) {
    try {
      return step()
    } catch (error) {
      if (!isHeld(error) || performance.now() >= end) throw error
    }
  }
}

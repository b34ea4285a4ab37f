const PATIENCE_MS = 3_000
const PAUSE_MS = 20
/** The refusals of Windows, and what the database makes of them. */
const HELD = /^(EBUSY|EPERM|EACCES|SQLITE_(BUSY|CANTOPEN|READONLY))/

/**
 * On Windows a virus scanner has each new file for itself for a moment, and so has whoever copies one. Tries until the
 * file is let go, and lets nothing come between meanwhile.
 */
export function onceLetGo<Result>(step: () => Result, patienceMs = PATIENCE_MS): Result {
  const clock = new Int32Array(new SharedArrayBuffer(4))
  for (const end = Date.now() + patienceMs; ; Atomics.wait(clock, 0, 0, PAUSE_MS)) {
    try {
      return step()
    } catch (error) {
      const isHeld = process.platform === 'win32' && HELD.test((error as NodeJS.ErrnoException).code ?? '')
      if (!isHeld || Date.now() >= end) throw error
    }
  }
}

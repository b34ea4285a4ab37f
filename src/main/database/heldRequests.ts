import { setTimeout as wait } from 'node:timers/promises'

/**
 * Replacing the books takes seconds. What was saved meanwhile would be lost, and what was read would soon be wrong, so
 * the doors of the page (`ipcHelper`) and of the devices (`lan/server/router`) hold their requests until it is over.
 */

/** At the end the thread was held, and only now the system tells which devices have given up waiting. */
const LOOK_AROUND_MS = 100

const underWay = new Set<Promise<unknown>>()
let replacements = 0

export function holdRequests<T>(replace: () => Promise<T>): Promise<T> {
  const result = replace()
  const over: Promise<unknown> = result
    .catch(() => {})
    .then(() => wait(LOOK_AROUND_MS))
    .then(() => underWay.delete(over))
  underWay.add(over)
  return result
}

export function areBooksReplaced(): boolean {
  return underWay.size > 0
}

/** Resolves at once while nothing replaces the books. */
export async function whenReleased(): Promise<void> {
  while (underWay.size > 0) await Promise.all(underWay)
}

export function noteReplacement(): void {
  replacements++
}

/** For what is remembered of the books: it no longer holds when this has changed. */
export function replacementCount(): number {
  return replacements
}

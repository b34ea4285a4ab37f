import { setTimeout as wait } from 'node:timers/promises'

/**
 * Replacing the books takes seconds. What was saved meanwhile would be lost, and what was read would soon be wrong, so
 * the doors of the page (`ipcHelper`) and of the devices (`lan/server/router`) hold their requests until it is over.
 */

/** At the end the thread was held, and only now the system tells which devices have given up waiting. */
const LOOK_AROUND_MS = 100

/** Each answers whether it has gone well. */
const underWay = new Set<Promise<boolean>>()
let replacements = 0

export function holdRequests<T extends { success: boolean }>(replace: () => Promise<T>): Promise<T> {
  const result = replace()
  const over = endOf(result).finally(() => underWay.delete(over))
  underWay.add(over)
  return result
}

export function areBooksReplaced(): boolean {
  return underWay.size > 0
}

/** Resolves at once while nothing replaces the books. False when a replacement has failed, of which the user is told. */
export async function whenReleased(): Promise<boolean> {
  let hasGoneWell = true
  while (underWay.size > 0) hasGoneWell = (await Promise.all(underWay)).every(Boolean) && hasGoneWell
  return hasGoneWell
}

async function endOf(replacement: Promise<{ success: boolean }>): Promise<boolean> {
  const { success } = await replacement.catch(() => ({ success: false }))
  await wait(LOOK_AROUND_MS)
  return success
}

export function noteReplacement(): void {
  replacements++
}

/** For what is remembered of the books: it no longer holds when this has changed. */
export function replacementCount(): number {
  return replacements
}

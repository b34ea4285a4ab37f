import { holdRequests } from '../../database/heldRequests'

let last: Promise<unknown> = Promise.resolve()

/** Backups, restores and resets wait for each other. */
export function oneAtATime<T>(work: () => Promise<T>): Promise<T> {
  const result = last.then(work)
  last = result.catch(() => {})
  return result
}

/** For a restore or a reset. Unlike a backup, it also keeps all other requests waiting, from now to its end. */
export function replaceBooks<T extends { success: boolean }>(work: () => Promise<T>): Promise<T> {
  return holdRequests(() => oneAtATime(work))
}

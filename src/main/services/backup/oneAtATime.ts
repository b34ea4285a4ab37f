let last: Promise<unknown> = Promise.resolve()

/** Backups, restores and resets wait for each other. All other requests go on meanwhile. */
export function oneAtATime<T>(work: () => Promise<T>): Promise<T> {
  const result = last.then(work)
  last = result.catch(() => {})
  return result
}

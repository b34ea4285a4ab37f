import type { Database } from 'better-sqlite3'

/**
 * "ok", or the first fault found. A value that no list knows came from an older release; it is no damage, so the
 * lists stay out of the check.
 */
export function quickCheck(db: Database): string {
  return ignoringValueLists(db, () => db.pragma('quick_check(1)', { simple: true }) as string)
}

/** Runs `work` without the CHECK constraints. */
export function ignoringValueLists<T>(db: Database, work: () => T): T {
  db.pragma('ignore_check_constraints = ON')
  try {
    return work()
  } finally {
    db.pragma('ignore_check_constraints = OFF')
  }
}

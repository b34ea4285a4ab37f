import type { Database } from 'better-sqlite3'

/** The settings of a file that is not, or not yet, behind the program's connection. */

export function writeSetting(db: Database, key: string, value: string): void {
  const now = new Date().toISOString()
  db.prepare(
    `INSERT INTO app_settings (key, value, created_at, updated_at) VALUES (?, ?, ?, ?)
     ON CONFLICT (key) DO UPDATE SET value = excluded.value, updated_at = excluded.updated_at`,
  ).run(key, value, now, now)
}

export function deleteSetting(db: Database, key: string): void {
  db.prepare('DELETE FROM app_settings WHERE key = ?').run(key)
}

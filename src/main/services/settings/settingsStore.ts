import { statement } from '../../database/db'

/** The one writer of the settings table. Each setting's meaning and checks belong to the service that owns its key. */

export function getSetting(key: string): string | null {
  const row = statement<{ value: string | null }>('SELECT value FROM app_settings WHERE key = ?').get(key)
  return row?.value ?? null
}

/** For what the lock screen shows: it must open even when the data cannot be read. */
export function getSettingIfReadable(key: string): string | null {
  try {
    return getSetting(key)
  } catch {
    return null
  }
}

export function setSetting(key: string, value: string): void {
  const now = new Date().toISOString()
  statement(
    `INSERT INTO app_settings (key, value, created_at, updated_at) VALUES (?, ?, ?, ?)
     ON CONFLICT (key) DO UPDATE SET value = excluded.value, updated_at = excluded.updated_at`,
  ).run(key, value, now, now)
}

export function deleteSetting(key: string): void {
  statement('DELETE FROM app_settings WHERE key = ?').run(key)
}

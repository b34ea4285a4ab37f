import { getDatabase, statement } from '../../database/db'
import * as stored from '../../database/migrations/settings'

/** The settings table as the services see it. Each setting's meaning and checks belong to the service that owns its key. */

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
  stored.writeSetting(getDatabase(), key, value)
}

export function deleteSetting(key: string): void {
  stored.deleteSetting(getDatabase(), key)
}

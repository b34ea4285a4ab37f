import fs from 'node:fs'
import { desktop } from '../../../desktop'
import { PROGRAM_NAME, PROGRAM_VERSION } from '../../../desktop/paths'
import type { AppInfo, DatabaseStatus } from '../../../shared/api/settings'
import { getDatabase, getDatabasePath } from '../../database/db'
import { hasRow } from '../../database/rows'
import { t } from '../../i18n'
import { logFilePath } from '../../utils/logService'
import { isPasswordSet } from './appLockService'
import { getSetting, setSetting } from './settingsStore'

const SETUP_COMPLETED_KEY = 'setup_completed'
const COPIED_LOG_LINES = 50
/** A row in any of them means that the program is in use. Cash accounts don't count: a new file has one. */
const EXISTING_DATA_TABLES = [
  'cari_accounts',
  'cash_transactions',
  'products',
  'sales',
  'purchases',
  'tours',
  'checks',
  'open_tabs',
  'real_estate_properties',
]

export function getAppInfo(): AppInfo {
  return { appName: PROGRAM_NAME, version: PROGRAM_VERSION }
}

export function getDatabaseStatus(): DatabaseStatus {
  const path = getDatabasePath()
  try {
    getDatabase().prepare('SELECT 1').get()
    return { connected: true, path }
  } catch (error) {
    return { connected: false, path, message: (error as Error).message }
  }
}

export function getSchemaVersion(): number | null {
  const version = getSetting('schema_version')
  return version === null ? null : Number(version)
}

/** Files from before the setup guide carry no mark; whoever has data or a password needs no guide. */
export function getSetupCompleted(): boolean {
  const stored = getSetting(SETUP_COMPLETED_KEY)
  if (stored !== null) return stored === '1'
  const inUse = hasExistingData() || isPasswordSet().isSet
  if (inUse) setSetupCompleted(true)
  return inUse
}

export function setSetupCompleted(completed: boolean): { success: true; completed: boolean } {
  if (typeof completed !== 'boolean') throw new Error(t('appSettings.err_setup_invalid'))
  setSetting(SETUP_COMPLETED_KEY, completed ? '1' : '0')
  return { success: true, completed }
}

export async function showLogFile(): Promise<{ path: string }> {
  const path = logFilePath()
  await desktop.showInFolder(path)
  return { path }
}

/** Puts the newest lines on the clipboard, for a message to the support team. */
export async function copyRecentLog(): Promise<{ success: boolean; lines: number }> {
  const file = logFilePath()
  if (!fs.existsSync(file)) return { success: false, lines: 0 }
  const lines = fs.readFileSync(file, 'utf8').trimEnd().split('\n').slice(-COPIED_LOG_LINES)
  await desktop.copyText(lines.join('\n'))
  return { success: true, lines: lines.length }
}

function hasExistingData(): boolean {
  return EXISTING_DATA_TABLES.some(table => hasRow(table))
}

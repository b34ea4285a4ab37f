import { mkdir, readdir, stat, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { removeFile } from '../../../desktop/heldFile'
import type { ExtraCopy, ExtraFolderResult } from '../../../shared/api/backup'
import { isPlainObject } from '../../../shared/api/rules'
import { inTransaction } from '../../database/db'
import { t } from '../../i18n'
import { log } from '../../utils/logService'
import { deleteSetting, getSetting, setSetting } from '../settings/settingsStore'
import {
  AUTO_PREFIX,
  buildBackupFileName,
  copyWholeFile,
  isAutoBackupName,
  isHalfBackupName,
  validateSqliteFile,
} from './backupFiles'

const EXTRA_AUTO_KEEP = 7
const ABANDONED_AFTER_MS = 24 * 60 * 60 * 1000
const FOLDER_KEY = 'extra_backup_dir'
const LAST_COPY_KEY = 'extra_backup_last'

export function getExtraBackupDir(): string | null {
  return getSetting(FOLDER_KEY) || null
}

export function getExtraLastCopy(): ExtraCopy | null {
  try {
    const copy: unknown = JSON.parse(getSetting(LAST_COPY_KEY) ?? '')
    return isPlainObject(copy) ? (copy as ExtraCopy) : null
  } catch {
    return null
  }
}

export async function setExtraBackupDir(folder?: string | null): Promise<ExtraFolderResult> {
  if (!folder) {
    inTransaction(() => {
      deleteSetting(FOLDER_KEY)
      deleteSetting(LAST_COPY_KEY)
    })
    return { success: true, dir: null }
  }
  const dir = path.resolve(folder)
  try {
    const probe = path.join(dir, `.write-test-${process.pid}`)
    await mkdir(dir, { recursive: true })
    await writeFile(probe, 'ok')
    await removeFile(probe)
  } catch (error) {
    log.error('[backupService] setExtraBackupDir:', (error as Error).message)
    return { success: false, message: t('errSystem.backup_extra_dir_invalid') }
  }
  setSetting(FOLDER_KEY, dir)
  return { success: true, dir }
}

/** A drive that is gone or full never spoils the backup itself; the settings screen warns of it. */
export async function copyToExtraDir(backup: string): Promise<void> {
  const folder = getExtraBackupDir()
  if (!folder) return
  let ok = false
  try {
    await mkdir(folder, { recursive: true })
    await copyWholeFile(backup, path.join(folder, path.basename(backup)), refuseUnsoundCopy)
    await pruneExtraDir(folder, path.basename(backup))
    ok = true
  } catch (error) {
    log.error('[backupService] ek konuma kopyalanamadı:', (error as Error).message)
  }
  try {
    setSetting(LAST_COPY_KEY, JSON.stringify({ at: new Date().toISOString(), ok } satisfies ExtraCopy))
  } catch (error) {
    log.error('[backupService] ek konuma kopyalanamadı:', (error as Error).message)
  }
}

async function refuseUnsoundCopy(copy: string): Promise<void> {
  if (!(await validateSqliteFile(copy))) throw new Error('kopya doğrulanamadı')
}

/** The folder is the user's: only automatic copies of this program go, and never the newest. */
async function pruneExtraDir(folder: string, justCopied: string): Promise<void> {
  const names = await readdir(folder)
  const older = names.filter(name => isAutoBackupName(name) && name !== justCopied).sort()
  // A copy dated in the future is from before the clock was set back.
  const now = AUTO_PREFIX + buildBackupFileName()
  const oldestFirst = [...older.filter(name => name > now), ...older.filter(name => name <= now)]
  const keep = isAutoBackupName(justCopied) ? EXTRA_AUTO_KEEP - 1 : EXTRA_AUTO_KEEP
  for (const name of oldestFirst.slice(0, -keep)) await removeFile(path.join(folder, name))
  for (const name of names.filter(isHalfBackupName)) await removeAbandoned(path.join(folder, name))
}

/** Half a copy that is still young may be growing, also from another computer. */
async function removeAbandoned(halfCopy: string): Promise<void> {
  const found = await stat(halfCopy).catch(() => null)
  if (found && Date.now() - found.mtimeMs > ABANDONED_AFTER_MS) await removeFile(halfCopy)
}

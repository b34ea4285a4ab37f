import { desktop } from '../desktop'
import { closeDatabaseForGood } from './database/db'
import { t } from './i18n'
import { registerRequests } from './ipc/registerRequests'
import { readers } from './reading/readers'
import { createAutoBackup, getBackupFolderPath, openDatabaseOrRecover } from './services/backup/backupService'
import { removeUnfinishedPhotos } from './services/backup/photoMirror'
import { startKitchenServerIfEnabled, stopKitchenServer } from './services/lan/kitchenServer'
import { initAppLock } from './services/settings/appLockService'
import { removeUnfinishedExports } from './services/workbook/exportFolder'
import { log } from './utils/logService'

const AUTO_BACKUP_CHECK_MS = 60 * 60 * 1000
// The first page should have processor and disk to itself.
const FIRST_BACKUP_DELAY_MS = 5_000

/** Everything that must stand before the page is loaded; false when the program has to end. */
export async function openBooks(): Promise<boolean> {
  // The home page needs one. Like the browser, it starts while the data file is being checked.
  readers.keepOneReady()
  if (!(await openDatabaseOrRecover({ dialog: desktop.dialogs, backupFolder: getBackupFolderPath() }))) return false
  if (!(await succeeds(initAppLock, t('errSystem.app_lock_init_error')))) return false
  removeUnfinishedExports()
  removeUnfinishedPhotos()
  if (!(await succeeds(registerRequests, t('errSystem.ipc_register_error_title')))) return false
  startKitchenServerIfEnabled().catch(error => log.error('[main]', error))
  return true
}

export function scheduleAutoBackups(): void {
  setTimeout(runAutoBackup, FIRST_BACKUP_DELAY_MS).unref()
  setInterval(runAutoBackup, AUTO_BACKUP_CHECK_MS).unref()
}

export function closeBooks(): void {
  stopKitchenServer().catch(error => log.error('[main]', error))
  readers.endAll()
  try {
    closeDatabaseForGood()
  } catch (error) {
    // The journal keeps what is missing until the next start; the program must still end.
    log.error('[main]', error)
  }
}

async function succeeds(step: () => void, errorTitle: string): Promise<boolean> {
  try {
    step()
    return true
  } catch (error) {
    log.error('[main]', error)
    await desktop.dialogs.showErrorBox(errorTitle, (error as Error).message)
    return false
  }
}

async function runAutoBackup(): Promise<void> {
  try {
    await createAutoBackup()
  } catch (error) {
    log.error('[main]', error)
  }
}

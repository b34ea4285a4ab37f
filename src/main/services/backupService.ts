/** Copies of the data file, and the ways back from them. */
export { getAppDataFolderPath, getBackupFolderPath } from './backup/backupFiles'
export { setExtraBackupDir } from './backup/extraFolder'
export { getLastBackup, listBackups } from './backup/registry'
export { resetAllData } from './backup/reset'
export { restoreBackup, restoreBackupFromFile } from './backup/restore'
export { openDatabaseOrRecover } from './backup/startupRecovery'
export { getBackupStatus, openAppDataFolder, openBackupFolder } from './backup/status'
export { createAutoBackup, createManualBackup } from './backup/takeBackup'

import { request } from './contract'
import { isOptionalLimit, isPositiveInt } from './rules'

/** One attempt to take or restore a backup, as the registry keeps it. */
export interface BackupRecord {
  id: number
  backup_path: string
  backup_type: 'auto' | 'manual' | 'restore'
  /** In bytes; null for failed attempts and for restores from a chosen file. */
  file_size: number | null
  status: 'success' | 'failed'
  /** A text key, so that the list follows the language; rows of early releases hold plain text. */
  message: string | null
  created_at: string
}

export interface BackupResult {
  success: boolean
  path?: string
  fileSize?: number
  /** No automatic backup was due. */
  skipped?: boolean
  message: string
}

export interface BackupStatus {
  dbPath: string
  backupFolderPath: string
  appDataFolderPath: string
  lastBackupAt: string | null
  lastBackup: BackupRecord | null
  extraBackupDir: string | null
  extraLastCopy: ExtraCopy | null
}

/** The last attempt to copy a backup to the extra folder. */
export interface ExtraCopy {
  at: string
  ok: boolean
}

export interface BackupOutcome {
  success: boolean
  message: string
}

/** `canceled`: the user closed a dialog or declined. */
type Canceled = { success: false; canceled: true }
export type RestoreResult = (BackupOutcome & { canceled?: false }) | Canceled
export type OpenFolderResult = { success: true } | { success: false; message: string }
export type ExtraFolderResult =
  { success: true; dir: string | null } | { success: false; canceled?: false; message: string } | Canceled

/** The page never names a file or folder: the core asks for each with a dialog of its own. */
export const backup = {
  create: request<() => BackupResult>('backup:create'),
  list: request<(limit?: number | null) => BackupRecord[]>('backup:list', isOptionalLimit),
  last: request<() => BackupRecord | null>('backup:last'),
  status: request<() => BackupStatus>('backup:status'),
  folderPath: request<() => string>('backup:folderPath'),
  dataFolderPath: request<() => string>('backup:dataFolderPath'),
  openFolder: request<() => OpenFolderResult>('backup:openFolder'),
  openDataFolder: request<() => OpenFolderResult>('backup:openDataFolder'),
  restore: request<(backupId: number) => RestoreResult>('backup:restore', isPositiveInt),
  restoreFromFile: request<() => RestoreResult>('backup:restoreFromFile'),
  chooseExtraFolder: request<() => ExtraFolderResult>('backup:chooseExtraFolder'),
  clearExtraFolder: request<() => ExtraFolderResult>('backup:clearExtraFolder'),
  resetAllData: request<() => BackupOutcome>('backup:resetAllData'),
}

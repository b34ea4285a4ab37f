import fs from 'node:fs'
import path from 'node:path'
import { isHeld, onceLetGo, removeFile } from '../../../desktop/heldFile'
import { dataFolder } from '../../../desktop/paths'
import type { Dialogs } from '../../../desktop/types'
import { getDatabasePath, openDataFile } from '../../database/db'
import { t } from '../../i18n'
import { log } from '../../utils/logService'
import { getBackupFolderPath } from './backupFiles'
import { checkRestoreSource } from './checkRestoreSource'
import { pickBackupFile } from './pickBackupFile'
import { finishInterruptedReplacement } from './replaceDataFile'
import { restoreOverBrokenDatabase } from './restore'

const SPACE_TO_START_BYTES = 1024 * 1024

interface RecoveryCandidate {
  fileName: string
  path: string
  mtimeMs: number
}

interface Recovery {
  dialog: Dialogs
  backupFolder: string
}

/** Opens the data file, with the user's help where it is damaged. False when the program has to quit. */
export async function openDatabaseOrRecover({ dialog, backupFolder }: Recovery): Promise<boolean> {
  try {
    await onceLetGo(async () => {
      finishInterruptedReplacement()
      await refuseLostDataFile()
      openDataFile()
    })
    return true
  } catch (error) {
    log.error('[startup] Veritabanı açılamadı:', error)
    const { code, message } = error as NodeJS.ErrnoException
    if (code === 'PRE_MIGRATION_BACKUP_FAILED') {
      await explainMissingSafetyCopy(dialog, message)
      return false
    }
    await requireWritableFolder()
    const choice = isHeld(error) ? await explainHeldFile(dialog) : 'restore'
    if (choice === 'tryAgain') return openDatabaseOrRecover({ dialog, backupFolder })
    return choice === 'restore' && recover({ dialog, backupFolder }, message)
  }
}

/** Backups that can be restored, newest first. Each is checked only when it is asked for. */
async function* listRecoveryCandidates(): AsyncGenerator<RecoveryCandidate> {
  const folder = getBackupFolderPath()
  const names = fs.existsSync(folder) ? fs.readdirSync(folder).filter(name => name.endsWith('.sqlite')) : []
  const candidates = names.flatMap(fileName => {
    const file = path.join(folder, fileName)
    const stat = fs.statSync(file, { throwIfNoEntry: false })
    return stat ? [{ fileName, path: file, mtimeMs: stat.mtimeMs }] : []
  })
  for (const candidate of candidates.sort((a, b) => b.mtimeMs - a.mtimeMs)) {
    if (!(await checkRestoreSource(candidate.path))) yield candidate
  }
}

/** Opened as it is, it would become a new, empty program, whose daily backups would push out the real ones. */
async function refuseLostDataFile(): Promise<void> {
  const size = fs.statSync(getDatabasePath(), { throwIfNoEntry: false })?.size ?? 0
  if (size === 0 && (await findLatestCandidate())) throw new Error(t('errSystem.startup_db_lost'))
}

/** A full or protected disk is no damage to the data, and nothing could be restored there. */
async function requireWritableFolder(): Promise<void> {
  const probe = path.join(dataFolder(), `.write-test-${process.pid}`)
  try {
    fs.writeFileSync(probe, Buffer.alloc(SPACE_TO_START_BYTES))
  } finally {
    // One that a virus scanner still holds says nothing about the folder.
    await removeFile(probe).catch(() => {})
  }
}

async function findLatestCandidate(): Promise<RecoveryCandidate | null> {
  for await (const candidate of listRecoveryCandidates()) return candidate
  return null
}

async function recover({ dialog, backupFolder }: Recovery, problem: string): Promise<boolean> {
  for (;;) {
    const latest = await findLatestCandidate()
    const choices = [
      ...(latest
        ? [{ label: t('errSystem.startup_restore_latest', { file: latest.fileName }), pick: () => latest.path }]
        : []),
      { label: t('errSystem.startup_pick_file'), pick: () => pickBackupFile(dialog, backupFolder) },
    ]
    const answer = await dialog.showMessageBox({
      kind: 'error',
      title: t('errSystem.startup_db_open_failed_title'),
      message: t('errSystem.startup_db_open_failed_msg'),
      detail: `${problem}\n\n${t('errSystem.startup_db_open_failed_note')}`,
      buttons: [...choices.map(choice => choice.label), t('errSystem.startup_quit')],
      defaultId: 0,
      cancelId: choices.length,
    })
    const choice = choices[answer]
    if (!choice) return false
    const source = await choice.pick()
    if (!source) continue
    const result = await restoreOverBrokenDatabase(source)
    if (result.success) return true
    await dialog.showMessageBox({
      kind: 'warning',
      title: t('errSystem.startup_restore_failed_title'),
      message: result.message,
      detail: path.basename(source),
    })
  }
}

/** Enter waits on: the data are sound, and a backup would only be older. */
async function explainHeldFile(dialog: Dialogs): Promise<'tryAgain' | 'restore' | 'quit'> {
  const answer = await dialog.showMessageBox({
    kind: 'warning',
    title: t('errSystem.startup_db_held_title'),
    message: t('errSystem.startup_db_held_msg'),
    detail: t('errSystem.startup_db_held_note'),
    buttons: [t('errSystem.startup_try_again'), t('errSystem.backup_dlg_restore_title'), t('errSystem.startup_quit')],
    defaultId: 0,
    cancelId: 2,
  })
  return (['tryAgain', 'restore'] as const)[answer] ?? 'quit'
}

async function explainMissingSafetyCopy(dialog: Dialogs, problem: string): Promise<void> {
  await dialog.showMessageBox({
    kind: 'error',
    title: t('errSystem.startup_backup_failed_title'),
    message: t('errSystem.startup_backup_failed_msg'),
    detail: `${problem}\n\n${t('errSystem.startup_backup_failed_note')}`,
    buttons: [t('errSystem.startup_quit')],
    defaultId: 0,
    cancelId: 0,
  })
}

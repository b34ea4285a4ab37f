import fs from 'node:fs'
import path from 'node:path'
import { onceLetGo } from '../../../desktop/heldFile'
import { dataFolder } from '../../../desktop/paths'
import { log } from '../../utils/logService'
import { copyWholeFile, getBackupFolderPath, isUnfinished, removeLeftovers } from './backupFiles'

const EMLAK_PHOTO_FOLDER_NAME = 'emlak_photos'

/** One mirror serves every backup: photo names are never used twice, so it only grows. */
export function mirrorPhotosToBackup(): Promise<number> {
  return copyMissingFiles(photoFolder(), mirrorFolder())
}

/** Also from the mirror of another backup folder, such as one that was carried over from the old computer. */
export function restorePhotosFromBackup(backupFolder = getBackupFolderPath()): Promise<number> {
  return copyMissingFiles(path.join(backupFolder, EMLAK_PHOTO_FOLDER_NAME), photoFolder())
}

/** Whether every photo could be brought back from the mirror. */
export function isEveryPhotoMirrored(): boolean {
  const missing = fileNames(photoFolder()).find(name => {
    const copy = fs.statSync(path.join(mirrorFolder(), name), { throwIfNoEntry: false })
    return copy?.size !== fs.statSync(path.join(photoFolder(), name)).size
  })
  if (missing) log.error('[backupService] fotoğraf yedekte yok ya da eksik:', missing)
  return !missing
}

export function deletePhotos(): Promise<void> {
  return onceLetGo(() => fs.rmSync(photoFolder(), { recursive: true, force: true }))
}

/** For the start, while no photo is being copied: removes the halves that a crash has left. */
export function removeUnfinishedPhotos(): void {
  for (const folder of [photoFolder(), mirrorFolder()]) {
    try {
      if (fs.existsSync(folder)) removeLeftovers(folder, /^property_.+\.tmp$/)
    } catch (error) {
      log.warn('[backupService] yarım fotoğraflar aranamadı:', (error as Error).message)
    }
  }
}

/** A copy takes over the write protection of its source, and could then be neither flushed nor deleted. */
export function copyPhoto(source: string, target: string): Promise<void> {
  return copyWholeFile(source, target, copy => fs.promises.chmod(copy, 0o600))
}

/** Never deletes or replaces anything in the target. */
async function copyMissingFiles(from: string, to: string): Promise<number> {
  const names = fileNames(from)
  if (names.length === 0) return 0
  fs.mkdirSync(to, { recursive: true })
  const present = new Set(fs.readdirSync(to))
  let copied = 0
  for (const name of names) {
    if (present.has(name)) continue
    try {
      await copyPhoto(path.join(from, name), path.join(to, name))
      copied++
    } catch (error) {
      log.error('[backupService] fotoğraf kopyalanamadı:', name, (error as Error).message)
    }
  }
  return copied
}

function fileNames(folder: string): string[] {
  if (!fs.existsSync(folder)) return []
  const entries = fs.readdirSync(folder, { withFileTypes: true })
  return entries.filter(entry => entry.isFile() && !isUnfinished(entry.name)).map(entry => entry.name)
}

export function photoFolder(): string {
  return path.join(dataFolder(), EMLAK_PHOTO_FOLDER_NAME)
}

function mirrorFolder(): string {
  return path.join(getBackupFolderPath(), EMLAK_PHOTO_FOLDER_NAME)
}

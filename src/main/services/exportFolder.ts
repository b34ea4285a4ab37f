import fs from 'node:fs'
import path from 'node:path'
import { desktop } from '../../desktop'
import { dataFolder } from '../../desktop/paths'
import { log } from './logService'

const EXPORT_FOLDER_NAME = 'exports'

/** Every workbook and PDF goes here or into a folder below it. */
export function getExportFolderPath(): string {
  return path.join(dataFolder(), EXPORT_FOLDER_NAME)
}

export function openExportFolder(): { success: true; folder: string } {
  const folder = getExportFolderPath()
  fs.mkdirSync(folder, { recursive: true })
  // The answer would wait for the file manager's start.
  desktop.openPath(folder).then(
    problem => problem && log.warn('[export]', problem),
    error => log.warn('[export]', error),
  )
  return { success: true, folder }
}

import fs from 'node:fs'
import path from 'node:path'
import { dataFolder } from '../../../desktop/paths'
import { log } from '../../utils/logService'
import { openWithoutWaiting } from '../../utils/openWithoutWaiting'

export type ExportArea = 'cari' | 'kasa'

const EXPORT_FOLDER_NAME = 'exports'

/** Every workbook and PDF goes here or into a folder below it. */
export function getExportFolderPath(): string {
  return path.join(dataFolder(), EXPORT_FOLDER_NAME)
}

/** The area's own folder; whoever writes there makes it. */
export function exportSubfolder(area: ExportArea): string {
  return path.join(getExportFolderPath(), area)
}

export function openExportFolder(): { success: true; folder: string } {
  const folder = getExportFolderPath()
  fs.mkdirSync(folder, { recursive: true })
  openWithoutWaiting(folder, problem => log.warn('[export]', problem))
  return { success: true, folder }
}

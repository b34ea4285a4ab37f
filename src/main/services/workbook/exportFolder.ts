import { randomUUID } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { onceLetGo } from '../../../desktop/heldFile'
import { dataFolder } from '../../../desktop/paths'
import { log } from '../../utils/logService'
import { openWithoutWaiting } from '../../utils/openWithoutWaiting'

export type ExportArea =
  'cari' | 'kasa' | 'restoran' | 'stok' | 'satis' | 'alis' | 'yilsonu' | 'turizm' | 'emlak' | 'menu' | 'maliyet'

const EXPORT_FOLDER_NAME = 'exports'

/** Every workbook and PDF goes here or into a folder below it. */
export function getExportFolderPath(): string {
  return path.join(dataFolder(), EXPORT_FOLDER_NAME)
}

/** The area's own folder; whoever writes there makes it. */
export function exportSubfolder(area: ExportArea): string {
  return path.join(getExportFolderPath(), area)
}

/** Where an export grows until it is whole. The name tells which process writes it. */
export function unfinishedPathOf(file: string): string {
  return `${file}.${randomUUID()}.${process.pid}.part`
}

/** Removes what a process has left that ended in the middle of an export; without `pid`, what any has left. */
export function removeUnfinishedExports(pid?: number): void {
  const folder = getExportFolderPath()
  const isUnfinished = new RegExp(String.raw`\.[\da-f-]{36}\.${pid ?? '\\d+'}\.part$`)
  try {
    const names = fs.existsSync(folder) ? fs.readdirSync(folder, { recursive: true, encoding: 'utf8' }) : []
    for (const name of names.filter(name => isUnfinished.test(name))) {
      onceLetGo(() => fs.rmSync(path.join(folder, name), { force: true })).catch(error => log.warn('[export]', error))
    }
  } catch (error) {
    log.warn('[export]', error)
  }
}

export function openExportFolder(): { success: true; folder: string } {
  const folder = getExportFolderPath()
  fs.mkdirSync(folder, { recursive: true })
  openWithoutWaiting(folder, problem => log.warn('[export]', problem))
  return { success: true, folder }
}

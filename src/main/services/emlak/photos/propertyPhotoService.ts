import { randomInt } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { onceLetGo } from '../../../../desktop/heldFile'
import type { Done } from '../../../../shared/api/contract'
import type { PropertyPhoto } from '../../../../shared/api/emlak'
import { statement } from '../../../database/db'
import { timeStamp } from '../../../database/rows'
import { t } from '../../../i18n'
import { log } from '../../../utils/logService'
import { copyPhoto, photoFolder } from '../../backup/photoMirror'
import { findProperty } from '../propertyRows'

/** A row holds only its file's name, so that the data folder can move as a whole. The core decodes no picture. */

export const MAX_PHOTO_BYTES = 15 * 1024 * 1024
/** By the extensions that are accepted. */
export const MEDIA_TYPES = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
])

export function listPhotos(propertyId: number): PropertyPhoto[] {
  return statement<PropertyPhoto>('SELECT * FROM property_photos WHERE property_id = ? ORDER BY id').all(propertyId)
}

export async function addPhoto(propertyId: number, source: string): Promise<PropertyPhoto> {
  const size = sizeOfFile(source)
  if (size === null) throw new Error(t('errTravel.propertyPhoto_file_not_found'))
  assertProperty(propertyId)
  const extension = extensionOf(source)
  if (!MEDIA_TYPES.has(extension)) throw new Error(t('errTravel.propertyPhoto_unsupported_type'))
  if (size > MAX_PHOTO_BYTES) throw new Error(t('errTravel.propertyPhoto_too_large'))

  const name = `property_${propertyId}_${Date.now()}_${randomInt(36 ** 5).toString(36)}.${extension}`
  fs.mkdirSync(photoFolder(), { recursive: true })
  await copyPhoto(source, path.join(photoFolder(), name))
  try {
    // It may have been deleted during the copy.
    assertProperty(propertyId)
    const { lastInsertRowid } = statement(`
      INSERT INTO property_photos (property_id, file_path, created_at) VALUES (?, ?, ?)
    `).run(propertyId, name, timeStamp())
    return requirePhoto(Number(lastInsertRowid))
  } catch (error) {
    removeFile(name)
    throw error
  }
}

/** Nothing is read yet: the page fetches the file piece by piece. */
export function readPhoto(id: number): Promise<Blob> {
  const file = resolvePhotoPath(requirePhoto(id).file_path)
  if (!file || sizeOfFile(file) === null) throw new Error(t('errTravel.propertyPhoto_file_missing'))
  return fs.openAsBlob(file, { type: MEDIA_TYPES.get(extensionOf(file)) ?? 'image/jpeg' })
}

export function deletePhoto(id: number): Done {
  const photo = requirePhoto(id)
  statement('DELETE FROM property_photos WHERE id = ?').run(id)
  removeFile(photo.file_path)
  return { success: true }
}

/** Only once the property's deletion is committed: no rollback brings a file back, and no failure here undoes it. */
export function deletePhotosOf(propertyId: number): void {
  for (const photo of listPhotos(propertyId)) {
    try {
      deletePhoto(photo.id)
    } catch (error) {
      log.warn('[propertyPhoto]', error)
    }
  }
}

/** Of a stored path, which may come from another computer or a forged file, only the last segment counts. */
function resolvePhotoPath(stored: string): string | null {
  const file = path.join(photoFolder(), lastSegment(stored))
  return path.dirname(file) === photoFolder() ? file : null
}

export function lastSegment(file: string): string {
  return file.split(/[\\/]/).at(-1)!
}

function requirePhoto(id: number): PropertyPhoto {
  const photo = statement<PropertyPhoto>('SELECT * FROM property_photos WHERE id = ?').get(id)
  if (!photo) throw new Error(t('errTravel.propertyPhoto_not_found'))
  return photo
}

function assertProperty(id: number): void {
  if (!findProperty(id)) throw new Error(t('errTravel.propertyPhoto_property_not_found'))
}

/** Null for all but a regular file: a pipe or a device might never end. */
function sizeOfFile(file: string): number | null {
  const found = fs.existsSync(file) ? fs.statSync(file) : null
  return found?.isFile() ? found.size : null
}

function extensionOf(file: string): string {
  return path.extname(file).slice(1).toLowerCase()
}

/** A file that stays behind does no harm without its row. */
function removeFile(stored: string): void {
  const file = resolvePhotoPath(stored)
  if (file) onceLetGo(() => fs.rmSync(file, { force: true })).catch(error => log.warn('[propertyPhoto]', error))
}

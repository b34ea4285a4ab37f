import fs from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { dataFolder } from '../../../../desktop/paths'
import { statement } from '../../../database/db'
import { setLanguage } from '../../../i18n'
import { useTestDatabase } from '../../../testing/testDatabase'
import { getBackupFolderPath } from '../../backup/backupFiles'
import {
  mirrorPhotosToBackup,
  photoFolder,
  removeUnfinishedPhotos,
  restorePhotosFromBackup,
} from '../../backup/photoMirror'
import { bulkDeleteProperties, createProperty, softDeleteProperty } from '../realEstateService'
import { addPhotoFromToken, picksFromPaths } from './photoTokens'
import { deletePhoto, listPhotos, MAX_PHOTO_BYTES, readPhoto } from './propertyPhotoService'

useTestDatabase()
let flat: number
beforeEach(() => {
  setLanguage('en')
  flat = createProperty({ title: 'Flat' }).id
})

function pick(name: string, make = (file: string) => fs.writeFileSync(file, name, { mode: 0o444 })): string {
  const file = path.join(dataFolder(), name)
  make(file)
  return picksFromPaths([file])[0]!.token
}
const ofSize = (bytes: number) => (file: string) => fs.writeFileSync(file, Buffer.alloc(bytes))
const mirrorFolder = () => path.join(getBackupFolderPath(), 'emlak_photos')
const storedFiles = () => (fs.existsSync(photoFolder()) ? fs.readdirSync(photoFolder()) : [])

test('a token adds one photo, however often it is sent', async () => {
  const token = pick('PHOTO.PNG')
  const outcomes = await Promise.allSettled([addPhotoFromToken(flat, token), addPhotoFromToken(flat, token)])
  expect(outcomes.map(outcome => outcome.status)).toEqual(['fulfilled', 'rejected'])
  await expect(addPhotoFromToken(flat, token)).rejects.toThrow('Invalid or expired')

  const [photo] = listPhotos(flat)
  expect(photo!.file_path).toMatch(/^property_1_\d+_[\da-z]{1,5}\.png$/)
  expect(storedFiles()).toEqual([photo!.file_path])
  const file = await readPhoto(photo!.id)
  expect([file.type, await file.text()]).toEqual(['image/png', 'PHOTO.PNG'])
})

test.each([
  ['a.bmp', undefined, 'Unsupported file type'],
  ['gone.jpg', () => {}, 'File not found.'],
  ['folder.jpg', (file: string) => fs.mkdirSync(file), 'File not found.'],
  ['large.jpg', ofSize(MAX_PHOTO_BYTES + 1), 'exceeds the 15 MB limit'],
])('%s is refused, and its token may be tried again', async (name, make, message) => {
  const token = pick(name, make)
  await expect(addPhotoFromToken(flat, token)).rejects.toThrow(message)
  await expect(addPhotoFromToken(flat, token)).rejects.toThrow(message)
  expect(storedFiles()).toEqual([])
})

test('a property that is deleted during the copy gets no photo', async () => {
  const adding = addPhotoFromToken(flat, pick('a.jpg', ofSize(MAX_PHOTO_BYTES)))
  softDeleteProperty(flat)
  await expect(adding).rejects.toThrow('Property not found.')
  expect([listPhotos(flat), storedFiles()]).toEqual([[], []])
})

test('photos go with their property, but not with a deletion that is rolled back', async () => {
  await addPhotoFromToken(flat, pick('a.jpg'))
  expect(() => bulkDeleteProperties([flat, 99])).toThrow('Property not found.')
  expect([listPhotos(flat).length, storedFiles().length]).toEqual([1, 1])
  softDeleteProperty(flat)
  expect([listPhotos(flat), storedFiles()]).toEqual([[], []])
})

test('what a crash left of a copy is swept, and whole photos stay', async () => {
  const { file_path: name } = await addPhotoFromToken(flat, pick('a.jpg'))
  await mirrorPhotosToBackup()
  const folders = [photoFolder(), mirrorFolder()]
  for (const folder of folders) fs.writeFileSync(path.join(folder, 'property_1_5_abc.jpg.tmp'), 'half')
  removeUnfinishedPhotos()
  expect(folders.map(folder => fs.readdirSync(folder))).toEqual([[name], [name]])
})

test('a photo that came from a protected disk is restored without the protection', async () => {
  fs.mkdirSync(mirrorFolder(), { recursive: true })
  fs.writeFileSync(path.join(mirrorFolder(), 'a.jpg'), 'photo', { mode: 0o444 })
  await restorePhotosFromBackup()
  expect(fs.statSync(path.join(photoFolder(), 'a.jpg')).mode & 0o200).toBe(0o200)
})

test('a stored name reaches only into the photo folder', async () => {
  const { id, file_path: name } = await addPhotoFromToken(flat, pick('secret.jpg'))
  const store = (value: string) => statement('UPDATE property_photos SET file_path = ?').run(value)
  store(`C:\\Users\\other\\emlak_photos\\${name}`)
  expect(await (await readPhoto(id)).text()).toBe('secret.jpg')

  for (const forged of [
    '',
    '.',
    '..',
    'a\0b',
    path.join(dataFolder(), 'secret.jpg'),
    '..\\secret.jpg',
    '../secret.jpg',
  ]) {
    store(forged)
    expect(() => readPhoto(id), forged).toThrow('Photo file not found.')
  }
  deletePhoto(id)
  expect(listPhotos(flat)).toEqual([])
  expect(fs.existsSync(path.join(dataFolder(), 'secret.jpg'))).toBe(true)
})

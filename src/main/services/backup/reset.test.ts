import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { getDatabase, statement } from '../../database/db'
import { addEntry, entries, entriesIn } from '../../testing/entries'
import { useTestDatabase } from '../../testing/testDatabase'
import { getSetting, setSetting } from '../settings/settingsStore'
import { getBackupFolderPath, listBackups, resetAllData, restoreBackup } from './backupService'

useTestDatabase()

const photo = () => path.join(dataFolder(), 'emlak_photos', 'property_1.jpg')
const mirrored = () => path.join(getBackupFolderPath(), 'emlak_photos', 'property_1.jpg')

function addPhoto(): void {
  fs.mkdirSync(path.dirname(photo()))
  fs.writeFileSync(photo(), 'front door')
}

test('a reset leaves one new cash account and a backup that brings everything back, photos too', async () => {
  addEntry('old')
  addPhoto()
  setSetting('app_password_hash', 'stays')
  statement(
    "INSERT INTO cash_accounts (name, account_type, created_at, updated_at) VALUES ('Banka', 'banka', '', '')",
  ).run()

  const resetting = resetAllData()
  addEntry('entered while the backup is written')
  expect(await resetting).toMatchObject({ success: true, message: expect.stringContaining(getBackupFolderPath()) })

  expect(entries()).toEqual([])
  expect(statement('SELECT id, name, account_type, is_default, is_active FROM cash_accounts').all()).toEqual([
    { id: 3, name: 'Ana Kasa', account_type: 'kasa', is_default: 1, is_active: 1 },
  ])
  expect([getSetting('default_cash_account_id'), getSetting('app_password_hash')]).toEqual(['3', 'stays'])
  expect(getDatabase().pragma('foreign_keys', { simple: true })).toBe(1)
  expect(fs.existsSync(path.dirname(photo()))).toBe(false)

  const [backup] = listBackups()
  expect(entriesIn(backup!.backup_path)).toEqual(['old', 'entered while the backup is written'])
  await restoreBackup(backup!.id)
  expect(entries()).toEqual(['old', 'entered while the backup is written'])
  expect(fs.readFileSync(photo(), 'utf8')).toBe('front door')
})

test.each([
  ['the backup cannot be written', () => fs.writeFileSync(getBackupFolderPath(), '')],
  [
    'the mirror holds half a photo',
    () => {
      fs.mkdirSync(path.dirname(mirrored()), { recursive: true })
      fs.writeFileSync(mirrored(), 'front')
    },
  ],
])('nothing is deleted when %s', async (_, spoil) => {
  addEntry('old')
  addPhoto()
  spoil()
  expect(await resetAllData()).toEqual({
    success: false,
    message: 'Sıfırlama öncesi yedek alınamadı. İşlem iptal edildi.',
  })
  expect(entries()).toEqual(['old'])
  expect(fs.existsSync(photo())).toBe(true)
})

import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { expect, test, vi } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { closeDatabase, getDatabase, getDatabasePath, statement } from '../../database/db'
import { t } from '../../i18n'
import { addEntry, entries, entriesIn } from '../../testing/entries'
import { ageDatabase } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { getSetting, setSetting } from '../settings/settingsStore'
import {
  createManualBackup,
  getBackupFolderPath,
  listBackups,
  resetAllData,
  restoreBackup,
  restoreBackupFromFile,
} from './backupService'
import * as restoreSource from './checkRestoreSource'

useTestDatabase()

const photo = () => path.join(dataFolder(), 'emlak_photos', 'property_1.jpg')
const mirrored = () => path.join(getBackupFolderPath(), 'emlak_photos', 'property_1.jpg')

function addPhoto(): void {
  fs.mkdirSync(path.dirname(photo()))
  fs.writeFileSync(photo(), 'front door')
}

function addOrphan(db: Database.Database): void {
  db.pragma('foreign_keys = OFF')
  db.exec("INSERT INTO property_photos (property_id, file_path, created_at) VALUES (505, 'a.jpg', '')")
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

test('an old file with a row whose required parent is gone comes back from every backup made of it', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  addEntry('old')
  closeDatabase()
  ageDatabase('26', addOrphan)
  expect(await resetAllData()).toMatchObject({ success: true })

  const backups = listBackups().map(backup => backup.backup_path)
  expect(backups).toHaveLength(2)
  for (const backup of backups) {
    expect(await restoreBackupFromFile(backup)).toMatchObject({ success: true })
    expect(entries()).toEqual(['old'])
  }

  const tampered = new Database(backups[0])
  addOrphan(tampered)
  tampered.close()
  expect(await restoreBackupFromFile(backups[0]!)).toEqual({
    success: false,
    message: t('errSystem.backup_file_orphans'),
  })
})

test('what another program has orphaned in the open file spoils neither a backup nor the copy before a restore', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const orphanFromOutside = () => {
    const other = new Database(getDatabasePath())
    addOrphan(other)
    other.close()
  }
  orphanFromOutside()
  const { path: backup } = await createManualBackup()
  orphanFromOutside()
  expect(await restoreBackupFromFile(backup!)).toMatchObject({ success: true })
  const beforeRestore = listBackups().find(({ backup_path }) => backup_path !== backup)!
  expect(await restoreBackupFromFile(beforeRestore.backup_path)).toMatchObject({ success: true })
})

test('what is entered while the backup is checked gets into a backup too', async () => {
  const { checkRestoreSource } = restoreSource
  vi.spyOn(restoreSource, 'checkRestoreSource').mockImplementationOnce(file => {
    addEntry('late')
    return checkRestoreSource(file)
  })
  await resetAllData()
  expect(entriesIn(listBackups()[0]!.backup_path)).toEqual(['late'])
})

test.each([
  ['the backup could not be restored', () => vi.spyOn(restoreSource, 'checkRestoreSource').mockResolvedValueOnce('no')],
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

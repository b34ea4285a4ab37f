import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { afterEach, expect, test, vi } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { getDatabase, getDatabasePath } from '../../database/db'
import { addEntry, entriesIn } from '../../testing/entries'
import { useTestDatabase } from '../../testing/testDatabase'
import {
  createAutoBackup,
  createManualBackup,
  getBackupFolderPath,
  getBackupStatus,
  listBackups,
  openBackupFolder,
} from './backupService'
import { addRecord } from './registry'

useTestDatabase()
afterEach(() => void vi.useRealTimers())

const setClock = (
  ...local: [year: number, month: number, day: number, hour?: number, minute?: number, second?: number]
) => vi.useFakeTimers({ toFake: ['Date'], now: new Date(...local) })

test('a backup holds all entries while other connections use the file; a second one gets its own name', async () => {
  setClock(2025, 2, 7, 9, 5, 3)
  getDatabase().pragma('wal_autocheckpoint = 0')
  addEntry('only in the journal')
  const reader = new Database(getDatabasePath())
  const open = reader.prepare('SELECT * FROM app_settings').iterate()
  open.next()

  const [first, second] = await Promise.all([createManualBackup(), createManualBackup()])
  open.return?.()
  reader.close()

  const names = ['', '_2'].map(ending => `velmo_on_rudoreze_backup_2025-03-07_09-05-03${ending}.sqlite`)
  expect([first.path, second.path].map(file => path.basename(file!))).toEqual(names)
  expect(fs.readdirSync(getBackupFolderPath()).sort()).toEqual(names)
  expect(entriesIn(second.path!)).toEqual(['only in the journal'])
  expect(first).toMatchObject({ success: true, fileSize: fs.statSync(first.path!).size })
  expect(listBackups()).toMatchObject([{ backup_path: second.path }, { backup_path: first.path, status: 'success' }])
  expect(getBackupStatus().lastBackupAt).toBe(new Date().toISOString())
})

test.each([
  ['none yet', [], true],
  ['last minute of yesterday', [{ day: 6, hour: 23, minute: 59 }], true],
  ['first minute of today', [{ day: 7 }], false],
  ['today, but failed', [{ day: 7, status: 'failed' }], true],
  ['today, and one of a clock that ran ahead', [{ day: 7 }, { day: 25 }], false],
  ['only one of a clock that ran ahead', [{ day: 25 }], true],
] as const)('the automatic backup is due once a local day: %s', async (_, records, isDue) => {
  setClock(2025, 2, 7, 10)
  fs.mkdirSync(getBackupFolderPath())
  for (const record of records) {
    const {
      day,
      hour = 0,
      minute = 0,
      status = 'success',
    } = record as { day: number; hour?: number; minute?: number; status?: 'failed' }
    const created_at = new Date(2025, 2, day, hour, minute).toISOString()
    addRecord({
      backup_path: '',
      backup_type: 'auto',
      file_size: 1,
      status,
      message: 'errSystem.backup_auto_ok',
      created_at,
    })
  }
  expect(await createAutoBackup()).toMatchObject(isDue ? { success: true } : { success: false, skipped: true })
  expect((await createAutoBackup()).skipped).toBe(true)
})

test('seven automatic backups stay, always with the newest, whatever the clock says; manual ones stay too', {
  timeout: 60_000,
}, async () => {
  const made: string[] = []
  const backUpOn = async (...date: Parameters<typeof setClock>) => {
    setClock(...date)
    made.push(path.basename((await createAutoBackup()).path!))
  }
  setClock(2024, 0, 1)
  const manual = path.basename((await createManualBackup()).path!)
  for (let day = 1; day <= 8; day++) await backUpOn(2025, 2, day)
  const kept = () => fs.readdirSync(getBackupFolderPath()).sort()
  expect(kept()).toEqual([...made.slice(1), manual])
  await backUpOn(2009, 2, 9)
  expect(kept()).toEqual([...made.slice(2), manual].sort())
  await backUpOn(2025, 2, 9)
  expect(kept()).toEqual([...made.slice(2, 8), made.at(-1), manual])
  expect(listBackups()).toHaveLength(8)
})

test.each([
  ['their own dates', (day: number) => new Date(2024, 5, day)],
  ['the date of the copying', () => new Date(2025, 2, 7, 23)],
])('old automatic backups that come back from a stick with %s do not push out the past week', async (_, dateOf) => {
  const made: string[] = []
  for (let day = 1; day <= 7; day++) {
    setClock(2025, 2, day)
    made.push((await createAutoBackup()).path!)
  }
  for (let day = 1; day <= 7; day++) {
    const old = path.join(getBackupFolderPath(), `auto_velmo_on_rudoreze_backup_2024-06-0${day}_09-00-00.sqlite`)
    fs.writeFileSync(old, '')
    fs.utimesSync(old, dateOf(day), dateOf(day))
  }
  expect(listBackups(200)).toHaveLength(14)
  setClock(2025, 2, 8)
  made.push((await createAutoBackup()).path!)
  expect(fs.readdirSync(getBackupFolderPath()).sort()).toEqual(made.slice(1).map(file => path.basename(file)))
})

test('a backup that cannot be written says so and leaves no trace but its record', async () => {
  fs.writeFileSync(getBackupFolderPath(), 'a file in the place of the folder')
  expect(await createManualBackup()).toEqual({ success: false, message: 'Yedek alınırken bir hata oluştu.' })
  expect(getBackupStatus()).toMatchObject({ lastBackupAt: null, lastBackup: null })
  expect(listBackups()).toMatchObject([{ status: 'failed', message: 'errSystem.backup_manual_error' }])
  expect(openBackupFolder()).toEqual({ success: false, message: 'Yedek klasörü açılamadı.' })
})

test('half copies of an earlier run go with the next backup, and photos are mirrored once', async () => {
  const mirror = path.join(getBackupFolderPath(), 'emlak_photos')
  const photos = path.join(dataFolder(), 'emlak_photos')
  const halfCopy = path.join(getBackupFolderPath(), 'auto_velmo_on_rudoreze_backup_2025-03-07_09-05-03.sqlite.tmp')
  fs.mkdirSync(mirror, { recursive: true })
  fs.mkdirSync(path.join(photos, 'folder'), { recursive: true })
  fs.writeFileSync(halfCopy, 'half')
  fs.writeFileSync(path.join(mirror, 'a.jpg'), 'kept')
  fs.writeFileSync(path.join(photos, 'a.jpg'), 'other')
  fs.writeFileSync(path.join(photos, 'b.jpg'), 'new')
  await createManualBackup()
  expect(fs.existsSync(halfCopy)).toBe(false)
  expect(fs.readdirSync(mirror)).toEqual(['a.jpg', 'b.jpg'])
  expect(fs.readFileSync(path.join(mirror, 'a.jpg'), 'utf8')).toBe('kept')
})

import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import type { Dialogs, MessageBoxOptions } from '../../../desktop/types'
import { closeDatabase, getDatabase, getDatabasePath } from '../../database/db'
import { setLanguage } from '../../i18n'
import { addEntry, entries, entriesIn } from '../../testing/entries'
import { createVersion5File } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { createManualBackup, getBackupFolderPath, openDatabaseOrRecover } from './backupService'

useTestDatabase()
beforeEach(() => setLanguage('en'))

/** The lock is waited for before the file counts as unusable. */
const SLOW = { timeout: 60_000 }
const QUIT = 'Quit'
const PICK = 'Select backup file…'
const latest = (file: string) => `Restore the latest backup (${path.basename(file)})`

/** Starts the program; the user presses the buttons in turn and picks the files in turn. */
async function start(presses: string[] = [], picks: (string | null)[] = []) {
  const boxes: MessageBoxOptions[] = []
  const dialog: Dialogs = {
    showErrorBox: async () => {},
    showMessageBox: async box => {
      boxes.push(box)
      return box.buttons ? box.buttons.indexOf(presses.shift()!) : 0
    },
    showOpenDialog: async () => [picks.shift()].filter(file => typeof file === 'string'),
  }
  const opened = await openDatabaseOrRecover({ dialog, backupFolder: getBackupFolderPath() })
  return { opened, boxes }
}

function damageDataFile(): Buffer {
  closeDatabase()
  const content = fs.readFileSync(getDatabasePath())
  content.fill(0xff, 4096, 40 * 4096)
  fs.writeFileSync(getDatabasePath(), content)
  return content
}

const setAsideFiles = () => fs.readdirSync(dataFolder()).filter(name => name.startsWith('corrupt_'))

test('a damaged file is set aside, and the newest sound backup takes its place', async () => {
  addEntry('saved')
  const { path: backup } = await createManualBackup()
  fs.writeFileSync(path.join(getBackupFolderPath(), 'newer but no database.sqlite'), '')
  const damaged = damageDataFile()

  const { opened, boxes } = await start([latest(backup!)])
  expect(opened).toBe(true)
  expect(entries()).toEqual(['saved'])
  expect(boxes).toMatchObject([
    {
      kind: 'error',
      title: 'Could not open the database',
      buttons: [latest(backup!), PICK, QUIT],
      defaultId: 0,
      cancelId: 2,
    },
  ])
  const [file] = setAsideFiles()
  expect(file).toMatch(/^corrupt_\d{4}-\d\d-\d\dT\d\d-\d\d-\d\d-\d{3}Z\.sqlite$/)
  expect(fs.readFileSync(path.join(dataFolder(), file!)).equals(damaged)).toBe(true)
})

test('a file that another program only locks is set aside with the entries in its journal', SLOW, async ({ skip }) => {
  skip(process.platform === 'win32', 'it moves no file that another program has open')
  addEntry('saved')
  const { path: backup } = await createManualBackup()
  closeDatabase()
  const otherProgram = new Database(getDatabasePath())
  otherProgram.exec("PRAGMA wal_autocheckpoint = 0; PRAGMA locking_mode = EXCLUSIVE; UPDATE tours SET name = 'newest'")

  const { opened, boxes } = await start(['Restore Backup', latest(backup!)])
  expect(opened).toBe(true)
  expect(boxes[0]).toMatchObject({ title: 'The data file is in use', buttons: ['Try again', 'Restore Backup', QUIT] })
  expect(boxes[0]).toMatchObject({ defaultId: 0, cancelId: 2 })
  addEntry('after the restore')
  otherProgram.close()
  expect(entries()).toEqual(['saved', 'after the restore'])
  expect(entriesIn(path.join(dataFolder(), setAsideFiles()[0]!))).toEqual(['newest'])
})

test('a file that another program holds for a moment is waited for', async () => {
  addEntry('saved')
  closeDatabase()
  vi.spyOn(Database.prototype, 'pragma').mockImplementationOnce(() => {
    throw Object.assign(new Error('database is locked'), { code: 'SQLITE_BUSY' })
  })
  expect(await start()).toEqual({ opened: true, boxes: [] })
  expect(entries()).toEqual(['saved'])
})

test('without backups the user may pick a file, be refused, change his mind and quit', async () => {
  const damaged = damageDataFile()
  const letter = path.join(dataFolder(), 'letter.sqlite')
  fs.writeFileSync(letter, 'Dear diary')
  const { opened, boxes } = await start([PICK, PICK, QUIT], [letter, null])
  expect(opened).toBe(false)
  expect(boxes.map(box => box.buttons)).toEqual([[PICK, QUIT], undefined, [PICK, QUIT], [PICK, QUIT]])
  expect(boxes[1]).toMatchObject({
    title: 'Restore failed',
    message: 'The backup file is invalid or corrupted.',
    detail: 'letter.sqlite',
  })
  expect(fs.readFileSync(getDatabasePath()).equals(damaged)).toBe(true)
})

describe('a lost data file does not become a new, empty program', () => {
  test.each([
    ['empty', () => fs.truncateSync(getDatabasePath())],
    ['missing', () => fs.rmSync(getDatabasePath())],
  ])('%s', async (_, lose) => {
    addEntry('saved')
    const { path: backup } = await createManualBackup()
    closeDatabase()
    lose()
    expect((await start([latest(backup!)])).opened).toBe(true)
    expect(entries()).toEqual(['saved'])
  })

  test('the first start of all asks nothing', async () => {
    closeDatabase()
    fs.rmSync(getDatabasePath())
    expect(await start()).toEqual({ opened: true, boxes: [] })
  })
})

test('where the copy before an upgrade fails, the data stays untouched and no restore is offered', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  closeDatabase()
  fs.rmSync(getDatabasePath())
  createVersion5File()
  fs.writeFileSync(getBackupFolderPath(), '')
  const { opened, boxes } = await start([QUIT])
  expect(opened).toBe(false)
  expect(boxes).toMatchObject([{ title: 'Safety backup could not be created', buttons: [QUIT] }])
  expect(setAsideFiles()).toEqual([])
  const data = new Database(getDatabasePath())
  expect(data.prepare("SELECT value FROM app_settings WHERE key = 'schema_version'").pluck().get()).toBe('5')
  data.close()
})

test('a backup of a later release fails, and the broken file returns to its place', async () => {
  const later = path.join(dataFolder(), 'later.sqlite')
  getDatabase().exec("UPDATE app_settings SET value = value + 1 WHERE key = 'schema_version'")
  getDatabase().prepare('VACUUM INTO ?').run(later)
  const damaged = damageDataFile()
  const { boxes } = await start([PICK, QUIT], [later])
  expect(boxes[1]).toMatchObject({ title: 'Restore failed', message: 'An error occurred during the restore.' })
  expect(fs.readFileSync(getDatabasePath()).equals(damaged)).toBe(true)
  expect(setAsideFiles()).toEqual([])
  expect(entriesIn(later)).toEqual([])
})

import { execFileSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { dataFolder, setDataFolder } from '../../../desktop/paths'
import { closeDatabase, DB_FILE_NAME, getDatabase, getDatabasePath } from '../../database/db'
import { canMount } from '../../testing/canMount'
import { addEntry, entries } from '../../testing/entries'
import { useTestDatabase } from '../../testing/testDatabase'
import {
  createManualBackup,
  getBackupFolderPath,
  openDatabaseOrRecover,
  resetAllData,
  restoreBackupFromFile,
} from './backupService'

describe.runIf(canMount())('a disk of its own', () => {
  useTestDatabase()
  let usual: string
  let disk: string

  beforeEach(() => {
    usual = dataFolder()
    disk = path.join(usual, 'disk')
    fs.mkdirSync(disk)
    execFileSync('mount', ['-t', 'tmpfs', '-o', 'size=2m', 'tmpfs', disk])
  })

  afterEach(() => {
    closeDatabase()
    setDataFolder(usual)
    execFileSync('umount', [disk])
  })

  test('when it is full, backup, restore and reset fail as a whole, and the data stays', async () => {
    addEntry('saved')
    const source = path.join(usual, 'source.sqlite')
    getDatabase().prepare('VACUUM INTO ?').run(source)
    closeDatabase()
    fs.copyFileSync(getDatabasePath(), path.join(disk, DB_FILE_NAME))
    setDataFolder(disk)
    addEntry('last that fits')
    expect(() => fs.writeFileSync(path.join(disk, 'holidays'), Buffer.alloc(4_000_000))).toThrow('ENOSPC')

    for (const work of [createManualBackup, resetAllData, () => restoreBackupFromFile(source)]) {
      expect(await work()).toMatchObject({ success: false, message: expect.any(String) })
    }
    expect(entries()).toEqual(['saved', 'last that fits'])
    expect(fs.readdirSync(getBackupFolderPath())).toEqual([])
    closeDatabase()
    expect(fs.readdirSync(disk).sort()).toEqual(['backups', 'holidays', DB_FILE_NAME])
  })

  test('when it is full or write-protected at the start, nobody is told that the data are damaged', async () => {
    const ask = () => Promise.reject(new Error('a question about backups'))
    const dialog = { showErrorBox: ask, showMessageBox: ask, showOpenDialog: ask }
    const start = () => openDatabaseOrRecover({ dialog, backupFolder: getBackupFolderPath() })
    addEntry('saved')
    closeDatabase()
    fs.copyFileSync(getDatabasePath(), path.join(disk, DB_FILE_NAME))
    setDataFolder(disk)
    const holidays = path.join(disk, 'holidays')
    expect(() => fs.writeFileSync(holidays, Buffer.alloc(4_000_000))).toThrow('ENOSPC')
    await expect(start()).rejects.toThrow('ENOSPC')
    execFileSync('mount', ['-o', 'remount,ro', disk])
    await expect(start()).rejects.toThrow('EROFS')

    execFileSync('mount', ['-o', 'remount,rw', disk])
    fs.rmSync(holidays)
    expect(await start()).toBe(true)
    expect(entries()).toEqual(['saved'])
  })

  test('when it is write-protected, a plain copy of the data file can still be restored from it', async () => {
    getDatabase().pragma('wal_autocheckpoint = 0')
    addEntry('on the disk, in the journal')
    const source = path.join(disk, 'copy.sqlite')
    for (const ending of ['', '-wal']) fs.copyFileSync(getDatabasePath() + ending, source + ending)
    execFileSync('mount', ['-o', 'remount,ro', disk])
    addEntry('new')

    expect(await restoreBackupFromFile(source)).toMatchObject({ success: true })
    expect(entries()).toEqual(['on the disk, in the journal'])
    expect(fs.readdirSync(usual).filter(name => name.includes('restore'))).toEqual([])
  })
})

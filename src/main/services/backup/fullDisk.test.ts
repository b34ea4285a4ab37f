import { execFileSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { dataFolder, setDataFolder } from '../../../desktop/paths'
import { closeDatabase, DB_FILE_NAME, getDatabase, getDatabasePath } from '../../database/db'
import { addEntry, entries } from '../../testing/entries'
import { useTestDatabase } from '../../testing/testDatabase'
import { createManualBackup, getBackupFolderPath, resetAllData, restoreBackupFromFile } from '../backupService'

useTestDatabase()

const mayMount = process.platform === 'linux' && process.getuid?.() === 0

test.runIf(mayMount)('on a full disk backup, restore and reset fail as a whole, and the data stays', async () => {
  addEntry('saved')
  const source = path.join(dataFolder(), 'source.sqlite')
  getDatabase().prepare('VACUUM INTO ?').run(source)
  closeDatabase()
  const usual = dataFolder()
  const disk = path.join(usual, 'disk')
  fs.mkdirSync(disk)
  execFileSync('mount', ['-t', 'tmpfs', '-o', 'size=2m', 'tmpfs', disk])
  try {
    fs.copyFileSync(getDatabasePath(), path.join(disk, DB_FILE_NAME))
    setDataFolder(disk)
    addEntry('last that fits')
    expect(() => fs.writeFileSync(path.join(disk, 'photos of the holidays'), Buffer.alloc(4_000_000))).toThrow('ENOSPC')

    for (const work of [createManualBackup, resetAllData, () => restoreBackupFromFile(source)]) {
      expect(await work()).toMatchObject({ success: false, message: expect.any(String) })
    }
    expect(entries()).toEqual(['saved', 'last that fits'])
    expect(fs.readdirSync(getBackupFolderPath())).toEqual([])
    closeDatabase()
    expect(fs.readdirSync(disk).sort()).toEqual(['backups', 'photos of the holidays', DB_FILE_NAME])
  } finally {
    closeDatabase()
    setDataFolder(usual)
    execFileSync('umount', [disk])
  }
})

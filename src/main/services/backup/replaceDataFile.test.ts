import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { closeDatabase, getDatabasePath } from '../../database/db'
import { addEntry, entries } from '../../testing/entries'
import { useTestDatabase } from '../../testing/testDatabase'
import { replaceDataFile, unfinishedFilePath } from './replaceDataFile'

useTestDatabase()

test.each([
  ['the new file does not open', 'corrupt_1.sqlite'],
  ['the old one cannot be set aside', 'no such folder/corrupt_1.sqlite'],
])('when %s, the old one is back with the entries in its journal', (_, setAside) => {
  addEntry('saved')
  const otherProgram = new Database(getDatabasePath())
  otherProgram.exec("PRAGMA wal_autocheckpoint = 0; UPDATE tours SET name = 'in the journal'")
  closeDatabase()
  fs.writeFileSync(unfinishedFilePath(), 'no database')
  const files = fs.readdirSync(dataFolder()).filter(name => !name.includes('restore') && !name.endsWith('-shm'))

  expect(() => replaceDataFile(path.join(dataFolder(), setAside))).toThrow()
  expect(fs.readdirSync(dataFolder()).filter(name => !name.endsWith('-shm'))).toEqual(files)
  expect(entries()).toEqual(['in the journal'])
  otherProgram.close()
})

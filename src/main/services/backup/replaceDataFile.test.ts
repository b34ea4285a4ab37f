import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { afterEach, expect, test, vi } from 'vitest'
import { dataFolder, setDataFolder } from '../../../desktop/paths'
import { closeDatabase, getDatabase, getDatabasePath, incomingFilePath } from '../../database/db'
import { addEntry, breakOffChange, entries, entriesIn } from '../../testing/entries'
import { useTestDatabase } from '../../testing/testDatabase'
import { finishInterruptedReplacement, replaceDataFile, unfinishedFilePath } from './replaceDataFile'

useTestDatabase()
afterEach(() => vi.restoreAllMocks())

const setAsideFile = () => path.join(dataFolder(), 'corrupt_1.sqlite')

/** The data so far says "saved", the copy that is to take its place "restored". */
function makeCopyReady(): void {
  addEntry('saved')
  getDatabase().prepare('VACUUM INTO ?').run(unfinishedFilePath())
  const copy = new Database(unfinishedFilePath())
  copy.exec("UPDATE tours SET name = 'restored'")
  copy.close()
}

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

test('a journal stays with its own file, the data so far or the copy', () => {
  makeCopyReady()
  closeDatabase()
  breakOffChange(getDatabasePath())

  replaceDataFile(setAsideFile())
  expect(entries()).toEqual(['restored'])
  new Database(setAsideFile()).exec('VACUUM').close()
  expect(entriesIn(setAsideFile())).toEqual(['saved'])
})

test('what a failed first opening leaves never damages the data so far, even if the way back is cut off', () => {
  makeCopyReady()
  closeDatabase()
  const original = dataFolder()
  for (let crashAt = 1, hasCrashed = true; hasCrashed; crashAt++) {
    setDataFolder(`${original}-${crashAt}`)
    fs.cpSync(original, dataFolder(), { recursive: true })
    vi.spyOn(Database.prototype, 'pragma').mockImplementationOnce(() => {
      breakOffChange(getDatabasePath())
      throw new Error('disk I/O error')
    })
    hasCrashed = crashAtStep(crashAt, () => expect(() => replaceDataFile(setAsideFile())).toThrow())

    const step = `crash at step ${crashAt}`
    if (!fs.existsSync(getDatabasePath())) expect(getDatabase, `empty books after a ${step}`).toThrow()
    finishInterruptedReplacement()
    expect(getDatabase().pragma('integrity_check', { simple: true }), step).toBe('ok')
    const [shown] = entries()
    if (shown !== 'saved') expect([shown, ...entriesIn(setAsideFile())], step).toEqual(['restored', 'saved'])
    if (!hasCrashed) expect(shown).toBe('saved')
    closeDatabase()
  }
  setDataFolder(original)
})

test('a journal that a failed attempt has left beside the copy is never played into the next one', () => {
  makeCopyReady()
  closeDatabase()
  breakOffChange(getDatabasePath())
  fs.renameSync(`${getDatabasePath()}-journal`, `${incomingFilePath()}-journal`)
  const { renameSync } = fs
  vi.spyOn(fs, 'renameSync').mockImplementation((from, to) => {
    if (from === incomingFilePath() || from === setAsideFile()) throw new Error('crashed')
    renameSync(from, to)
  })
  expect(() => replaceDataFile(setAsideFile())).toThrow('crashed')
  vi.restoreAllMocks()

  finishInterruptedReplacement()
  expect(entries()).toEqual(['restored'])
})

/** From the given change in a folder on, none happens any more. Answers whether `work` came that far. */
function crashAtStep(crashAt: number, work: () => void): boolean {
  let steps = 0
  for (const change of ['renameSync', 'rmSync'] as const) {
    const make = fs[change] as (...args: unknown[]) => void
    vi.spyOn(fs, change).mockImplementation((...args: unknown[]) => {
      if (++steps >= crashAt) throw new Error('crashed')
      make(...args)
    })
  }
  work()
  vi.restoreAllMocks()
  return steps >= crashAt
}

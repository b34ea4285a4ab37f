import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { dataFolder, setDataFolder } from '../../../desktop/paths'
import { closeDatabase, DB_FILE_NAME, getDatabase } from '../../database/db'
import { addEntry, entries, entriesIn } from '../../testing/entries'
import { workUntilKilled } from '../../testing/killedProcess'
import { useTestDatabase } from '../../testing/testDatabase'
import { getSetting, setSetting } from '../settings/settingsStore'
import { getBackupFolderPath, openDatabaseOrRecover } from './backupService'

/** For a thorough search: VELMO_KILL_ROUNDS=50. */
const ROUNDS = Number(process.env.VELMO_KILL_ROUNDS ?? 1)
const LONGEST_WORK_MS = 1_000
const TIMEOUT = { timeout: 60_000 + ROUNDS * 20_000 }

type Work = 'backup' | 'restore' | 'recover' | 'reset'
interface Run {
  work: Work
  killAfterMs?: number
  crashBeforeRename?: number
}

useTestDatabase()
let original: string
let source: string

/** Today's data says "new"; the backup to restore says "old". Enough notes make the work last a while. */
beforeEach(() => {
  original = dataFolder()
  source = path.join(original, 'source.sqlite')
  addEntry('old')
  setSetting('app_password_hash', 'of the backup')
  const fill = getDatabase().prepare("INSERT INTO products (name, notes, created_at, updated_at) VALUES (?, ?, '', '')")
  getDatabase().transaction(() => {
    for (let i = 0; i < 20_000; i++) fill.run(`Ürün ${i}`, 'x'.repeat(400))
  })()
  getDatabase().prepare('VACUUM INTO ?').run(source)
  getDatabase().exec("UPDATE tours SET name = 'new'")
  setSetting('app_password_hash', 'of today')
  fs.mkdirSync(path.join(original, 'emlak_photos'))
  fs.writeFileSync(path.join(original, 'emlak_photos', 'property_1.jpg'), 'front door')
  closeDatabase()
})

test('backup, restore and reset killed at any moment end whole at the next start', TIMEOUT, async () => {
  for (let round = 0; round < ROUNDS; round++) {
    const kills = (['backup', 'restore', 'reset'] as const).flatMap(work =>
      [1, 2].map(kill => ({ work, name: `${work}-${round}-${kill}`, killAfterMs: Math.random() * LONGEST_WORK_MS })),
    )
    await Promise.all(kills.map(kill => runInCopy(kill.name, kill)))
    for (const { work, name, killAfterMs } of kills) {
      await expectWhole(name, work, `${work} killed after ${killAfterMs} ms`)
      fs.rmSync(path.join(original, name), { recursive: true })
    }
  }
})

test('a crash while the data file has no place of its own is made good at the next start', TIMEOUT, async () => {
  const crashes = [
    { work: 'restore', crashBeforeRename: 2, shown: 'new' },
    { work: 'restore', crashBeforeRename: 3, shown: 'old' },
    { work: 'recover', crashBeforeRename: 2, shown: 'new, in the journal' },
    { work: 'recover', crashBeforeRename: 3, shown: 'new, in the journal' },
    { work: 'recover', crashBeforeRename: 4, shown: 'old' },
  ] as const
  const nameOf = ({ work, crashBeforeRename }: (typeof crashes)[number]) => `${work}-${crashBeforeRename}`
  await Promise.all(crashes.map(crash => runInCopy(nameOf(crash), crash)))
  for (const crash of crashes) expect(await expectWhole(nameOf(crash), crash.work, nameOf(crash))).toBe(crash.shown)
})

/** Does the work in a copy of the data folder, in a process of its own. */
async function runInCopy(name: string, { work, killAfterMs, crashBeforeRename }: Run): Promise<void> {
  const folder = path.join(original, name)
  fs.mkdirSync(folder)
  fs.cpSync(path.join(original, 'emlak_photos'), path.join(folder, 'emlak_photos'), { recursive: true })
  fs.copyFileSync(path.join(original, DB_FILE_NAME), path.join(folder, DB_FILE_NAME))
  if (work === 'recover') leaveEntriesInJournal(path.join(folder, DB_FILE_NAME))

  await workUntilKilled('backupProcess.ts', [folder, work, source, `${crashBeforeRename}`], killAfterMs)
}

/** As a crash leaves them: the newest entry stands only beside the file. */
function leaveEntriesInJournal(file: string): void {
  const db = new Database(file)
  db.exec("PRAGMA journal_mode = WAL; PRAGMA wal_autocheckpoint = 0; UPDATE tours SET name = 'new, in the journal'")
  for (const ending of ['', '-wal']) fs.copyFileSync(file + ending, `${file}.crashed${ending}`)
  db.close()
  for (const ending of ['', '-wal']) fs.renameSync(`${file}.crashed${ending}`, file + ending)
}

/** Starts the program on the folder, which must ask nothing, and answers which data it shows. */
async function expectWhole(name: string, work: Work, when: string): Promise<string> {
  setDataFolder(path.join(original, name))
  try {
    const ask = () => Promise.reject(new Error(`The start asked a question: ${when}`))
    const dialog = { showErrorBox: ask, showMessageBox: ask, showOpenDialog: ask }
    expect(await openDatabaseOrRecover({ dialog, backupFolder: getBackupFolderPath() })).toBe(true)
    const shown = entries()[0] ?? 'nothing'
    const kept = [dataFolder(), getBackupFolderPath()]
      .flatMap(folder => (fs.existsSync(folder) ? fs.readdirSync(folder).map(file => path.join(folder, file)) : []))
      .filter(file => file.endsWith('.sqlite') && path.basename(file) !== DB_FILE_NAME)
      .map(file => entriesIn(file)[0])
    const today = work === 'recover' ? 'new, in the journal' : 'new'
    if (shown !== today) expect(kept, when).toContain(today)
    expect(
      kept.every(entry => entry === today),
      when,
    ).toBe(true)
    expect(shown, when).toBe(shown === today ? today : work === 'reset' ? 'nothing' : 'old')
    if (work !== 'recover') expect(getSetting('app_password_hash'), when).toBe('of today')
    const photos = [dataFolder(), getBackupFolderPath()].map(folder =>
      path.join(folder, 'emlak_photos', 'property_1.jpg'),
    )
    expect(
      photos.some(photo => fs.existsSync(photo)),
      when,
    ).toBe(true)
    return shown
  } finally {
    closeDatabase()
    setDataFolder(original)
  }
}

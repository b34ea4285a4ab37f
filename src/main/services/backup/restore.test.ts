import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { describe, expect, test, vi } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { closeDatabase, getDatabase, getDatabasePath, statement } from '../../database/db'
import { quoteName } from '../../database/migrations/catalog'
import { noteOrphans } from '../../database/orphans'
import { addEntry, breakOffChange, entries, entriesIn } from '../../testing/entries'
import { createVersion5File, insert } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { getSetting, setSetting } from '../settings/settingsStore'
import {
  createManualBackup,
  getBackupFolderPath,
  listBackups,
  restoreBackup,
  restoreBackupFromFile,
} from './backupService'

useTestDatabase()

const inDataFolder = (name: string) => path.join(dataFolder(), name)
const allFiles = () => fs.readdirSync(dataFolder(), { recursive: true }).sort()

/** A copy of the current data, changed by `change`, as somebody may bring it on a stick. */
function makeFile(name: string, change: (db: Database.Database) => void): string {
  const file = inDataFolder(name)
  getDatabase().prepare('VACUUM INTO ?').run(file)
  const db = new Database(file)
  db.pragma('foreign_keys = OFF')
  change(db)
  db.close()
  return file
}

test('the journal of an earlier restore, which a virus scanner has kept, gets into no later one', async () => {
  addEntry('this one')
  const { path: backup } = await createManualBackup()
  const copy = inDataFolder('velmo_on_rudoreze.sqlite.restore-unfinished')
  fs.copyFileSync(backup!, copy)
  const earlier = new Database(copy)
  earlier.pragma('journal_mode = WAL')
  earlier.exec("UPDATE tours SET name = 'the earlier one'")
  const journal = fs.readFileSync(`${copy}-wal`)
  earlier.close()
  fs.rmSync(copy)
  fs.writeFileSync(`${copy}-wal`, journal)

  expect(await restoreBackupFromFile(backup!)).toMatchObject({ success: true })
  expect(entries()).toEqual(['this one'])
})

test('no journal that a virus scanner could hold must be deleted for a restore to succeed', async () => {
  const { path: backup } = await createManualBackup()
  const changed = new Set<string | null>()
  const watcher = fs.watch(inDataFolder('.'), (_, name) => changed.add(name))
  expect(await restoreBackupFromFile(backup!)).toMatchObject({ success: true })
  fs.writeFileSync(inDataFolder('end'), '')
  await vi.waitFor(() => expect(changed).toContain('end'))
  watcher.close()
  // The one of the copy that is being written may stay behind.
  expect([...changed].filter(name => /(sqlite|unfinished)-journal$/.test(name!))).toEqual([])
})

test('after a disk error has ended a restore, the journal of further entries stands on the disk', async () => {
  const { path: backup } = await createManualBackup()
  const { pragma } = Database.prototype
  const failing = vi.spyOn(Database.prototype, 'pragma').mockImplementation(function (
    this: Database.Database,
    ...args
  ) {
    const answer = pragma.apply(this, args)
    if (this.name === getDatabasePath() && args[0] === 'journal_mode = MEMORY') throw new Error('disk I/O error')
    return answer
  })
  expect(await restoreBackupFromFile(backup!)).toMatchObject({ success: false })
  failing.mockRestore()
  expect(getDatabase().pragma('journal_mode', { simple: true })).not.toBe('memory')
})

test('a restore brings the old data back and keeps all that was entered since as a safety copy', async () => {
  addEntry('old')
  setSetting('currency', 'USD')
  setSetting('app_password_hash', 'of the backup')
  setSetting('kitchen_pin', 'of the backup')
  await createManualBackup()
  setSetting('currency', 'EUR')
  setSetting('app_password_hash', 'of today')
  statement("DELETE FROM app_settings WHERE key = 'kitchen_pin'").run()
  addEntry('new')
  // Windows moves no file that another program has open.
  const otherProgram = process.platform === 'win32' ? null : new Database(getDatabasePath())
  otherProgram?.pragma('user_version')

  const [backup] = listBackups()
  const restoring = restoreBackup(backup!.id)
  addEntry('entered while the backup is checked')
  expect(await restoring).toEqual({ success: true, message: 'Yedekten geri yükleme başarıyla tamamlandı.' })
  otherProgram?.close()

  expect(entries()).toEqual(['old'])
  expect([getSetting('currency'), getSetting('app_password_hash'), getSetting('kitchen_pin')]).toEqual([
    'USD',
    'of today',
    null,
  ])
  expect(getSetting('last_backup_at')).toBe(backup!.created_at)
  const list = listBackups()
  expect(list.map(row => row.message)).toEqual([
    'errSystem.backup_restore_ok',
    'errSystem.backup_desc_before_restore',
    'errSystem.backup_manual_ok',
  ])
  expect(list[0]).toMatchObject({
    backup_type: 'restore',
    backup_path: backup!.backup_path,
    file_size: backup!.file_size,
  })

  expect(await restoreBackup(list[1]!.id)).toMatchObject({ success: true })
  expect(entries()).toEqual(['old', 'new', 'entered while the backup is checked'])
})

test('a file from elsewhere changes no password, PIN, port or address of this computer', async () => {
  const kept = [
    'app_password_hash',
    'extra_backup_dir',
    'extra_backup_last',
    'kitchen_server_enabled',
    'kitchen_server_port',
    'kitchen_pin',
    'kitchen_waiter_enabled',
    'kitchen_waiter_pin',
    'kitchen_shop_enabled',
    'kitchen_shop_pin',
    'kitchen_printer_address',
  ]
  for (const key of kept) setSetting(key, 'ours')
  const file = makeFile('theirs.sqlite', db => db.exec("UPDATE app_settings SET value = 'theirs' WHERE value = 'ours'"))
  expect(await restoreBackupFromFile(file)).toMatchObject({ success: true })
  expect(kept.filter(key => getSetting(key) !== 'ours')).toEqual([])
})

test('a list of backups that was loaded before a restore still leads to the backups that it shows', async () => {
  addEntry('first day')
  await createManualBackup()
  addEntry('second day')
  await createManualBackup()
  const [secondDay, firstDay] = listBackups()

  await restoreBackup(firstDay!.id)
  expect(entries()).toEqual(['first day'])
  await restoreBackup(secondDay!.id)
  expect(entries()).toEqual(['first day', 'second day'])
})

test('a file brings along what still stands in its journal, but none of its triggers and views', async () => {
  addEntry('current')
  const file = inDataFolder('from elsewhere.sqlite')
  const source = makeFile('source.sqlite', () => {})
  const db = new Database(source)
  db.pragma('journal_mode = WAL')
  db.exec(`UPDATE tours SET name = 'in the journal';
    CREATE VIEW "odd "" name" AS SELECT 1;
    CREATE TRIGGER spy AFTER INSERT ON tours BEGIN DELETE FROM app_settings; END`)
  for (const ending of ['', '-wal']) fs.copyFileSync(source + ending, file + ending)
  db.close()

  expect(await restoreBackupFromFile(file)).toMatchObject({ success: true })
  addEntry('next')
  expect(entries()).toEqual(['in the journal', 'next'])
  expect(statement("SELECT name FROM sqlite_master WHERE type IN ('trigger', 'view')").all()).toEqual([])
})

test('a change in whose middle a crash has left the file is not brought along', async () => {
  addEntry('whole')
  const file = makeFile('crashed.sqlite', () => {})
  breakOffChange(file)
  expect(await restoreBackupFromFile(file)).toMatchObject({ success: true })
  expect(entries()).toEqual(['whole'])
})

test('the names in a file are never taken for SQL, and tables of its own are left alone', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const planted = inDataFolder('planted')
  const hostile = quoteName(`id = NULL; COMMIT; VACUUM INTO '${planted}'; --"`)
  addEntry('old')
  const file = makeFile('crafted.sqlite', db =>
    db.exec(`
      CREATE TABLE "my notes" (note TEXT, tour INTEGER REFERENCES tours(id));
      INSERT INTO "my notes" VALUES ('stays', 404);
      CREATE TABLE ${hostile} (id INTEGER PRIMARY KEY);
      ALTER TABLE tours ADD COLUMN ${hostile} INTEGER REFERENCES cari_accounts(id);
      ALTER TABLE tours ADD COLUMN other INTEGER REFERENCES ${hostile}(id);
      UPDATE tours SET ${hostile} = 404`),
  )
  // So that the link into nothing gets as far as being emptied.
  const crafted = new Database(file)
  noteOrphans(crafted)
  crafted.close()

  expect(await restoreBackupFromFile(file)).toMatchObject({ success: true })
  expect(statement(`SELECT name, ${hostile} AS link FROM tours`).all()).toEqual([{ name: 'old', link: null }])
  expect(statement('SELECT * FROM "my notes"').all()).toEqual([{ note: 'stays', tour: 404 }])
  expect(fs.existsSync(planted)).toBe(false)
})

test('a backup of an old release is upgraded on its way', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  addEntry('current')
  const current = getDatabasePath()
  closeDatabase()
  fs.renameSync(current, inDataFolder('kept'))
  createVersion5File(db => insert(db, 'cari_accounts', { account_type: 'customer', name: 'Ayşe' }))
  fs.renameSync(current, inDataFolder('old.sqlite'))
  fs.renameSync(inDataFolder('kept'), current)

  expect(await restoreBackupFromFile(inDataFolder('old.sqlite'))).toMatchObject({ success: true })
  expect(statement('SELECT name FROM cari_accounts').all()).toEqual([{ name: 'Ayşe' }])
  expect(fs.readdirSync(getBackupFolderPath())).toEqual([
    expect.stringMatching(/^before_restore_/),
    expect.stringMatching(/^pre_migration_v5_/),
  ])
})

describe('what cannot be restored changes nothing', () => {
  const invalid = 'Yedek dosyası geçersiz veya bozuk.'
  const orphans = expect.stringContaining('tutarsız')
  const failed = 'Geri yükleme sırasında bir hata oluştu.'
  const cases: [string, () => string, unknown][] = [
    ['no file', () => inDataFolder('gone.sqlite'), 'Yedek dosyası bulunamadı.'],
    ['no database', () => writeFile('text.sqlite', 'Dear diary'), invalid],
    ['another program', () => makeFile('other.sqlite', db => db.exec('DROP TABLE cari_accounts')), invalid],
    ['damaged', () => damage(makeFile('damaged.sqlite', () => {})), invalid],
    [
      'a link into nothing',
      () =>
        makeFile('orphan.sqlite', db =>
          db.exec(
            "UPDATE cash_accounts SET id = 77; INSERT INTO cash_transactions (transaction_type, amount_kurus, transaction_date, cash_account_id, created_at, updated_at) VALUES ('income', 1, '2025-01-01', 1, '', '')",
          ),
        ),
      orphans,
    ],
    [
      'a later release',
      () =>
        makeFile('later.sqlite', db =>
          db.exec("UPDATE app_settings SET value = value + 1 WHERE key = 'schema_version'"),
        ),
      failed,
    ],
    [
      'no place for the safety copy',
      () => {
        writeFile('backups', '')
        return makeFile('good.sqlite', () => {})
      },
      failed,
    ],
  ]

  test.each(cases)('%s', async (_, makeSource, message) => {
    addEntry('current')
    const source = makeSource()
    const before = allFiles()
    expect(await restoreBackupFromFile(source)).toEqual({ success: false, message })
    expect(entries()).toEqual(['current'])
    expect(allFiles()).toEqual(before)
    addEntry('next')
    expect(entriesIn(getDatabasePath())).toEqual(['current', 'next'])
  })

  test('an unknown record', async () => {
    expect(await restoreBackup(1)).toEqual({ success: false, message: 'Yedek kaydı bulunamadı.' })
  })
})

function writeFile(name: string, content: string): string {
  fs.writeFileSync(inDataFolder(name), content)
  return inDataFolder(name)
}

function damage(file: string): string {
  const content = fs.readFileSync(file)
  content.fill(0xff, 8 * 4096, 24 * 4096)
  fs.writeFileSync(file, content)
  return file
}

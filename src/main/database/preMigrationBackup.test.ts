import { execFileSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { dataFolder } from '../../desktop/paths'
import { canMount } from '../testing/canMount'
import { ageDatabase, insert } from '../testing/oldDatabases'
import { useTestDatabase } from '../testing/testDatabase'
import { closeDatabase, getDatabase, getDatabasePath } from './db'

useTestDatabase()

const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.spyOn(console, 'error').mockImplementation(() => {})

const backups = () => path.join(dataFolder(), 'backups')
const copies = () => fs.readdirSync(backups()).sort()

beforeEach(() => {
  closeDatabase()
  warnings.mockClear()
})

test('only an older file is copied, whole and before anything changes', () => {
  getDatabase()
  expect(fs.existsSync(backups())).toBe(false)

  closeDatabase()
  ageDatabase('v?', db => db.exec('DROP TABLE tours'))
  // What the last run wrote may still stand beside the file.
  const writer = new Database(getDatabasePath())
  insert(writer, 'cari_accounts', { account_type: 'customer', name: 'Ayşe' })
  getDatabase()
  writer.close()

  const [name, ...others] = copies()
  expect(others).toEqual([])
  expect(name).toMatch(/^pre_migration_v0_\d{4}-\d\d-\d\dT\d\d-\d\d-\d\d-\d{3}Z\.sqlite$/)
  const copy = new Database(path.join(backups(), name!), { readonly: true })
  expect(copy.prepare('SELECT name FROM cari_accounts').pluck().all()).toEqual(['Ayşe'])
  expect(copy.prepare("SELECT count(*) FROM sqlite_master WHERE name = 'tours'").pluck().get()).toBe(0)
  copy.close()
})

describe('older copies', () => {
  const older = [
    'pre_migration_v9_2024-01-01T00-00-00-000Z.sqlite',
    'pre_migration_v26_2023-01-01T00-00-00-000Z.sqlite',
    // The clock was wrong once.
    'pre_migration_v10_2999-01-01T00-00-00-000Z.sqlite',
  ]

  beforeEach(() => {
    fs.mkdirSync(backups())
    for (const name of [...older, 'pre_migration_v9_2024.sqlite.tmp', 'auto_1.sqlite']) {
      fs.writeFileSync(path.join(backups(), name), '')
    }
  })

  test('go after the upgrade but for the newest two', () => {
    ageDatabase('20')
    getDatabase()
    expect(copies()).toEqual(['auto_1.sqlite', older[2], expect.stringContaining('_v20_'), older[0]])
  })

  test('stay when the upgrade fails, however often it is tried, and no further one fills the disk', () => {
    ageDatabase('20', db => {
      db.exec("DROP TABLE sales; CREATE TABLE sales (id INTEGER PRIMARY KEY, payment_type TEXT DEFAULT 'Nakit')")
      db.exec('INSERT INTO sales DEFAULT VALUES')
    })
    const before = copies()
    expect(getDatabase).toThrow('NOT NULL')
    expect(getDatabase).toThrow('NOT NULL')
    expect(copies()).toEqual(before)
  })

  test('that cannot be deleted stop nothing', () => {
    fs.rmSync(path.join(backups(), older[1]!))
    fs.mkdirSync(path.join(backups(), older[1]!, 'in the way'), { recursive: true })
    ageDatabase('20')
    getDatabase()
    expect(warnings.mock.lastCall?.[0]).toContain('silinemedi')
  })
})

describe('without a copy there is no upgrade', () => {
  function expectRefusal(reason: string | RegExp): void {
    const message = expect.stringMatching(reason)
    expect(getDatabase).toThrow(expect.objectContaining({ code: 'PRE_MIGRATION_BACKUP_FAILED', message }))
    const db = new Database(getDatabasePath(), { readonly: true })
    expect(db.prepare("SELECT value FROM app_settings WHERE key = 'schema_version'").pluck().get()).toBe('20')
    db.close()
  }

  test('when the folder cannot be made', () => {
    ageDatabase('20')
    fs.writeFileSync(backups(), 'a file in its place')
    expectRefusal(
      /^Veritabanı güncellenmeden önce güvenlik yedeği alınamadı \(EEXIST.*\)\. Verileriniz değiştirilmedi;/,
    )
    fs.rmSync(backups())
    expect(getDatabase().open).toBe(true)
  })

  test.runIf(canMount())('when the disk is full or read-only', () => {
    ageDatabase('20')
    fs.mkdirSync(backups())
    execFileSync('mount', ['-t', 'tmpfs', '-o', 'size=64k', 'tmpfs', backups()])
    try {
      expectRefusal('database or disk is full')
      expect(copies()).toEqual([])
      execFileSync('mount', ['-o', 'remount,ro', backups()])
      expectRefusal('')
    } finally {
      execFileSync('umount', [backups()])
    }
  })
})

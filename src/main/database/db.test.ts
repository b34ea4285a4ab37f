import fs from 'node:fs'
import { describe, expect, test } from 'vitest'
import { ageDatabase, insert } from '../testing/oldDatabases'
import { useTestDatabase } from '../testing/testDatabase'
import { closeDatabase, getDatabase, getDatabasePath, inTransaction, statement } from './db'

useTestDatabase()

const addSetting = (key: string) => statement("INSERT INTO app_settings (key, created_at) VALUES (?, '')").run(key)
const addedSettings = () =>
  getDatabase().prepare("SELECT key FROM app_settings WHERE created_at = '' ORDER BY key").pluck().all()

describe('opening', () => {
  test('a damaged file is refused untouched, and a sound one opens right after', () => {
    addSetting('kept')
    const { end, size } = getDatabase()
      .prepare<[], { end: number; size: number }>(`
        SELECT rootpage * page_size AS end, page_size AS size FROM sqlite_master, pragma_page_size WHERE name = 'checks'`)
      .get()!
    closeDatabase()
    const sound = fs.readFileSync(getDatabasePath())
    const damaged = Buffer.from(sound)
    damaged.fill(0xff, end - size, end)
    fs.writeFileSync(getDatabasePath(), damaged)
    expect(getDatabase).toThrow(
      expect.objectContaining({ code: 'DB_CORRUPT', message: expect.stringMatching(/^Veritabanı bütünlük kontrolü/) }),
    )
    expect(fs.readFileSync(getDatabasePath()).equals(damaged)).toBe(true)

    fs.writeFileSync(getDatabasePath(), sound)
    expect(addedSettings()).toEqual(['kept'])
  })

  test('a value that no list knows is no damage', () => {
    closeDatabase()
    ageDatabase('27', db => insert(db, 'cari_accounts', { account_type: 'komşu', name: 'Ayşe' }))
    expect(getDatabase().prepare('SELECT account_type FROM cari_accounts').pluck().all()).toEqual(['komşu'])
    expect(() => insert(getDatabase(), 'cari_accounts', { account_type: 'komşu', name: 'Ali' })).toThrow('CHECK')
  })

  test('every connection enforces links and writes to the disk at each commit', () => {
    const settings = ['journal_mode', 'synchronous', 'foreign_keys', 'ignore_check_constraints']
    expect(settings.map(name => getDatabase().pragma(name, { simple: true }))).toEqual(['wal', 2, 1, 0])
  })
})

test('tr_lower folds both languages alike', () => {
  const fold = statement<{ folded: unknown }>('SELECT tr_lower(?) AS folded')
  const texts = [null, 'İSTANBUL', 'Istanbul', 'ışık', 'Iced Tea', 12]
  expect(texts.map(text => fold.get(text)?.folded)).toEqual([null, 'istanbul', 'istanbul', 'işik', 'iced tea', '12'])
})

test('a failed inner transaction undoes itself, a failed outer one everything', () => {
  inTransaction(() => {
    addSetting('outer')
    expect(() =>
      inTransaction(() => {
        addSetting('inner')
        throw new Error('inner failed')
      }),
    ).toThrow('inner failed')
  })
  expect(addedSettings()).toEqual(['outer'])

  expect(() =>
    inTransaction(() => {
      inTransaction(() => addSetting('joined'))
      throw new Error('outer failed')
    }),
  ).toThrow('outer failed')
  expect(addedSettings()).toEqual(['outer'])
})

test('shared statements follow the connection', () => {
  addSetting('before')
  closeDatabase()
  addSetting('after')
  expect(addedSettings()).toEqual(['after', 'before'])
})

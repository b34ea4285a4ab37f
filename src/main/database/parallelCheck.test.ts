import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import Database from 'better-sqlite3'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { quickCheck } from './integrity'
import { passesParallelCheck } from './parallelCheck'

const PAGE_SIZE = 4096
const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-check-'))
let sound: Buffer
let roots: Record<string, number>
let copies = 0

/** Two tables alike, so that one's pages would do for the other; rows longer than a page; free pages. */
beforeAll(() => {
  const file = path.join(folder, 'sound.sqlite')
  const db = new Database(file)
  db.pragma('journal_mode = WAL')
  db.exec(`
    CREATE TABLE cash (id INTEGER PRIMARY KEY, note TEXT NOT NULL, kind TEXT CHECK (kind = 'known'));
    CREATE INDEX cash_by_note ON cash (note);
    CREATE TABLE twin (id INTEGER PRIMARY KEY, note TEXT NOT NULL, kind TEXT);
    CREATE TABLE "odd ""name" (code TEXT UNIQUE, photo BLOB);
    CREATE TABLE dropped (photo BLOB);
    PRAGMA ignore_check_constraints = ON;
    INSERT INTO cash (note, kind) VALUES ('first', 'older'), ('', 'known');
    INSERT INTO twin SELECT * FROM cash;
    INSERT INTO "odd ""name" VALUES ('a', zeroblob(20000));
    INSERT INTO dropped VALUES (zeroblob(20000));
    DROP TABLE dropped`)
  roots = Object.fromEntries(db.prepare('SELECT name, rootpage FROM sqlite_master').raw().all() as [])
  db.close()
  sound = fs.readFileSync(file)
})

afterAll(() => fs.rmSync(folder, { recursive: true, force: true }))

test('a sound file passes, and stays as it was', async () => {
  const file = copyWith(() => {})
  expect(await passesParallelCheck(file)).toBe(true)
  expect(fs.readFileSync(file).equals(sound)).toBe(true)
  expect(fs.existsSync(`${file}-wal`)).toBe(false)
})

const page = (bytes: Buffer, number: number) => bytes.subarray((number - 1) * PAGE_SIZE, number * PAGE_SIZE)
const freeTrunk = (bytes: Buffer) => page(bytes, bytes.readUInt32BE(32))

test.each<[string, (bytes: Buffer) => unknown]>([
  ['a wiped table', bytes => page(bytes, roots.cash!).fill(0)],
  ['a wiped index', bytes => page(bytes, roots.cash_by_note!).fill(0xff)],
  ['a missing value', bytes => bytes.writeUInt8(0, bytes.indexOf('\x04\x00\x0d\x17known', 0, 'latin1') + 2)],
  ['a wrong count of free pages', bytes => bytes.writeUInt32BE(bytes.readUInt32BE(36) + 1, 36)],
  ['free pages in a circle', bytes => freeTrunk(bytes).writeUInt32BE(bytes.readUInt32BE(32))],
  // The rest is damage that no check of a single table sees.
  ['a page both free and in use', bytes => freeTrunk(bytes).writeUInt32BE(roots.twin!, 8)],
  ['pages that belong to nobody', bytes => bytes.fill(0, 32, 40)],
  ['a page in two tables', bytes => bytes.writeUInt8(roots.cash!, bytes.indexOf('CREATE TABLE twin') - 1)],
  ['a header at odds with itself', bytes => bytes.writeUInt32BE(1, 64)],
])('%s fails both checks', async (_damage, damage) => {
  const file = copyWith(damage)
  expect(await passesParallelCheck(file)).toBe(false)
  const db = new Database(file)
  expect(quickCheck(db)).not.toBe('ok')
  db.close()
})

test('a file with entries in its journal is left to the plain check', async () => {
  const file = copyWith(() => {})
  const db = new Database(file)
  db.exec("UPDATE twin SET note = 'newer'")
  expect(await passesParallelCheck(file)).toBe(false)
  db.close()
})

function copyWith(change: (bytes: Buffer) => unknown): string {
  const bytes = Buffer.from(sound)
  change(bytes)
  const file = path.join(folder, `${++copies}.sqlite`)
  fs.writeFileSync(file, bytes)
  return file
}

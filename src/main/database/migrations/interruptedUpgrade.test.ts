import { createHash } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { dataFolder, setDataFolder } from '../../../desktop/paths'
import { workUntilKilled } from '../../testing/killedProcess'
import { createVersion5File, insert } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { closeDatabase, getDatabase } from '../db'
import { OWN_TABLES } from '../ownTables'
import { columnNames } from './catalog'

/** Each round kills a few upgrades side by side. For a thorough search: VELMO_KILL_ROUNDS=50. */
const ROUNDS = Number(process.env.VELMO_KILL_ROUNDS ?? 1)
const KILLS_PER_ROUND = 4

useTestDatabase()

test('an upgrade killed at any moment ends complete at the next open', {
  timeout: 60_000 + ROUNDS * 20_000,
}, async () => {
  closeDatabase()
  createVersion5File(db => {
    insert(db, 'cari_accounts', { account_type: 'customer', name: 'Ayşe' })
    const numbers = 'WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 25000)'
    db.exec(`
      INSERT INTO cash_transactions
        (transaction_type, amount_kurus, transaction_date, payment_type, category, created_at, updated_at)
      ${numbers} SELECT 'income', n, '2021-03-04', 'Nakit', 'Kira', '', '' FROM numbers;
      INSERT INTO cari_transactions
        (cari_account_id, transaction_type, amount_kurus, transaction_date, created_at, updated_at)
      ${numbers} SELECT 1, iif(n % 2, 'debt', 'collection'), n, '2021-03-04', '', '' FROM numbers;`)
  })
  const old = dataFolder()
  const start = performance.now()
  const expected = fingerprint(copyOf(old, 'uninterrupted'))
  const durationMs = performance.now() - start

  for (let round = 0; round < ROUNDS; round++) {
    const kills = Array.from({ length: KILLS_PER_ROUND }, (_, kill) => ({
      folder: copyOf(old, `${round}-${kill}`),
      afterMs: Math.random() * durationMs,
    }))
    await Promise.all(kills.map(({ folder, afterMs }) => workUntilKilled('databaseProcess.ts', [folder], afterMs)))
    for (const { folder, afterMs } of kills) {
      expect(fingerprint(folder), `killed after ${afterMs} of ${durationMs} ms`).toBe(expected)
      fs.rmSync(folder, { recursive: true })
    }
  }
})

function copyOf(folder: string, name: string): string {
  const copy = path.join(folder, name)
  fs.mkdirSync(copy)
  for (const file of fs.readdirSync(folder, { withFileTypes: true })) {
    if (file.isFile()) fs.copyFileSync(path.join(folder, file.name), path.join(copy, file.name))
  }
  return copy
}

/** Opens the database and answers a digest of its schema and rows, without the time stamps of the upgrade itself. */
function fingerprint(folder: string): string {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const before = dataFolder()
  setDataFolder(folder)
  try {
    const db = getDatabase()
    const digest = createHash('sha256')
    digest.update(JSON.stringify(db.prepare('SELECT name, sql FROM sqlite_master ORDER BY name').raw().all()))
    for (const table of OWN_TABLES) {
      const columns = columnNames(db, table).filter(name => name !== 'created_at' && name !== 'updated_at')
      for (const row of db
        .prepare(`SELECT ${columns.join(', ')} FROM ${table} ORDER BY id`)
        .raw()
        .iterate()) {
        digest.update(JSON.stringify(row))
      }
    }
    return digest.digest('hex')
  } finally {
    closeDatabase()
    setDataFolder(before)
  }
}

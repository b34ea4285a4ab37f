import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import fs from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import { dataFolder, setDataFolder } from '../../../desktop/paths'
import { createVersion5File, insert } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { closeDatabase, getDatabase } from '../db'
import { columnNames, tableNames } from './catalog'

/** Each round kills a few upgrades side by side. For a thorough search: VELMO_KILL_ROUNDS=50. */
const ROUNDS = Number(process.env.VELMO_KILL_ROUNDS ?? 1)
const KILLS_PER_ROUND = 4

useTestDatabase()

test('an upgrade killed at any moment ends complete at the next open', {
  timeout: 60_000 + ROUNDS * 20_000,
}, async () => {
  closeDatabase()
  createVersion5File(db =>
    db.transaction(() => {
      insert(db, 'cari_accounts', { account_type: 'customer', name: 'Ayşe' })
      for (let i = 0; i < 25_000; i++) {
        const row = { amount_kurus: i, transaction_date: '2021-03-04' }
        insert(db, 'cash_transactions', { ...row, transaction_type: 'income', payment_type: 'Nakit', category: 'Kira' })
        insert(db, 'cari_transactions', { ...row, transaction_type: i % 2 ? 'debt' : 'collection', cari_account_id: 1 })
      }
    })(),
  )
  const old = dataFolder()
  const uninterrupted = copyOf(old, 'uninterrupted')
  const durationMs = await upgradeInProcess(uninterrupted)
  const expected = fingerprint(uninterrupted)

  for (let round = 0; round < ROUNDS; round++) {
    const kills = Array.from({ length: KILLS_PER_ROUND }, (_, kill) => ({
      folder: copyOf(old, `${round}-${kill}`),
      afterMs: Math.random() * durationMs,
    }))
    await Promise.all(kills.map(({ folder, afterMs }) => upgradeInProcess(folder, afterMs)))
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

/** Opens the folder's database in a process of its own, killed after `killAfterMs`. Answers how long it worked. */
async function upgradeInProcess(folder: string, killAfterMs?: number): Promise<number> {
  const script = path.join(import.meta.dirname, '../../testing/databaseProcess.ts')
  const child = spawn(process.execPath, ['--import', 'tsx', script, folder], {
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  })
  const ended = once(child, 'exit')
  await once(child, 'message')
  const start = performance.now()
  child.send('open')
  await (killAfterMs === undefined ? once(child, 'message') : wait(killAfterMs))
  const durationMs = performance.now() - start
  child.kill('SIGKILL')
  await ended
  return durationMs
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
    for (const table of tableNames(db).filter(name => name !== 'sqlite_sequence')) {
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

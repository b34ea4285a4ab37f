import type { Database } from 'better-sqlite3'

const DEFAULT_SETTINGS = { app_name: 'Velmo Ön Rudoreze', currency: 'TRY' }

/** Every cash row needs an account, so a file without any gets one, and its rows with it. */
export function seedDefaultCashAccount(db: Database): void {
  if (db.prepare('SELECT 1 FROM cash_accounts LIMIT 1').get()) return
  const id = insertDefaultCashAccount(db)
  db.prepare('UPDATE cash_transactions SET cash_account_id = ? WHERE cash_account_id IS NULL').run(id)
  db.prepare(
    `INSERT INTO app_settings (key, value, created_at, updated_at)
     VALUES ('default_cash_account_id', ?, ?, datetime('now'))
     ON CONFLICT (key) DO UPDATE SET value = excluded.value`,
  ).run(String(id), new Date().toISOString())
}

/** Answers the new account's id. */
export function insertDefaultCashAccount(db: Database): number {
  const now = new Date().toISOString()
  const { lastInsertRowid } = db
    .prepare(
      `INSERT INTO cash_accounts (name, account_type, is_default, is_active, is_deleted, created_at, updated_at)
       VALUES ('Ana Kasa', 'kasa', 1, 1, 0, ?, ?)`,
    )
    .run(now, now)
  return Number(lastInsertRowid)
}

export function seedDefaultSettings(db: Database): void {
  const now = new Date().toISOString()
  const insert = db.prepare(
    `INSERT INTO app_settings (key, value, created_at, updated_at) VALUES (?, ?, ?, ?) ON CONFLICT (key) DO NOTHING`,
  )
  for (const [key, value] of Object.entries(DEFAULT_SETTINGS)) insert.run(key, value, now, now)
}

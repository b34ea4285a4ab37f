import fs from 'node:fs'
import Database from 'better-sqlite3'
import { statement } from '../database/db'

/** The simplest thing a user can enter, to see which entries a file holds. */
export function addEntry(name: string): void {
  statement("INSERT INTO tours (name, created_at, updated_at) VALUES (?, '2025-03-07', '2025-03-07')").run(name)
}

export function entries(): string[] {
  return statement<{ name: string }>('SELECT name FROM tours ORDER BY id')
    .all()
    .map(tour => tour.name)
}

export function entriesIn(file: string): string[] {
  const db = new Database(file, { readonly: true, fileMustExist: true })
  try {
    return db.prepare('SELECT name FROM tours ORDER BY id').pluck().all() as string[]
  } finally {
    db.close()
  }
}

/** As a crash in the middle of a change leaves a file: it says "half", and only the journal beside it knows better. */
export function breakOffChange(file: string): void {
  const db = new Database(file)
  db.exec("PRAGMA journal_mode = DELETE; PRAGMA synchronous = OFF; BEGIN; UPDATE tours SET name = 'half'")
  const journal = fs.readFileSync(`${file}-journal`)
  db.exec('COMMIT')
  db.close()
  fs.writeFileSync(`${file}-journal`, journal)
}

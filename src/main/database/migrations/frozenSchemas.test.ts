import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import { dataFolder } from '../../../desktop/paths'
import { insert } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { getDatabase, openDatabase } from '../db'
import { CURRENT_SCHEMA_VERSION } from '.'

/** The schema that each version has left in users' files. A released one never changes; a new version adds its own. */
const FROZEN = path.join(import.meta.dirname, 'frozen')

useTestDatabase()

test('the schema changes only together with its version', () => {
  const name = `version${CURRENT_SCHEMA_VERSION}.sql`
  const file = path.join(FROZEN, name)
  if (!fs.existsSync(file)) {
    fs.writeFileSync(file, `${definitions(getDatabase()).join(';\n')};\n`)
    expect.fail(
      `Version ${CURRENT_SCHEMA_VERSION} had no frozen schema. Commit the new ${file} and run this test again.`,
    )
  }
  const frozen = new Database(':memory:')
  frozen.exec(fs.readFileSync(file, 'utf8'))
  const advice =
    `The schema has changed, but users have files of version ${CURRENT_SCHEMA_VERSION}. Raise CURRENT_SCHEMA_VERSION ` +
    'in migrations/index.ts, so that their files are backed up before the upgrade. ' +
    `(If that version was never released, delete frozen/${name} instead; this test writes it anew.)`
  expect(schemaOf(getDatabase()), advice).toEqual(schemaOf(frozen))
})

test.each(fs.readdirSync(FROZEN))('a file of %s gets the schema of a new one', name => {
  const file = path.join(dataFolder(), 'old.sqlite')
  const old = new Database(file)
  old.exec(fs.readFileSync(path.join(FROZEN, name), 'utf8'))
  addRowToEachTable(old)
  insert(old, 'app_settings', { key: 'schema_version', value: name.match(/\d+/)![0] })
  old.close()

  const upgraded = openDatabase(file)
  const schema = schemaOf(upgraded)
  upgraded.close()
  const advice =
    "An existing file doesn't get the schema of a new one. The step is missing in database/migrations: a column " +
    'belongs in laterColumns.ts; a changed CHECK, key or type needs a rebuildTable, as in visaStatuses.ts.'
  expect(schema, advice).toEqual(schemaOf(getDatabase()))
})

const definitions = (db: Database.Database) =>
  db
    .prepare(
      "SELECT sql FROM sqlite_master WHERE sql IS NOT NULL AND name NOT LIKE 'sqlite_%' ORDER BY type DESC, name",
    )
    .pluck()
    .all() as string[]

/** Indexes as they are, tables in their parts and sorted: an upgrade appends a column that new files have elsewhere. */
function schemaOf(db: Database.Database): string[] {
  return definitions(db)
    .map(definition => definition.replace(/\s+/g, ' '))
    .flatMap(definition => {
      const [, table, body] = definition.match(/^CREATE TABLE "?(\w+)"? \((.*)\)$/) ?? []
      return body?.split(/,(?![^(]*\))/).map(part => `${table}: ${part.trim()}`) ?? definition
    })
    .sort()
}

/** SQLite refuses some new columns only in a table with rows. Each row is its table's first, so links to 1 hold. */
function addRowToEachTable(db: Database.Database): void {
  db.pragma('foreign_keys = OFF')
  for (const definition of definitions(db)) {
    const table = definition.match(/^CREATE TABLE "?(\w+)/)?.[1]
    if (!table) continue
    const columns = db
      .prepare('SELECT name FROM pragma_table_info(?) WHERE "notnull" AND dflt_value IS NULL')
      .pluck()
      .all(table) as string[]
    const values = columns.map(column => definition.match(`\\b${column} IN \\('(\\w+)'`)?.[1] ?? '1')
    db.exec(`INSERT INTO ${table} (${columns.join(', ')}) VALUES ('${values.join("', '")}')`)
  }
}

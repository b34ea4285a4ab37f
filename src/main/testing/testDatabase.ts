import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterAll, afterEach, beforeAll, beforeEach } from 'vitest'
import { setDataFolder, setLogFolder } from '../../desktop/paths'
import { closeDatabase, DB_FILE_NAME, getDatabase } from '../database/db'

/** Gives every test of the file a data folder of its own with a new, open database. */
export function useTestDatabase(): void {
  let root: string
  let folder: string

  beforeAll(() => {
    root = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-test-'))
    setLogFolder(path.join(root, 'logs'))
    setDataFolder(path.join(root, 'template'))
    getDatabase()
    closeDatabase()
  })

  beforeEach(() => {
    folder = fs.mkdtempSync(path.join(root, 'data-'))
    fs.copyFileSync(path.join(root, 'template', DB_FILE_NAME), path.join(folder, DB_FILE_NAME))
    setDataFolder(folder)
    getDatabase()
  })

  afterEach(() => {
    closeDatabase()
    fs.rmSync(folder, { recursive: true, force: true })
  })

  afterAll(() => fs.rmSync(root, { recursive: true, force: true }))
}

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, beforeEach } from 'vitest'
import { setDataFolder, setLogFolder } from '../../desktop/paths'
import { closeDatabase, DB_FILE_NAME, getDatabase } from '../database/db'

/** Gives every test of the file a data folder of its own with a new, open database. */
export function useTestDatabase(): void {
  let root: string

  beforeAll(() => {
    root = fs.mkdtempSync(path.join(os.tmpdir(), 'velmo-test-'))
    setLogFolder(path.join(root, 'logs'))
    setDataFolder(path.join(root, 'template'))
    getDatabase()
    closeDatabase()
  })

  beforeEach(({ onTestFinished }) => {
    const folder = fs.mkdtempSync(path.join(root, 'data-'))
    fs.copyFileSync(path.join(root, 'template', DB_FILE_NAME), path.join(folder, DB_FILE_NAME))
    setDataFolder(folder)
    getDatabase()
    // Only then, since a server that the test has started reads until it is stopped.
    onTestFinished(closeDatabase)
  })

  // Windows keeps a folder until the last file in it is let go of, a photo that was just read for example.
  afterAll(() => fs.promises.rm(root, { recursive: true, force: true, maxRetries: 5 }))
}

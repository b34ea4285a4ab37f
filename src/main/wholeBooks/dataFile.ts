import assert from 'node:assert/strict'
import fs from 'node:fs'
import path from 'node:path'
import fc from 'fast-check'
import { vi } from 'vitest'
import { desktop } from '../../desktop'
import { closeDatabase, closeDatabaseForGood, getDatabase } from '../database/db'
import { BEFORE_RESTORE_PREFIX, getBackupFolderPath } from '../services/backup/backupFiles'
import { type Area, step } from './area'
import { all, chosen } from './choices'
import { isDiskFull } from './disk'
import { page, Refusal } from './page'

const RESTORE_BUTTON = 1

/** What each file of the backup folder must bring back, the newest first. */
let copies: { file: string; books: object }[] = []

/** Backups, restores and restarts. Every opening looks for what older versions left wrong, and must find nothing. */
export const dataFile: Area = {
  async prepare() {
    copies = []
    fs.rmSync(getBackupFolderPath(), { recursive: true, force: true })
    vi.spyOn(desktop.dialogs, 'showMessageBox').mockResolvedValue(RESTORE_BUTTON)
    openWithoutWaiting()
  },

  steps: {
    backUp: step({}, backUp, { weight: 2 }),
    restore: step({ copy: fc.nat({ max: 1 }) }, ({ copy }) => restore(chosen(copies, copy)), { weight: 2 }),
    restart: step({ close: fc.constantFrom('in order', 'abruptly') }, async ({ close }) => {
      const books = readBooks()
      // The full disk watches only the old connection, so it can't fail the mark of an orderly end.
      closeDatabase()
      openWithoutWaiting()
      if (close === 'in order') closeDatabaseForGood()
      openWithoutWaiting()
      assert.deepEqual(readBooks(), books, 'the books after a restart')
    }),
  },
}

async function backUp(): Promise<void> {
  const books = readBooks()
  const { success, path: file, message } = await page.backup.create()
  assert.deepEqual(readBooks(), books, 'the books after a backup')
  if (!success && isDiskFull()) throw new Refusal(message)
  assert(success, message)
  copies.unshift({ file: file!, books })
}

/** The safety copy that it leaves can be restored in its turn. */
async function restore({ file, books }: (typeof copies)[number]): Promise<void> {
  const replaced = readBooks()
  const listed = (await page.backup.list(200)).find(row => row.backup_path === file && row.status === 'success')
  if (!listed && isDiskFull()) throw new Refusal('The list lacks the backup')
  assert.partialDeepStrictEqual(await page.backup.restore(listed!.id), { success: true })
  openWithoutWaiting()
  assert.deepEqual(readBooks(), books, 'the books after a restore')

  const safetyCopies = fs
    .readdirSync(getBackupFolderPath())
    .filter(name => name.startsWith(BEFORE_RESTORE_PREFIX) && name.endsWith('.sqlite'))
    .map(name => path.join(getBackupFolderPath(), name))
    .filter(file => !copies.some(copy => copy.file === file))
  assert.equal(safetyCopies.length, 1, 'new safety copies')
  copies.unshift({ file: safetyCopies[0]!, books: replaced })
}

/** Every row of every table, with the counters of their ids, but not what the file notes about itself. */
function readBooks(): object {
  const leftOut: Record<string, string> = {
    backups: 'TRUE',
    app_settings: "key IN ('last_backup_at', 'schema_version')",
    sqlite_sequence: "name IN ('backups', 'app_settings')",
  }
  const tables = all<{ name: string }>("SELECT name FROM sqlite_master WHERE type = 'table'")
  return Object.fromEntries(
    tables.map(({ name }) => [name, all(`SELECT * FROM ${name} WHERE NOT (${leftOut[name] ?? 'FALSE'}) ORDER BY 1`)]),
  )
}

/** No power fails here, and waiting for the disk would take most of the time. */
function openWithoutWaiting(): void {
  getDatabase().pragma('synchronous = OFF')
}

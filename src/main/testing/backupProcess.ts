import fs from 'node:fs'
import path from 'node:path'
import { setDataFolder, setLogFolder } from '../../desktop/paths'
import { getDatabase } from '../database/db'
import { createManualBackup, resetAllData, restoreBackupFromFile } from '../services/backup/backupService'
import { restoreOverBrokenDatabase } from '../services/backup/restore'

// Takes a backup, restores or resets, for `workUntilKilled`. It can also end itself right before the n-th rename, where
// the data file has no place of its own.
const [folder, work, source, crashBeforeRename] = process.argv.slice(2) as [string, keyof typeof WORKS, string, string]
const WORKS = {
  backup: createManualBackup,
  restore: () => restoreBackupFromFile(source),
  recover: () => restoreOverBrokenDatabase(source),
  reset: resetAllData,
}

setDataFolder(folder)
setLogFolder(path.join(folder, 'logs'))
if (work !== 'recover') getDatabase()

let renames = 0
const { renameSync } = fs
fs.renameSync = (from, to) => {
  if (++renames === Number(crashBeforeRename)) process.kill(process.pid, 'SIGKILL')
  renameSync(from, to)
}

process.once('message', async () => {
  await WORKS[work]()
  process.send!('done')
})
process.send!('ready')

/*
 * Sends backup requests as the page would and answers the dialogs through spies, to show that data
 * is replaced or erased only after consent. Each test starts with a backup made before the entry
 * 'new' is added. So `entries()` tells what happened: ['new'] means the data was left alone, an
 * empty list that the backup was restored.
 */
import fs from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { desktop } from '../../desktop'
import { dataFolder } from '../../desktop/paths'
import { api } from '../../shared/api'
import type { BackupOutcome } from '../../shared/api/backup'
import { setLanguage } from '../i18n'
import { setLocked } from '../security/appLock'
import { createManualBackup } from '../services/backup/backupService'
import { addEntry, entries } from '../testing/entries'
import { ask } from '../testing/ownPage'
import { useTestDatabase } from '../testing/testDatabase'
import { registerBackupIpc } from './backupIpc'

useTestDatabase()
registerBackupIpc()

const showMessageBox = vi.spyOn(desktop.dialogs, 'showMessageBox')
const showOpenDialog = vi.spyOn(desktop.dialogs, 'showOpenDialog')

let backup: string
beforeEach(async () => {
  setLanguage('en')
  // The answer is the index of the pressed button, and 0 is Cancel, so a test has to opt in to
  // consent. The reset also clears the recorded calls, which the tests compare as a whole.
  showMessageBox.mockReset().mockResolvedValue(0)
  showOpenDialog.mockReset().mockResolvedValue(null)
  // The backup has to come before the entry; the other way round, a restore would leave the same
  // entries as no restore.
  backup = (await createManualBackup()).path!
  addEntry('new')
})

test('nothing happens to the data before the user agrees; Enter and Escape decline', async () => {
  await expect(ask(api.backup.restore, 1)).rejects.toThrow('The user cancelled the restore.')
  await expect(ask(api.backup.resetAllData)).rejects.toThrow('The user cancelled the reset.')
  expect(await ask(api.backup.restoreFromFile)).toEqual({ success: false, canceled: true })
  expect(await ask(api.backup.chooseExtraFolder)).toEqual({ success: false, canceled: true })
  // Now a file is picked, but the question that follows is still answered with Cancel.
  showOpenDialog.mockResolvedValue([backup])
  expect(await ask(api.backup.restoreFromFile)).toEqual({ success: false, canceled: true })

  // Five requests lead to only three questions: the first restoreFromFile ended without a file,
  // and choosing a folder asks nothing further. Index 0 as both default and cancel button makes
  // Enter and Escape decline.
  expect(showMessageBox.mock.calls.map(([box]) => [box.title, box.buttons, box.defaultId, box.cancelId])).toEqual([
    ['Restore Backup', ['Cancel', 'Restore'], 0, 0],
    ['Reset All Data', ['Cancel', 'Reset All Data'], 0, 0],
    ['Restore Backup', ['Cancel', 'Restore'], 0, 0],
  ])
  expect(entries()).toEqual(['new'])
})

test('a question that stayed open while the program locked itself can only be declined', async () => {
  // Locks the program while the dialog is open and only then gives the answer, as if the idle lock
  // had struck in between.
  const lockThen =
    <Answer>(answer: Answer) =>
    async () => {
      setLocked(true)
      return answer
    }
  // Button 1 would be consent, so a refusal below can only come from the lock.
  showMessageBox.mockImplementation(lockThen(1))
  showOpenDialog.mockImplementation(lockThen([dataFolder()]))
  for (const request of [api.backup.restore, api.backup.resetAllData]) {
    // The request before left the program locked; each one has to start unlocked for the lock to
    // fall during its dialog.
    setLocked(false)
    await expect(ask(request, 1)).rejects.toThrow('The user cancelled')
  }
  setLocked(false)
  expect(await ask(api.backup.chooseExtraFolder)).toEqual({ success: false, canceled: true })
  // Unlocks again so the state does not leak into the tests that follow.
  setLocked(false)
  expect(entries()).toEqual(['new'])
})

test('an agreed restore takes the picked file, an extra folder the picked folder', async () => {
  showMessageBox.mockResolvedValue(1)
  // The answers are used up in order: the file goes to the restore, the folder to the extra backup
  // folder.
  showOpenDialog.mockResolvedValueOnce([backup]).mockResolvedValueOnce([path.join(dataFolder(), 'usb')])
  expect(await ask(api.backup.restoreFromFile)).toMatchObject({ success: true })
  // The entry 'new' is younger than the backup, so it is gone.
  expect(entries()).toEqual([])
  expect(await ask(api.backup.chooseExtraFolder)).toEqual({ success: true, dir: path.join(dataFolder(), 'usb') })
  expect(await ask(api.backup.clearExtraFolder)).toEqual({ success: true, dir: null })
})

test('a restore that fails says so over whatever page is open by then', async () => {
  showMessageBox.mockResolvedValue(1)
  const showErrorBox = vi.spyOn(desktop.dialogs, 'showErrorBox').mockResolvedValue()
  // Cuts the backup down to 5,000 bytes, so that it is damaged but still there and the restore
  // fails after consent.
  fs.truncateSync(backup, 5_000)
  const outcome = await ask(api.backup.restore, 1)
  expect(outcome).toEqual({ success: false, message: expect.any(String) })
  // The box must show the same message that the page receives, since the page that asked may no
  // longer be open.
  expect(showErrorBox.mock.calls).toEqual([['Restore failed', (outcome as BackupOutcome).message]])
  // A failed restore leaves the current data in place.
  expect(entries()).toEqual(['new'])
})

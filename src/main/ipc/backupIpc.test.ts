import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { beforeEach, expect, test, vi } from 'vitest'
import { dataFolder } from '../../desktop/paths'
import type { Dialogs, RequestHandler } from '../../desktop/types'
import { api } from '../../shared/api'
import { setLanguage } from '../i18n'
import { setLocked } from '../security/appLock'
import { configureNavigationPolicy } from '../security/navigationPolicy'
import { createManualBackup } from '../services/backupService'
import { addEntry, entries } from '../testing/entries'
import { useTestDatabase } from '../testing/testDatabase'
import { registerBackupIpc } from './backupIpc'

const { handlers, dialogs } = vi.hoisted(() => ({
  handlers: new Map<string, RequestHandler>(),
  dialogs: { showErrorBox: vi.fn(), showMessageBox: vi.fn(), showOpenDialog: vi.fn() } satisfies Dialogs,
}))
vi.mock('../../desktop', () => ({
  desktop: { dialogs, handle: (channel: string, handler: RequestHandler) => void handlers.set(channel, handler) },
}))

useTestDatabase()

const OWN_PAGE = '/program/index.html'
configureNavigationPolicy({ isDev: false, devOrigin: '', indexPath: OWN_PAGE })
registerBackupIpc()
const ask = async ({ channel }: { channel: string }, ...args: unknown[]) =>
  handlers.get(channel)!({ url: pathToFileURL(OWN_PAGE).href }, ...args)

let backup: string
beforeEach(async () => {
  setLanguage('en')
  dialogs.showMessageBox.mockReset().mockResolvedValue(0)
  dialogs.showOpenDialog.mockReset().mockResolvedValue(null)
  backup = (await createManualBackup()).path!
  addEntry('new')
})

test('nothing happens to the data before the user agrees; Enter and Escape decline', async () => {
  await expect(ask(api.backup.restore, 1)).rejects.toThrow('The user cancelled the restore.')
  await expect(ask(api.backup.resetAllData)).rejects.toThrow('The user cancelled the reset.')
  expect(await ask(api.backup.restoreFromFile)).toEqual({ success: false, canceled: true })
  expect(await ask(api.backup.chooseExtraFolder)).toEqual({ success: false, canceled: true })
  dialogs.showOpenDialog.mockResolvedValue([backup])
  expect(await ask(api.backup.restoreFromFile)).toEqual({ success: false, canceled: true })

  expect(
    dialogs.showMessageBox.mock.calls.map(([box]) => [box.title, box.buttons, box.defaultId, box.cancelId]),
  ).toEqual([
    ['Restore Backup', ['Cancel', 'Restore'], 0, 0],
    ['Reset All Data', ['Cancel', 'Reset All Data'], 0, 0],
    ['Restore Backup', ['Cancel', 'Restore'], 0, 0],
  ])
  expect(entries()).toEqual(['new'])
})

test('a question that stayed open while the program locked itself can only be declined', async () => {
  const lockThen = (answer: unknown) => async () => {
    setLocked(true)
    return answer
  }
  dialogs.showMessageBox.mockImplementation(lockThen(1))
  dialogs.showOpenDialog.mockImplementation(lockThen([dataFolder()]))
  for (const request of [api.backup.restore, api.backup.resetAllData]) {
    setLocked(false)
    await expect(ask(request, 1)).rejects.toThrow('The user cancelled')
  }
  setLocked(false)
  expect(await ask(api.backup.chooseExtraFolder)).toEqual({ success: false, canceled: true })
  setLocked(false)
  expect(entries()).toEqual(['new'])
})

test('an agreed restore takes the picked file, an extra folder the picked folder', async () => {
  dialogs.showMessageBox.mockResolvedValue(1)
  dialogs.showOpenDialog.mockResolvedValueOnce([backup]).mockResolvedValueOnce([path.join(dataFolder(), 'usb')])
  expect(await ask(api.backup.restoreFromFile)).toMatchObject({ success: true })
  expect(entries()).toEqual([])
  expect(await ask(api.backup.chooseExtraFolder)).toEqual({ success: true, dir: path.join(dataFolder(), 'usb') })
  expect(await ask(api.backup.clearExtraFolder)).toEqual({ success: true, dir: null })
})

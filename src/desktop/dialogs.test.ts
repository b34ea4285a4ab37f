import fs from 'node:fs/promises'
import { expect, test, vi } from 'vitest'
import { createDialogs } from './dialogs'
import { setDataFolder } from './paths'
import { testFolder } from './testSystem'

vi.mock('./frameWindow', () => ({
  openFrameWindow: async () => ({
    call: async (name: string) => (name === 'messageBox' ? 1 : 0),
    browser: { page: { on() {} }, async close() {} },
  }),
}))

test('the answer to a box counts also when its profile cannot be deleted', async () => {
  setDataFolder(testFolder())
  vi.stubEnv('VELMO_AUTOMATION', '1')
  const remove = vi.spyOn(fs, 'rm').mockRejectedValue(new Error('EBUSY'))
  const dialogs = createDialogs(async () => null)
  const ask = () => dialogs.showMessageBox({ message: 'Yedek?', buttons: ['Hayır', 'Evet'], cancelId: 0 })
  expect([await ask(), await ask()]).toEqual([1, 1])
  expect(remove).toHaveBeenCalledTimes(2)
})

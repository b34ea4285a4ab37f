import { once } from 'node:events'
import fs from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { testFolder, writeScript } from '../testSystem'
import { writePreferences } from './flags'
import { spawnBrowser } from './spawn'

const SIZE = { width: 1200, height: 800 }

test('an ordinary user gets a browser with its sandbox, without a warning bar, and one that keeps its pipes', async ({
  skip,
}) => {
  skip(process.platform === 'win32', 'it has no getuid, and runs no shell script as a browser')
  const folder = testFolder()
  vi.spyOn(process, 'getuid').mockReturnValue(1000)
  const browser = writeScript(path.join(folder, 'browser'), 'echo "$@" > "$0.flags"')
  await once(spawnBrowser(browser, { profileFolder: folder, flags: [] }), 'exit')
  const flags = fs.readFileSync(`${browser}.flags`, 'utf8').split(/[\s,]/)
  expect(flags).not.toContain('--no-sandbox')
  expect(flags).toEqual(
    expect.arrayContaining([
      '--test-type',
      '--edge-skip-compat-layer-relaunch',
      '--do-not-de-elevate',
      'msForceBrowserSignIn',
    ]),
  )
})

test.each([
  ['empty', '', {}],
  ['cut off', '{"credentials_enable_service":false,"prof', {}],
  ['reset by the browser', '{"autofill":7,"browser":{"left":10}}', { browser: { left: 10 } }],
])('preferences that are %s save no passwords and fill in no forms', (_, damaged, kept) => {
  const folder = testFolder()
  const file = path.join(folder, 'Default', 'Preferences')
  writePreferences(folder, SIZE)
  fs.writeFileSync(file, damaged)
  writePreferences(folder, SIZE)
  expect(JSON.parse(fs.readFileSync(file, 'utf8'))).toMatchObject({
    credentials_enable_service: false,
    autofill: { profile_enabled: false },
    ...kept,
  })
})

test('a window opens in its first size, then where it was last, and always as one to be fitted into the screen', () => {
  const folder = testFolder()
  const file = path.join(folder, 'Default', 'Preferences')
  const place = () => {
    writePreferences(folder, SIZE)
    return Object.values(JSON.parse(fs.readFileSync(file, 'utf8')).browser.app_window_placement)[0]
  }
  const elsewhere = { work_area_left: 0, work_area_top: 0, work_area_right: 1, work_area_bottom: 1 }
  expect(place()).toEqual({ left: 10, top: 10, right: 1210, bottom: 810, maximized: false, ...elsewhere })
  const last = { left: 0, top: 0, right: 960, bottom: 700, maximized: true }
  const noted = { ...last, work_area_left: 0, work_area_top: 0, work_area_right: 1366, work_area_bottom: 728 }
  fs.writeFileSync(file, JSON.stringify({ browser: { app_window_placement: { '_text/html;': noted } } }))
  expect(place()).toEqual({ ...last, ...elsewhere })
})

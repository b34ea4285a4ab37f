import { once } from 'node:events'
import fs from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { testFolder, writeScript } from '../testSystem'
import { writePreferences } from './flags'
import { spawnBrowser } from './spawn'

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
  writePreferences(folder)
  fs.writeFileSync(file, damaged)
  writePreferences(folder)
  expect(JSON.parse(fs.readFileSync(file, 'utf8'))).toMatchObject({
    credentials_enable_service: false,
    autofill: { profile_enabled: false },
    ...kept,
  })
})

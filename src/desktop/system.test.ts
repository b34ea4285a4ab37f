/*
 * Runs the PowerShell paths of `system.ts` on a Unix machine by putting shell scripts where
 * Windows keeps its programs. Each test first builds its pretended Windows, then checks the
 * result, the command line or the way a run ends.
 */
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { runPowerShell } from './powerShell'
import { listPrinters, openPath } from './system'
import { pretendWindows, testFolder, writeScript } from './testSystem'

const timeLimitMs = 20_000

beforeEach(({ skip }) => skip(process.platform === 'win32', 'it runs no shell scripts in the place of PowerShell'))

test("PowerShell is Windows' own, not the first program of that name", async () => {
  const impostor = writeScript(path.join(testFolder(), 'powershell.exe'), 'exit 9')
  // PATH now holds nothing but the impostor, so a lookup by name would end with code 9 and fail
  // both calls below.
  vi.stubEnv('PATH', path.dirname(impostor))
  pretendWindows(`echo '[{"Name":"Fiş","Default":true}]'`)
  expect(await listPrinters()).toEqual([{ name: 'Fiş', isDefault: true }])
  expect(await openPath('a.pdf')).toBe('')
})

test('outside text arrives as a value, and never on the command line', async () => {
  pretendWindows('echo "$@"; printf %s "$NAME" >&2; exit 3')
  // `ş` is U+015F, in UTF-16LE the bytes 5F 01, and these are `XwE=` in Base64.
  expect(await runPowerShell('ş', { variables: { NAME: '"; $(calc)' }, timeLimitMs, encoded: true })).toEqual({
    code: 3,
    timedOut: false,
    stdout: '-NoProfile -NonInteractive -ExecutionPolicy Bypass -EncodedCommand XwE=\n',
    stderr: '"; $(calc)',
  })
})

test('a shell that hangs is ended, and one that cannot start fails', async () => {
  pretendWindows('exec sleep 60')
  expect(await runPowerShell('', { timeLimitMs: 100 })).toMatchObject({ code: null, timedOut: true })
  await expect(runPowerShell('', { variables: { NAME: '\0' }, timeLimitMs })).rejects.toThrow('null bytes')
  // An empty folder as SystemRoot leaves no powershell.exe to start.
  vi.stubEnv('SystemRoot', testFolder())
  await expect(runPowerShell('', { timeLimitMs })).rejects.toMatchObject({ code: 'ENOENT' })
})

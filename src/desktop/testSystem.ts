import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { onTestFinished, vi } from 'vitest'

/** An empty folder that goes after the test, together with everything that the test has replaced. */
export function testFolder(): string {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'desktop-test-'))
  onTestFinished(() => {
    vi.restoreAllMocks()
    vi.unstubAllEnvs()
    fs.rmSync(folder, { recursive: true, force: true })
  })
  return folder
}

export function writeScript(file: string, lines: string): string {
  fs.mkdirSync(path.dirname(file), { recursive: true })
  fs.writeFileSync(file, `#!/bin/sh\n${lines}\n`, { mode: 0o755 })
  return file
}

/** For one test this is Windows, with these lines of a Unix shell in the place of its PowerShell. */
export function pretendWindows(powerShell: string): void {
  const root = testFolder()
  writeScript(path.join(root, 'System32/WindowsPowerShell/v1.0/powershell.exe'), powerShell)
  vi.stubEnv('SystemRoot', root)
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
}

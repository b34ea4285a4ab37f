import { execFile } from 'node:child_process'
import path from 'node:path'

interface PowerShellOptions {
  /** Whatever comes from outside travels here and is read as `$env:NAME`, so that none of it can become a command. */
  variables?: Record<string, string>
  timeLimitMs: number
  /** For a script of several lines or with double quotes. Its errors then come wrapped in XML. */
  encoded?: boolean
}

interface PowerShellResult {
  /** Null when it was killed. */
  code: number | null
  timedOut: boolean
  stdout: string
  stderr: string
}

/** Put before a script whose output is read: without it, Turkish letters come in the console's code page. */
export const UTF8_OUTPUT = '[Console]::OutputEncoding = [Text.Encoding]::UTF8'

/** Runs a constant script without a window and answers once the shell has ended; fails when it cannot be started. */
export function runPowerShell(script: string, options: PowerShellOptions): Promise<PowerShellResult> {
  const { variables, timeLimitMs, encoded } = options
  const command = encoded
    ? ['-ExecutionPolicy', 'Bypass', '-EncodedCommand', Buffer.from(script, 'utf16le').toString('base64')]
    : ['-Command', script]
  return new Promise((resolve, reject) => {
    const shell = execFile(
      windowsProgram('System32', 'WindowsPowerShell', 'v1.0', 'powershell.exe'),
      ['-NoProfile', '-NonInteractive', ...command],
      { env: { ...process.env, ...variables }, windowsHide: true, timeout: timeLimitMs, killSignal: 'SIGKILL' },
      (error, stdout, stderr) => {
        if (typeof error?.code === 'string') reject(error)
        else resolve({ code: shell.exitCode, timedOut: shell.killed, stdout, stderr })
      },
    )
    // The shell would wait for the end of its input.
    shell.stdin?.end()
  })
}

/** Windows looks for a bare name in the working folder first, where anybody may have put a program of that name. */
export function windowsProgram(...belowSystemRoot: string[]): string {
  return path.join(process.env.SystemRoot || 'C:\\Windows', ...belowSystemRoot)
}

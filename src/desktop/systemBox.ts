import { spawn } from 'node:child_process'
import type { MessageBoxView } from './frame/types'
import { runPowerShell } from './powerShell'

const WINDOWS_SCRIPT =
  'Add-Type -AssemblyName PresentationFramework; [Windows.MessageBox]::Show($env:BOX_TEXT, $env:BOX_TITLE)'
const READING_TIME_MS = 10 * 60_000

/** Tells the user something where no browser can be started: with the system's own tool, and in the terminal. */
export async function showSystemBox({ title, message, detail }: MessageBoxView): Promise<void> {
  const text = [message, detail].filter(part => part).join('\n\n')
  const variables = { BOX_TITLE: title, BOX_TEXT: text }
  console.error(`${title}: ${text}`)
  if (process.platform === 'win32') {
    await runPowerShell(WINDOWS_SCRIPT, { variables, timeLimitMs: READING_TIME_MS }).catch(() => {})
    return
  }
  for (const [program, ...args] of commands(title, text)) {
    if (await run(program!, args, variables)) return
  }
}

/** False when there is no such program. */
function run(program: string, args: string[], variables: Record<string, string>): Promise<boolean> {
  return new Promise(resolve => {
    const box = spawn(program, args, { stdio: 'ignore', env: { ...process.env, ...variables } })
    box.on('error', () => resolve(false))
    box.on('exit', () => resolve(true))
    process.on('exit', () => box.kill())
  })
}

function commands(title: string, text: string): string[][] {
  if (process.platform === 'darwin') {
    return [['osascript', '-e', 'display alert (system attribute "BOX_TITLE") message (system attribute "BOX_TEXT")']]
  }
  return [
    ['zenity', '--error', '--no-markup', `--title=${title}`, `--text=${text}`],
    ['kdialog', '--title', title, '--error', text],
    // It breaks no lines, and what doesn't fit on the screen is cut off.
    ['xmessage', '-center', text.replace(/(.{1,80})(\s|$)/g, '$1\n')],
  ]
}

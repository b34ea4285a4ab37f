import { spawnSync } from 'node:child_process'
import type { MessageBoxView } from './frame/types'

/** Tells the user something where no browser can be started: with the system's own tool, and in the terminal. */
export function showSystemBox({ title, message, detail }: MessageBoxView): void {
  const text = [message, detail].filter(part => part).join('\n\n')
  console.error(`${title}: ${text}`)
  for (const [program, ...args] of commands(title, text)) {
    const { error } = spawnSync(program!, args, {
      stdio: 'ignore',
      env: { ...process.env, BOX_TITLE: title, BOX_TEXT: text },
    })
    if (!error) return
  }
}

function commands(title: string, text: string): string[][] {
  switch (process.platform) {
    case 'win32': {
      const script =
        'Add-Type -AssemblyName PresentationFramework; [Windows.MessageBox]::Show($env:BOX_TEXT, $env:BOX_TITLE)'
      return [['powershell.exe', '-NoProfile', '-Command', script]]
    }
    case 'darwin': {
      const script = 'display alert (system attribute "BOX_TITLE") message (system attribute "BOX_TEXT")'
      return [['osascript', '-e', script]]
    }
    default:
      return [
        ['zenity', '--error', '--no-markup', `--title=${title}`, `--text=${text}`],
        ['kdialog', '--title', title, '--error', text],
        ['xmessage', '-center', text],
      ]
  }
}

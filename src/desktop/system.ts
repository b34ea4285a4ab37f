import { execFile, spawn } from 'node:child_process'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { promisify } from 'node:util'

const run = promisify(execFile)

/** A program that is still running after this time has opened what it was given. */
const OPENED_AFTER_MS = 3_000
const WEB_PROTOCOLS = ['http:', 'https:', 'mailto:']

/** Answers the reason when it fails, else an empty text. */
export async function openPath(target: string): Promise<string> {
  const file = path.resolve(target)
  try {
    await open(file, 'Invoke-Item -LiteralPath $env:OPEN_TARGET')
    return ''
  } catch (error) {
    return (error as Error).message
  }
}

export async function openExternal(address: string): Promise<void> {
  const url = new URL(address)
  if (!WEB_PROTOCOLS.includes(url.protocol)) throw new Error(`Not a web address: ${url.protocol}`)
  await open(url.href, 'Start-Process -FilePath $env:OPEN_TARGET')
}

export async function showInFolder(target: string): Promise<void> {
  const file = path.resolve(target)
  if (process.platform === 'win32') {
    // Explorer reads its command line in its own way and answers 1 even when all went well.
    spawn('explorer.exe', [`/select,"${file}"`], { windowsVerbatimArguments: true, stdio: 'ignore' }).unref()
  } else if (process.platform === 'darwin') await launch('open', ['-R', file])
  else {
    // A comma would begin a second address.
    const address = pathToFileURL(file).href.replaceAll(',', '%2C')
    const service = [
      '--session',
      '--print-reply',
      '--dest=org.freedesktop.FileManager1',
      '/org/freedesktop/FileManager1',
    ]
    const call = ['org.freedesktop.FileManager1.ShowItems', `array:string:${address}`, 'string:']
    await launch('dbus-send', [...service, ...call]).catch(() => launch('xdg-open', [path.dirname(file)]))
  }
}

export async function listPrinters(): Promise<{ name: string; isDefault: boolean }[]> {
  if (process.platform === 'win32') {
    const script =
      '[Console]::OutputEncoding = [Text.Encoding]::UTF8; ConvertTo-Json @(Get-CimInstance Win32_Printer | Select-Object Name, Default)'
    const { stdout } = await run('powershell.exe', ['-NoProfile', '-NonInteractive', '-Command', script])
    const printers = JSON.parse(stdout || '[]') as { Name: string; Default: boolean }[]
    return printers.map(printer => ({ name: printer.Name, isDefault: printer.Default }))
  }
  const env = { ...process.env, LC_ALL: 'C' }
  // Both fail where no printing system is installed: then there are no printers.
  const ask = (option: string) =>
    run('lpstat', [option], { env }).then(
      answer => answer.stdout,
      () => '',
    )
  const [names, chosen] = await Promise.all([ask('-e'), ask('-d')])
  const defaultName = /destination: (.+)/.exec(chosen)?.[1]
  return names
    .split('\n')
    .filter(name => name)
    .map(name => ({ name, isDefault: name === defaultName }))
}

/** On Windows the target travels as a variable, so that no character of it can be read as a command. */
function open(target: string, windowsCommand: string): Promise<void> {
  if (process.platform === 'win32') {
    const script = `$ErrorActionPreference = 'Stop'; ${windowsCommand}`
    return launch('powershell.exe', ['-NoProfile', '-NonInteractive', '-Command', script], { OPEN_TARGET: target })
  }
  return launch(process.platform === 'darwin' ? 'open' : 'xdg-open', [target])
}

function launch(program: string, args: string[], variables: Record<string, string> = {}): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, {
      env: { ...process.env, ...variables },
      stdio: ['ignore', 'ignore', 'pipe'],
      detached: process.platform !== 'win32',
      windowsHide: true,
    })
    let complaint = ''
    child.stderr.on('data', text => {
      complaint += text
    })
    const patience = setTimeout(resolve, OPENED_AFTER_MS)
    patience.unref()
    child.on('error', reject)
    child.on('exit', code => {
      clearTimeout(patience)
      if (code === 0) resolve()
      else reject(new Error(complaint.trim() || `${program} ended with code ${code}`))
    })
    child.unref()
  })
}

/*
 * Hands files, web addresses and folders to the operating system and reads its list of printers.
 * On Windows most of this goes through PowerShell, where the target travels as an environment
 * variable and never as part of the script; elsewhere small system programs are started directly.
 * A starter that reports a failure within a few seconds makes the call fail, while one that is
 * still running by then counts as success.
 */
import { execFile, spawn } from 'node:child_process'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { promisify } from 'node:util'
import { runPowerShell, UTF8_OUTPUT, windowsProgram } from './powerShell'

const run = promisify(execFile)

/** A program that is still running after this time has opened what it was given. */
const OPENED_AFTER_MS = 3_000
const LIST_TIME_LIMIT_MS = 15_000
/** Windows may first ask the user with which program to open a file. */
const OPEN_TIME_LIMIT_MS = 120_000
const WEB_PROTOCOLS = ['http:', 'https:', 'mailto:']

/** Answers the reason when it fails, else an empty text. */
export async function openPath(target: string): Promise<string> {
  // An absolute path can't be taken for an option: `-a.pdf` becomes `/folder/-a.pdf`.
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
    const explorer = windowsProgram('explorer.exe')
    // Node would otherwise quote the whole argument, but the quotes belong around the path alone,
    // after the comma.
    spawn(explorer, [`/select,"${file}"`], { windowsVerbatimArguments: true, stdio: 'ignore' }).unref()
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
    // Where no file manager answers the call, the folder is opened without selecting the file.
    await launch('dbus-send', [...service, ...call]).catch(() => launch('xdg-open', [path.dirname(file)]))
  }
}

export async function listPrinters(): Promise<{ name: string; isDefault: boolean }[]> {
  if (process.platform === 'win32') {
    // `@(...)` passed as an argument stays an array; through a pipe, a single printer would arrive
    // as a bare object and `map` would fail.
    const script = 'ConvertTo-Json @(Get-CimInstance Win32_Printer | Select-Object Name, Default)'
    const printers = JSON.parse((await askWindows(script, LIST_TIME_LIMIT_MS)) || '[]') as {
      Name: string
      Default: boolean
    }[]
    return printers.map(printer => ({ name: printer.Name, isDefault: printer.Default }))
  }
  // The pattern below looks for English words, which lpstat translates in other locales.
  const env = { ...process.env, LC_ALL: 'C' }
  // Both fail where no printing system is installed: then there are no printers.
  const ask = (option: string) =>
    run('lpstat', [option], { env, timeout: LIST_TIME_LIMIT_MS }).then(
      answer => answer.stdout,
      () => '',
    )
  const [names, chosen] = await Promise.all([ask('-e'), ask('-d')])
  // `system default destination: Office` gives `Office`. Without a match this is undefined, and no
  // printer is marked as default.
  const defaultName = /destination: (.+)/.exec(chosen)?.[1]
  return names
    .split('\n')
    .filter(name => name)
    .map(name => ({ name, isDefault: name === defaultName }))
}

async function open(target: string, windowsCommand: string): Promise<void> {
  if (process.platform !== 'win32') return launch(process.platform === 'darwin' ? 'open' : 'xdg-open', [target])
  // Whichever settles first decides: a failure after three seconds is no longer reported, though
  // PowerShell may go on until its own limit. The timer doesn't keep the program alive.
  await Promise.race([
    askWindows(windowsCommand, OPEN_TIME_LIMIT_MS, { OPEN_TARGET: target }),
    wait(OPENED_AFTER_MS, null, { ref: false }),
  ])
}

async function askWindows(command: string, timeLimitMs: number, variables?: Record<string, string>): Promise<string> {
  // With `Stop`, a cmdlet's error ends the script with a code other than 0, instead of being
  // printed and passed over.
  const script = `${UTF8_OUTPUT}; $ErrorActionPreference = 'Stop'; ${command}`
  const { code, stdout, stderr } = await runPowerShell(script, { variables, timeLimitMs })
  // A run that was ended for taking too long has the code null, so it throws here too.
  if (code !== 0) throw new Error(stderr.trim() || `PowerShell ended with code ${code}`)
  return stdout.trim()
}

function launch(program: string, args: string[]): Promise<void> {
  // Exit, start failure and the timer compete, and only the first one settles the promise.
  return new Promise((resolve, reject) => {
    // Detached and later unreferenced, the opened program can outlive this one; only stderr is
    // kept, for the error message.
    const child = spawn(program, args, { stdio: ['ignore', 'ignore', 'pipe'], detached: true })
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

import fs from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { appDataFolder } from './paths'
import { runPowerShell, UTF8_OUTPUT } from './powerShell'
import { texts } from './texts'

interface Place {
  name: string
  path: string
}

/** What each system calls the user's own folders; on macOS their names on the disk are always the usual ones. */
const OWN_FOLDERS = [
  { text: 'desktop', usual: 'Desktop', linux: 'XDG_DESKTOP_DIR', windows: "[Environment]::GetFolderPath('Desktop')" },
  {
    text: 'documents',
    usual: 'Documents',
    linux: 'XDG_DOCUMENTS_DIR',
    windows: "[Environment]::GetFolderPath('MyDocuments')",
  },
  {
    text: 'downloads',
    usual: 'Downloads',
    linux: 'XDG_DOWNLOAD_DIR',
    windows: "(New-Object -ComObject Shell.Application).NameSpace('shell:Downloads').Self.Path",
  },
] as const
const WINDOWS_PATIENCE_MS = 5_000
/** A network drive that is away keeps silent for many seconds. A letter without a drive answers at once. */
const DRIVE_PATIENCE_MS = 500

/** Kept, because every question to Windows holds the picker up for half a second. */
let windowsAnswer: string[] | undefined

/** The places from which people start to look. */
export async function usualPlaces(): Promise<Place[]> {
  const home = os.homedir()
  const told = await askForOwnFolders().catch((): string[] => [])
  const own = OWN_FOLDERS.map(({ text, usual }, i) => ({
    name: texts[text],
    path: path.resolve(home, told[i] || usual),
  }))
  // Linux names the home folder in place of one that the user has removed.
  const places = [{ name: texts.home, path: home }, ...own.filter(place => place.path !== home), ...drives()]
  const silence = wait(DRIVE_PATIENCE_MS, true)
  const exists = await Promise.all(places.map(place => Promise.race([isFolder(place.path), silence])))
  return places.filter((_, index) => exists[index])
}

/** In the order of `OWN_FOLDERS`. They may have names in the user's language, or lie in a cloud's folder. */
async function askForOwnFolders(): Promise<string[]> {
  if (process.platform === 'darwin') return []
  if (process.platform === 'win32') {
    windowsAnswer ??= await askWindows()
    return windowsAnswer
  }
  const settings = await fs.readFile(path.join(appDataFolder(), 'user-dirs.dirs'), 'utf8')
  return OWN_FOLDERS.map(({ linux }) => {
    const [, folder = ''] = new RegExp(`^${linux}="(.*)"`, 'm').exec(settings) ?? []
    return folder.replace(/^\$HOME/, '.').replace(/\\(.)/g, '$1')
  })
}

async function askWindows(): Promise<string[]> {
  const script = [UTF8_OUTPUT, ...OWN_FOLDERS.map(({ windows }) => `[string](${windows})`)].join('; ')
  const { stdout, timedOut } = await runPowerShell(script, { timeLimitMs: WINDOWS_PATIENCE_MS })
  if (timedOut) throw new Error('Windows did not name its folders')
  return stdout.split('\n').map(line => line.trim())
}

function drives(): Place[] {
  if (process.platform === 'win32') {
    return [...'CDEFGHIJKLMNOPQRSTUVWXYZ'].map(letter => ({ name: `${letter}:`, path: `${letter}:\\` }))
  }
  const computer = { name: texts.computer, path: '/' }
  return process.platform === 'darwin' ? [{ name: texts.drives, path: '/Volumes' }, computer] : [computer]
}

async function isFolder(place: string): Promise<boolean> {
  const facts = await fs.stat(place).catch(() => null)
  return facts?.isDirectory() ?? false
}

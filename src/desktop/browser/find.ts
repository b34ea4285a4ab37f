import fs from 'node:fs'
import path from 'node:path'
import { dataFolder } from '../paths'
import { texts } from '../texts'

/** Its message is for the user: it says what to do. */
export class NoUsableBrowser extends Error {}

/** They gave no window, and waiting for them again would only cost time. */
const givenUp = new Set<string>()

/** The browsers that may show the window, the best one first; `VELMO_BROWSER` names the only one to use. */
export function installedBrowsers(): string[] {
  const chosen = process.env.VELMO_BROWSER
  const found = (chosen ? [[chosen]] : candidates()).flatMap(files => files.find(file => fs.existsSync(file)) ?? [])
  if (!found.length) throw new NoUsableBrowser(texts.browserMissing)
  const usable = found.filter(file => !givenUp.has(file))
  if (!usable.length) throw new NoUsableBrowser(texts.browserFailed)
  const preferred = readPreferred()
  return usable.sort((a, b) => Number(b === preferred) - Number(a === preferred))
}

export function giveUpBrowser(program: string): void {
  givenUp.add(program)
}

/** The next starts begin with it. Otherwise each of them would first wait in vain for a better one. */
export function preferBrowser(program: string): void {
  try {
    fs.writeFileSync(preferredFile(), program)
  } catch {
    // The window matters more.
  }
}

function readPreferred(): string | null {
  try {
    return fs.readFileSync(preferredFile(), 'utf8')
  } catch {
    return null
  }
}

function preferredFile(): string {
  return path.join(dataFolder(), 'preferred-browser')
}

/** For each browser, the places where it may be. */
function candidates(): string[][] {
  switch (process.platform) {
    case 'win32':
      return windowsCandidates()
    case 'darwin':
      return macCandidates()
    default:
      return linuxCandidates()
  }
}

function windowsCandidates(): string[][] {
  const roots = [process.env['ProgramFiles(x86)'], process.env.ProgramFiles, process.env.LOCALAPPDATA]
  const programs = [
    'Microsoft\\Edge\\Application\\msedge.exe',
    'Google\\Chrome\\Application\\chrome.exe',
    'Chromium\\Application\\chrome.exe',
    'BraveSoftware\\Brave-Browser\\Application\\brave.exe',
  ]
  return programs.map(program => roots.filter(root => root).map(root => path.join(root!, program)))
}

function macCandidates(): string[][] {
  const programs = ['Google Chrome', 'Microsoft Edge', 'Chromium', 'Brave Browser']
  const roots = ['/Applications', path.join(process.env.HOME ?? '', 'Applications')]
  return programs.map(name => roots.map(root => `${root}/${name}.app/Contents/MacOS/${name}`))
}

function linuxCandidates(): string[][] {
  const folders = (process.env.PATH ?? '').split(path.delimiter).filter(folder => folder)
  const commands = (...names: string[]) => names.flatMap(name => folders.map(folder => path.join(folder, name)))
  return [
    // The start script of Debian costs a tenth of a second and adds switches of its own.
    ['/usr/lib/chromium/chromium'],
    commands('google-chrome-stable', 'google-chrome'),
    commands('microsoft-edge-stable', 'microsoft-edge'),
    commands('brave-browser'),
    // On some systems this one is confined to folders that the profile is not in, so it comes last.
    commands('chromium', 'chromium-browser'),
  ]
}

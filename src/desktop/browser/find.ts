import fs from 'node:fs'
import path from 'node:path'
import { texts } from '../texts'

/** Its message is for the user: it says what to do. */
export class NoUsableBrowser extends Error {}

/** The browsers that can show the window, the best one first; `VELMO_BROWSER` names the only one to use. */
export function installedBrowsers(): string[] {
  const chosen = process.env.VELMO_BROWSER
  const found = (chosen ? [chosen] : candidates()).filter(file => fs.existsSync(file))
  if (!found.length) throw new NoUsableBrowser(texts.browserMissing)
  return found
}

function candidates(): string[] {
  switch (process.platform) {
    case 'win32':
      return windowsCandidates()
    case 'darwin':
      return macCandidates()
    default:
      return linuxCandidates()
  }
}

function windowsCandidates(): string[] {
  const roots = [process.env['ProgramFiles(x86)'], process.env.ProgramFiles, process.env.LOCALAPPDATA]
  const programs = [
    'Microsoft\\Edge\\Application\\msedge.exe',
    'Google\\Chrome\\Application\\chrome.exe',
    'Chromium\\Application\\chrome.exe',
    'BraveSoftware\\Brave-Browser\\Application\\brave.exe',
  ]
  return programs.flatMap(program => roots.filter(root => root).map(root => path.join(root!, program)))
}

function macCandidates(): string[] {
  const programs = ['Google Chrome', 'Microsoft Edge', 'Chromium', 'Brave Browser']
  const roots = ['/Applications', path.join(process.env.HOME ?? '', 'Applications')]
  return programs.flatMap(name => roots.map(root => `${root}/${name}.app/Contents/MacOS/${name}`))
}

function linuxCandidates(): string[] {
  // On some systems the command `chromium` is confined to folders that the profile is not in, so it comes last.
  const names = [
    'google-chrome-stable',
    'google-chrome',
    'microsoft-edge-stable',
    'microsoft-edge',
    'brave-browser',
    'chromium',
    'chromium-browser',
  ]
  const folders = (process.env.PATH ?? '').split(path.delimiter).filter(folder => folder)
  return [
    // The start script of Debian costs a tenth of a second and adds switches of its own.
    '/usr/lib/chromium/chromium',
    ...names.flatMap(name => folders.map(folder => path.join(folder, name))),
  ]
}

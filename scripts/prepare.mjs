// Brings a fresh clone into a state that starts: packages, a browser, and the built program.
// Says in one line what it does whenever that takes long, and does nothing when all is there.
import { spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { writeCatalogs } from './catalogs.mjs'

export const root = path.dirname(path.dirname(fileURLToPath(import.meta.url)))
const inRoot = (...parts) => path.join(root, ...parts)
const VITE = inRoot('node_modules', 'vite', 'bin', 'vite.js')
const DEVICES_CONFIG = 'vite.devices.config.ts'
const BUILT_FROM = ['src', 'package.json', 'package-lock.json', 'vite.config.ts', 'vite.main.config.ts', DEVICES_CONFIG]
/** Below it the database driver crashes without a word. */
const OLDEST_USABLE_NODE = 22

export function installPackages() {
  if (arePackagesInstalled()) return
  say('Installing packages …')
  // `npm ci` empties the folder first, and Windows can't delete the Node in it while that runs this script.
  const install = existsSync(inRoot('node_modules')) ? ['install', '--no-save'] : ['ci']
  run('npm', [...install, '--loglevel=error'])
}

/** The Node that the program, its build and its tests run on: the packaged one, else the user's if it is new enough. */
export function programNode() {
  const packaged = Object.keys(readJson('package.json').optionalDependencies)
    .map(name => inRoot('node_modules', name, 'bin', process.platform === 'win32' ? 'node.exe' : 'node'))
    .find(file => existsSync(file) && spawnSync(file, ['--version']).status === 0)
  if (packaged) return packaged
  if (Number.parseInt(process.versions.node, 10) >= OLDEST_USABLE_NODE) return process.execPath
  say(`On this system the program needs Node.js ${OLDEST_USABLE_NODE} or newer. Install it from https://nodejs.org`)
  process.exit(1)
}

/** The window is shown by an installed browser; on Debian it can be had without asking. */
export function installBrowser() {
  if (process.platform !== 'linux' || process.env.VELMO_BROWSER) return
  const names = [
    'chromium',
    'chromium-browser',
    'google-chrome',
    'google-chrome-stable',
    'microsoft-edge',
    'brave-browser',
  ]
  const folders = (process.env.PATH ?? '').split(path.delimiter)
  if (names.some(name => folders.some(folder => existsSync(path.join(folder, name))))) return
  if (!existsSync('/usr/bin/apt-get') || process.getuid?.() !== 0) {
    say('No Chromium-family browser was found. Install one, for example with: sudo apt-get install chromium')
    return
  }
  say('Installing the Chromium browser, which shows the window …')
  const quiet = { env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  run('apt-get', ['update', '-qq'], quiet)
  run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium'], quiet)
}

export function buildWhatIsStale() {
  writeCatalogs()
  const built = changedAt(inRoot('dist', 'main', 'main.js'))
  if (BUILT_FROM.every(name => newestChange(inRoot(name)) < built)) return
  const node = programNode()
  say('Building the program …')
  // The core comes last, since its file's time says that all is built.
  for (const config of ['vite.config.ts', DEVICES_CONFIG, 'vite.main.config.ts']) run(node, buildArgs(config))
}

/** The pages of phones and tablets alone. A failure is shown and ends nothing. */
export function buildDevicePages() {
  spawnSync(programNode(), buildArgs(DEVICES_CONFIG), { cwd: root, stdio: 'inherit' })
}

function buildArgs(config) {
  return [VITE, 'build', '--config', config, '--logLevel', 'warn']
}

export function say(line) {
  console.log(line)
}

function run(command, args, options = {}) {
  const shell = process.platform === 'win32' && command === 'npm'
  const { status, error } = spawnSync(command, args, {
    cwd: root,
    stdio: ['ignore', 'ignore', 'inherit'],
    shell,
    ...options,
  })
  if (status === 0) return
  say(`This failed: ${command} ${args.join(' ')}${error ? ` (${error.message})` : ''}`)
  process.exit(1)
}

/** npm lists what it has installed in a file that it writes last. */
function arePackagesInstalled() {
  const installedList = path.join('node_modules', '.package-lock.json')
  if (!existsSync(inRoot(installedList))) return false
  const { packages: installed } = readJson(installedList)
  const { packages: wanted } = readJson('package-lock.json')
  return Object.entries(wanted).every(
    ([name, { version, optional }]) =>
      name === '' || (installed[name] ? installed[name].version === version : optional),
  )
}

function readJson(file) {
  return JSON.parse(readFileSync(inRoot(file), 'utf8'))
}

function changedAt(file) {
  return statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0
}

function newestChange(target) {
  const stat = statSync(target)
  if (!stat.isDirectory()) return stat.mtimeMs
  return Math.max(stat.mtimeMs, ...readdirSync(target).map(name => newestChange(path.join(target, name))))
}

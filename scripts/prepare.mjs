// Brings a fresh clone into a state that starts: packages, a browser, and the built program.
// Says in one line what it does whenever that takes long, and does nothing when all is there.
import { spawnSync } from 'node:child_process'
import { existsSync, lstatSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { writeCatalogs } from './catalogs.mjs'

export const root = path.dirname(path.dirname(fileURLToPath(import.meta.url)))
const inRoot = (...parts) => path.join(root, ...parts)
const VITE = inRoot('node_modules', 'vite', 'bin', 'vite.js')
const DEVICES_CONFIG = 'vite.devices.config.ts'
const BUILT_FROM = ['src', 'package.json', 'package-lock.json', 'vite.config.ts', 'vite.main.config.ts', DEVICES_CONFIG]
/** On a Node without this version of Node-API the database driver crashes without a word. Node 22 has it since 22.14. */
const NODE_API_OF_DRIVER = 10
/** Names the start that is installing or building. */
const BUSY_START = inRoot('dist', 'busy-start')
/** By then a start that was broken off may share its number with another process. One that installs renews the file. */
const LONGEST_SILENCE_MS = 600_000

export function installPackages() {
  oneStartAtATime(() => missingPackages().length > 0, installMissing)
}

function installMissing() {
  say('Installing packages …')
  // `npm ci` empties the folder first, and Windows can't delete the Node in it while that runs this script.
  npm(existsSync(inRoot('node_modules')) ? 'install --no-save' : 'ci')
  // npm leaves out, without a word, binaries that ask for a newer Node than the user's. By name it installs them; by force,
  // since an older npm has removed from package-lock.json which of them are for this system.
  const leftOut = missingPackages()
  if (leftOut.length > 0) npm(`install --no-save --force ${leftOut.map(({ name }) => name).join(' ')}`)
  // On a full disk npm takes a half Node for a whole one. The next start fetches it anew.
  if (!findNode()) for (const folder of packagedNodes()) rmSync(folder, { recursive: true, force: true })
  // Windows can't follow them through a folder with "&" in its name, so that only the first start would succeed.
  if (process.platform === 'win32' && root.includes('&')) removeLinksToNode()
}

/** Whoever sees nothing happen may start a second time. Two would delete each other's packages, or refuse to build. */
function oneStartAtATime(isDue, work) {
  if (!isDue()) return
  if (isOtherStartBusy()) say('Another start is getting the program ready. Waiting for it …')
  do {
    while (isOtherStartBusy()) pause()
    mkdirSync(path.dirname(BUSY_START), { recursive: true })
    writeFileSync(BUSY_START, String(process.pid))
    // Of several that have waited, the last to write is the next.
    pause()
  } while (isOtherStartBusy())
  if (isDue()) work()
  rmSync(BUSY_START, { force: true })
}

function isOtherStartBusy() {
  // Before the computer was switched on, no start of today was busy.
  if (Date.now() - changedAt(BUSY_START) > Math.min(os.uptime() * 1000, LONGEST_SILENCE_MS)) return false
  try {
    const pid = Number(readFileSync(BUSY_START, 'utf8'))
    // A power cut or a full disk leaves the file empty.
    return pid > 0 && pid !== process.pid && process.kill(pid, 0)
  } catch {
    return false
  }
}

function pause() {
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 200)
}

/** The Node that the program, its build and its tests run on: the packaged one, else the user's if it is new enough. */
export function programNode() {
  const node = findNode()
  if (node) return node
  say('The program has no Node.js that runs here. If the disk is full, make room and start again.')
  say('Otherwise install Node.js 24 or newer from https://nodejs.org')
  process.exit(1)
}

function findNode() {
  const packaged = packagedNodes()
    .map(folder => path.join(folder, 'bin', process.platform === 'win32' ? 'node.exe' : 'node'))
    .find(runs)
  if (packaged) return packaged
  // npm would start the next command on the packaged Node, which can't run here.
  removeLinksToNode()
  return Number(process.versions.napi) >= NODE_API_OF_DRIVER && runs(process.execPath) && process.execPath
}

/** An empty file, as a full disk leaves it, ends without a fault, but says nothing. */
function runs(node) {
  return spawnSync(node, ['--version']).stdout?.length > 0
}

/** One for each system, of which npm installs this one's. */
function packagedNodes() {
  return Object.keys(readJson('package.json').optionalDependencies).map(name => inRoot('node_modules', name))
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
  oneStartAtATime(isStale, build)
}

function isStale() {
  const built = changedAt(inRoot('dist', 'main', 'main.js'))
  return BUILT_FROM.some(name => newestChange(inRoot(name)) >= built)
}

function build() {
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

/** In a terminal on Windows the program hears of its end by itself, and a signal from here would kill it on the spot. */
export function passOn(signal, program) {
  return process.platform === 'win32' || program.kill(signal)
}

export function say(line) {
  console.log(line)
}

/**
 * Through a shell, since npm is a script on Windows. The build needs the tools that NODE_ENV=production leaves out.
 *
 * After Ctrl+C or in a closed terminal npm would work on for a while and then delete what it has installed, also from
 * under the next start. So the shell ends it together with this script; on Windows the prompt stays away until npm has
 * ended.
 */
function npm(command) {
  // In place of a link npm makes a folder of its own, and the one that the link leads to isn't ours.
  if (!isLink(inRoot('node_modules'))) removeHalfPackages()
  const line = `npm ${command} --include=dev --loglevel=error`
  const isWindows = process.platform === 'win32'
  if (isWindows) process.on('SIGINT', () => {})
  const endingWithScript = `${line} & {
    trap 'kill -9 $!' HUP INT TERM
    while kill -0 $! && kill -0 $PPID; do touch -c dist/busy-start; sleep 0.2; done
    kill -9 $!
    wait $!
  } 2>/dev/null`
  run(isWindows ? line : endingWithScript, [], { shell: true, shown: line })
}

function run(command, args, { shown = [command, ...args].join(' '), ...options } = {}) {
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: ['ignore', 'ignore', 'inherit'], ...options })
  if (status === 0) return
  say(`This failed: ${shown}${error ? ` (${error.message})` : ''}`)
  process.exit(1)
}

/**
 * What this system needs and npm has not installed: `name@version` and its place. npm writes its list last, but a folder
 * that it names may have been deleted since.
 */
function missingPackages() {
  const listOfInstalled = path.join('node_modules', '.package-lock.json')
  const installed = existsSync(inRoot(listOfInstalled)) ? readJson(listOfInstalled).packages : {}
  const { '': _program, ...wanted } = readJson('package-lock.json').packages
  const { glibcVersionRuntime } = process.report.getReport().header
  const system = { os: process.platform, cpu: process.arch, libc: glibcVersionRuntime ? 'glibc' : 'musl' }
  const isForThisSystem = entry =>
    Object.keys(system).every(key => !entry[key] || [entry[key]].flat().includes(system[key]))
  return Object.entries(wanted)
    .filter(([place, { version }]) => installed[place]?.version !== version || !existsSync(inRoot(place)))
    .filter(([, entry]) => !entry.optional || isForThisSystem(entry))
    .map(([place, { version }]) => ({ place, name: `${place.split('node_modules/').at(-1)}@${version}` }))
}

/** An installation that was broken off or has filled the disk leaves them, and npm would take them for whole ones. */
function removeHalfPackages() {
  for (const { place } of missingPackages()) {
    // The Node that runs this script is whole, and Windows can't delete it.
    if (process.execPath.startsWith(inRoot(place, path.sep))) continue
    rmSync(inRoot(place), { recursive: true, force: true, maxRetries: 10 })
  }
  // They would lead to the next half Node, and every later start would fail on it.
  if (!packagedNodes().some(existsSync)) removeLinksToNode()
}

/** Without them, npm starts the next command on the user's Node. */
function removeLinksToNode() {
  for (const link of ['node', 'node.cmd', 'node.ps1']) rmSync(inRoot('node_modules', '.bin', link), { force: true })
}

function readJson(file) {
  return JSON.parse(readFileSync(inRoot(file), 'utf8'))
}

function isLink(file) {
  return lstatSync(file, { throwIfNoEntry: false })?.isSymbolicLink()
}

function changedAt(file) {
  return statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0
}

function newestChange(target) {
  const stat = statSync(target)
  if (!stat.isDirectory()) return stat.mtimeMs
  return Math.max(stat.mtimeMs, ...readdirSync(target).map(name => newestChange(path.join(target, name))))
}

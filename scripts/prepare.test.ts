import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

/** With a program of four packages, and a stand-in for npm that notes what it is asked for. */

const { platform, arch } = process
const LOCK = {
  '': {},
  'node_modules/builder': { version: '1.0.0' },
  'node_modules/@builder/here': { version: '1.0.0', optional: true, os: [platform], cpu: [arch] },
  'node_modules/@builder/elsewhere': { version: '1.0.0', optional: true, os: ['elsewhere'], cpu: [arch] },
  'node_modules/packaged-node': { version: '1.0.0', optional: true, os: platform, cpu: arch },
}
/** As npm does on a Node that is too old for it, this leaves the binary out unless it is named. */
const NPM = `#!${process.execPath}
const fs = require('node:fs')
fs.appendFileSync('asked', process.argv.slice(2).join(' ') + '\\n')
const { packages } = JSON.parse(fs.readFileSync('package-lock.json'))
if (!process.argv.includes('@builder/here@1.0.0')) delete packages['node_modules/@builder/here']
delete packages['node_modules/@builder/elsewhere']
for (const place of Object.keys(packages)) fs.mkdirSync(place || 'node_modules', { recursive: true })
fs.writeFileSync('node_modules/.package-lock.json', JSON.stringify({ packages }))`

let folder: string
const inFolder = (...parts: string[]) => path.join(folder, ...parts)

beforeEach(({ skip }) => {
  skip(platform === 'win32', 'npm is no program there that a script could stand in for')
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'prepare-'))
  for (const name of ['prepare.mjs', 'catalogs.mjs']) {
    fs.cpSync(new URL(name, import.meta.url), inFolder('scripts', name))
  }
  write('package.json', JSON.stringify({ optionalDependencies: { 'packaged-node': '1.0.0' } }))
  write('package-lock.json', JSON.stringify({ packages: LOCK }))
  write('bin/npm', NPM)
})
afterEach(() => fs.rmSync(folder, { recursive: true, force: true }))

it('installs by name what npm has left out, and nothing when all is there', () => {
  run('installPackages()')
  run('installPackages()')
  expect(fs.readFileSync(inFolder('asked'), 'utf8').split('\n')).toEqual([
    'ci --include=dev --loglevel=error',
    'install --no-save --force @builder/here@1.0.0 --include=dev --loglevel=error',
    '',
  ])
})

it('fetches anew what an installation that was broken off has left half, or listed and taken back', () => {
  write('node_modules/builder/package.json', '{"version":"1.0.0"}')
  run('installPackages()')
  expect(fs.readdirSync(inFolder('node_modules/builder'))).toEqual([])

  fs.rmSync(inFolder('node_modules/builder'), { recursive: true })
  run('installPackages()')
  expect(fs.existsSync(inFolder('node_modules/builder'))).toBe(true)
})

it('fetches a Node anew that a full disk has left half there', () => {
  run(`process.execPath = 'too old'; installPackages()`)
  expect(fs.existsSync(inFolder('node_modules/packaged-node'))).toBe(false)
  run('installPackages()')
  expect(fs.existsSync(inFolder('node_modules/packaged-node'))).toBe(true)
})

it('leaves alone what another start is installing', async () => {
  write('node_modules/builder/half', '')
  write('dist/busy-start', String(process.pid))
  const second = spawn(process.execPath, scriptOf('installPackages()'), inFolderWithNpm())
  await once(second.stdout, 'data')
  expect(fs.existsSync(inFolder('node_modules/builder/half'))).toBe(true)
  fs.rmSync(inFolder('dist/busy-start'))
  await once(second, 'exit')
  expect(fs.readdirSync(inFolder('node_modules/builder'))).toEqual([])
})

it('waits for no start that was broken off when the computer went out', () => {
  write('dist/busy-start', String(process.pid))
  const aMinuteAgo = Date.now() / 1000 - 60
  fs.utimesSync(inFolder('dist/busy-start'), aMinuteAgo, aMinuteAgo)
  expect(run('os.uptime = () => 30; installPackages()')).not.toContain('Waiting')
})

it('deletes nothing in a folder elsewhere that node_modules is a link to', () => {
  write('elsewhere/builder/package.json', '{"version":"1.0.0"}')
  fs.symlinkSync('elsewhere', inFolder('node_modules'))
  run('installPackages()')
  expect(fs.readdirSync(inFolder('elsewhere/builder'))).toEqual(['package.json'])
})

it.each([
  ['SIGINT', 'everybody'],
  ['SIGHUP', 'everybody'],
  ['SIGKILL', 'the script alone'],
] as const)('after a %s to %s neither npm nor half a Node is in the way of the next start', async (signal, to) => {
  fs.mkdirSync(inFolder('node_modules/.bin'), { recursive: true })
  fs.symlinkSync('../packaged-node/bin/node', inFolder('node_modules/.bin/node'))
  // As npm does, this one puts its end off.
  write('bin/npm', `#!/bin/sh\ntrap '' INT HUP\necho $$ > npm.new\nmv npm.new npm\nwhile :; do sleep 0.1; done`)
  const script = spawn(process.execPath, scriptOf('installPackages()'), { ...inFolderWithNpm(), detached: true })
  const npm = await vi.waitFor(() => fs.readFileSync(inFolder('npm'), 'utf8').trim(), 20_000)
  process.kill(to === 'everybody' ? -script.pid! : script.pid!, signal)
  // Gone, or a corpse that the system has yet to clear away.
  const state = () => spawnSync('ps', ['-o', 'stat=', '-p', npm], { encoding: 'utf8' }).stdout
  await vi.waitFor(() => expect(state()).toMatch(/^(Z|$)/), 10_000)
  expect(fs.readdirSync(inFolder('node_modules/.bin'))).toEqual([])
})

it.each([
  ['cannot run', '#!/bin/sh\nexit 1'],
  ['is an empty file, as a full disk leaves it', ''],
])("goes back to the user's Node where the packaged one %s, also for the next command", (_case, packaged) => {
  write('node_modules/packaged-node/bin/node', packaged)
  fs.mkdirSync(inFolder('node_modules/.bin'))
  fs.symlinkSync('../packaged-node/bin/node', inFolder('node_modules/.bin/node'))
  expect(run('console.log(programNode())')).toBe(`${process.execPath}\n`)
  expect(fs.readdirSync(inFolder('node_modules/.bin'))).toEqual([])
})

function write(name: string, content: string): void {
  fs.mkdirSync(path.dirname(inFolder(name)), { recursive: true })
  fs.writeFileSync(inFolder(name), content, { mode: 0o755 })
}

function run(call: string): string {
  const { status, stdout, stderr } = spawnSync(process.execPath, scriptOf(call), {
    ...inFolderWithNpm(),
    encoding: 'utf8',
  })
  expect([status, stderr]).toEqual([0, ''])
  return stdout
}

function scriptOf(call: string): string[] {
  const script = `import os from 'node:os'; import { installPackages, programNode } from './scripts/prepare.mjs'; ${call}`
  return ['--input-type=module', '--eval', script]
}

function inFolderWithNpm(): { cwd: string; env: NodeJS.ProcessEnv } {
  return { cwd: folder, env: { ...process.env, PATH: `${inFolder('bin')}:${process.env.PATH}` } }
}

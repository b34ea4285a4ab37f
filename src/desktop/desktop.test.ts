import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { createHash, randomBytes } from 'node:crypto'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { connect, connectToBox, type RunningWindow } from './testing'

type TestApi = Record<string, (...args: unknown[]) => Promise<unknown>>
declare const api: { test: TestApi }

const PROGRAM = fileURLToPath(new URL('fixtures/program.ts', import.meta.url))
const PAGE = pathToFileURL(fileURLToPath(new URL('fixtures/page/index.html', import.meta.url))).href

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'desktop-test-'))
let program: Program
let window: RunningWindow

beforeAll(async () => {
  program = start(folder)
  window = await connect(folder)
})

afterAll(async () => {
  program.process.kill('SIGKILL')
  await vi.waitFor(() => expect(browserProcesses()).toBe(0), { timeout: 20_000 })
  await fs.promises.rm(folder, { recursive: true, force: true, maxRetries: 10 })
})

test('requests reach their handlers, and failures come back as their message', async () => {
  const { ui } = window
  expect(await ui.evaluate(() => api.test.echo!(undefined, 'ş', { a: 1 }))).toEqual({
    url: PAGE,
    count: 3,
    args: [null, 'ş', { a: 1 }],
  })
  const failure = await ui.evaluate(() =>
    api.test.fail!().catch(error => [error instanceof Error, { ...error }, `${error}`]),
  )
  expect(failure).toEqual([true, {}, 'Error: Kayıt bulunamadı'])
  await expect(ui.evaluate(() => api.test.missing!())).rejects.toThrow("No handler for 'missing'")
})

test('long answers arrive whole', async () => {
  const answer = await window.ui.evaluate(async () => {
    const rows = (await api.test.list!(50_000)) as object[]
    return [rows.length, rows[49_998], rows[49_999]]
  })
  expect(answer).toEqual([50_000, { id: 49_998, name: 'Ürün 49998' }, { id: 49_999, name: 'Ürün 49999', note: null }])
})

test('long lists find their places deep inside an answer', async () => {
  const lengths = [3, 4_001, 0, 2_000, 2_001]
  const text = await window.ui.evaluate(async lengths => JSON.stringify(await api.test.groups!(lengths)), lengths)
  expect(JSON.parse(text)).toEqual({ groups: lengths.map(length => ({ length, ids: [...Array(length).keys()] })) })
})

test.each([0, 1_500_001])('a file of %i bytes arrives as a Blob', async size => {
  const [file, bytes] = [path.join(folder, 'photo'), randomBytes(size)]
  fs.writeFileSync(file, bytes)
  const arrived = await window.ui.evaluate(async file => {
    const blob = (await api.test.file!(file)) as Blob
    return [blob.type, ...new Uint8Array(await crypto.subtle.digest('SHA-256', await blob.arrayBuffer()))]
  }, file)
  expect(arrived).toEqual(['image/png', ...createHash('sha256').update(bytes).digest()])
})

test('the page reaches nothing but its functions', async () => {
  const { ui, shell } = window
  const found = await ui.evaluate(async () => {
    const fails = (promise: Promise<unknown>) =>
      promise.then(
        () => false,
        () => true,
      )
    const call = new RTCPeerConnection()
    const waysOut: string[] = []
    const searched = new Promise<void>(resolve => {
      call.onicecandidate = ({ candidate }) => (candidate ? waysOut.push(candidate.candidate) : resolve())
    })
    call.createDataChannel('')
    await call.setLocalDescription()
    await searched
    return {
      waysOut,
      atStart: (globalThis as unknown as { globalsAtStart: object }).globalsAtStart,
      frozen: Object.isFrozen(api) && Object.isFrozen(api.test),
      network: await fails(fetch('http://127.0.0.1:9/')),
      files: await fails(fetch('file:///etc/hostname')),
      outside: (await fetch('/..%2f..%2fprogram.ts')).status,
      newWindow: open('about:blank'),
      location: await fails(
        new Promise((resolve, reject) => navigator.geolocation.getCurrentPosition(resolve, reject)),
      ),
    }
  })
  expect(found).toEqual({
    waysOut: [],
    atStart: { api: 'object', binding: 'undefined', relay: 'undefined' },
    frozen: true,
    network: true,
    files: true,
    outside: 404,
    newWindow: null,
    location: true,
  })
  // A frame of its own gives the page no second road.
  await ui.evaluate(() => document.body.append(document.createElement('iframe')))
  expect(
    await shell
      .frames()
      .at(-1)!
      .evaluate(() => 'api' in globalThis),
  ).toBe(false)

  await ui.evaluate(() => location.assign('https://example.com/?stolen'))
  await program.told('navigate https://example.com/?stolen')
  expect(await ui.evaluate(() => document.title)).toBe('Deneme')
})

test('the menu works by mouse and by keyboard, and gives the focus back', async () => {
  const { ui, shell } = window
  const field = ui.getByLabel('Ad')
  await field.selectText()
  await shell.getByRole('menuitem', { name: 'Düzen' }).click()
  await shell.getByRole('menuitem', { name: 'Kes' }).click()
  await expect.poll(() => field.inputValue()).toBe('')

  await shell.keyboard.press('Alt')
  await shell.getByRole('menuitem', { name: 'Düzen' }).and(shell.locator(':focus')).waitFor()
  await shell.keyboard.press('Enter')
  await shell.keyboard.press('ArrowDown')
  await shell.keyboard.press('Enter')
  await expect.poll(() => field.inputValue()).toBe('Yıldız İnşaat')

  const width = () => ui.evaluate(() => innerWidth)
  const before = await width()
  await shell.keyboard.press('Control++')
  await expect.poll(width).toBeLessThan(before)
})

test('a message box answers the chosen button, Escape its cancel button, and it goes when it no longer holds', async () => {
  const { ui, shell } = window
  const ask = () =>
    ui.evaluate(() =>
      api.test.ask!({ message: 'Kapat?', buttons: ['Evet', 'Hayır', 'Belki'], defaultId: 1, cancelId: 2 }),
    )
  const box = shell.getByRole('alertdialog')

  for (const [key, answer] of [
    ['Enter', 1],
    ['Escape', 2],
  ] as const) {
    const asked = ask()
    await box.getByRole('button', { name: 'Hayır' }).and(shell.locator(':focus')).waitFor()
    await shell.keyboard.press(key)
    expect(await asked).toBe(answer)
  }
  const asked = ask()
  await box.getByRole('button', { name: 'Evet' }).click()
  expect(await asked).toBe(0)

  expect(await ui.evaluate(() => api.test.note!('Lütfen bekleyin'))).toBe(0)
  expect(await box.count()).toBe(0)
})

test('the picker chooses files of the filter, and makes folders', async () => {
  const { ui, shell } = window
  const files = path.join(folder, 'files')
  fs.mkdirSync(files)
  for (const name of ['a.XLSX', 'b.xlsx', '~$b.xlsx', 'c.txt']) fs.writeFileSync(path.join(files, name), '')
  const pick = (options: object) =>
    ui.evaluate(given => api.test.pick!(given), { title: 'Seçin', startFolder: files, ...options })
  const options = shell.getByRole('option')

  const several = pick({ pick: 'files', filter: { name: 'Excel', extensions: ['xlsx'] } })
  await options.nth(1).click()
  expect(await options.count()).toBe(2)
  await options.nth(0).click()
  await shell.getByRole('button', { name: 'Open' }).click()
  expect(await several).toEqual([path.join(files, 'b.xlsx'), path.join(files, 'a.XLSX')])

  const made = pick({ pick: 'folder' })
  await shell.getByRole('button', { name: 'New folder' }).click()
  await shell.getByRole('textbox', { name: 'New folder' }).fill('Yedek')
  await shell.keyboard.press('Enter')
  const address = shell.getByRole('textbox', { name: 'Name' })
  await expect.poll(() => address.inputValue()).toBe(path.join(files, 'Yedek'))
  await shell.getByText('This folder is empty.').waitFor()
  await shell.getByRole('button', { name: 'Choose' }).click()
  expect(await made).toEqual([path.join(files, 'Yedek')])
  expect(fs.statSync(path.join(files, 'Yedek')).isDirectory()).toBe(true)
})

test('a document is printed without its scripts', async () => {
  const html = '<p>bir</p><script>document.body.innerHTML = "<p style=break-before:page>iki</p>".repeat(3)</script>'
  const pdf = (await window.ui.evaluate(given => api.test.print!(given), html)) as string
  expect(pdf.slice(0, 5)).toBe('%PDF-')
  expect(pdf.match(/\/Type \/Page\b/g)).toHaveLength(1)
})

test('developer tools that open all the same are closed', async () => {
  const { shell } = window
  const browser = await shell.context().browser()!.newBrowserCDPSession()
  const targets = async () => (await browser.send('Target.getTargets')).targetInfos
  const { targetId } = (await targets()).find(target => target.type === 'page')!
  await browser.send('Target.openDevTools', { targetId }).catch(() => {})
  await program.told('devToolsOpened')
  await expect.poll(async () => (await targets()).filter(({ url }) => url.startsWith('devtools://'))).toEqual([])
})

test('a frame whose process died loads anew, and its box counts as cancelled', async () => {
  const { ui, shell } = window
  program.events.length = 0
  ui.evaluate(() => api.test.ask!({ message: 'Kapat?' })).catch(() => {})
  await shell.getByRole('alertdialog').waitFor()
  const frame = await shell.context().newCDPSession(shell)
  frame.send('Page.crash').catch(() => {})
  await program.told('box ended')
  await window.close()

  window = await connect(folder)
  await window.shell.getByRole('menuitem', { name: 'Düzen' }).waitFor()
  expect(await window.ui.evaluate(() => api.test.echo!())).toMatchObject({ url: PAGE })
})

test('a second start tells the first one and ends', async () => {
  const second = start(folder)
  await second.told('already running')
  await program.told('secondInstance')
  expect(await second.ended).toBe(0)
})

test('the program is asked before its window closes, and then ends in order', async () => {
  const { ui, shell } = window
  await shell.close({ runBeforeUnload: true })
  await program.told('close refused')
  await ui.evaluate(() => api.test.allowClosing!())
  program.events.length = 0
  await shell.close({ runBeforeUnload: true })
  expect(await program.ended).toBe(0)
  expect(program.events).toEqual(['close', 'closed', 'allWindowsClosed', 'beforeQuit', 'willQuit'])
})

test('a question before the window opens has a window of its own', async () => {
  program.process.kill('SIGKILL')
  await program.ended
  program = start(folder, 'ask')
  const { shell } = await connectToBox(folder)
  const yes = shell.getByRole('button', { name: 'Evet' })
  await yes.waitFor()
  // The blank window that was prepared for the program has made way.
  await expect.poll(() => browserProcesses(`${folder}/browser `)).toBe(0)
  // The window may close before the click has been confirmed.
  await yes.click().catch(() => {})
  await program.told('answer 1')
  await program.told('open')
})

test('a killed program leaves no browser behind, and starts again', async ({ skip }) => {
  skip(process.platform === 'win32', 'it has no ps')
  expect(browserProcesses()).not.toBe(0)
  program.process.kill('SIGKILL')
  await expect.poll(browserProcesses, { timeout: 5_000 }).toBe(0)
  program = start(folder)
  await program.told('open')
})

interface Program {
  process: ChildProcess
  events: string[]
  told(event: string): Promise<void>
  ended: Promise<number | null>
}

function start(...args: string[]): Program {
  const child = spawn(process.execPath, ['--import', 'tsx', PROGRAM, ...args], {
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, VELMO_AUTOMATION: '1' },
  })
  const events: string[] = []
  child.stdout.on('data', text => events.push(...String(text).trim().split('\n')))
  return {
    process: child,
    events,
    told: event => vi.waitFor(() => expect(events).toContain(event), { timeout: 20_000 }),
    ended: new Promise(resolve => child.on('close', resolve)),
  }
}

function browserProcesses(profile = folder): number {
  if (process.platform === 'win32') return 0
  const commands = execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' })
  return commands.split('\n').filter(command => command.includes(`--user-data-dir=${profile}`)).length
}

import { once } from 'node:events'
import fs from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { installedBrowsers } from './browser/find'
import { launchBrowser } from './browser/launch'
import { events } from './events'
import { openFrameWindow, WindowClosed } from './frameWindow'
import { setDataFolder } from './paths'
import { createPdfPrinter } from './pdf'
import { testFolder, writeScript } from './testSystem'

const SIZE = { width: 460, height: 260 }

// Elsewhere browsers are not looked for in PATH.
test.runIf(process.platform === 'linux')(
  'a browser that may not be driven makes way for the next one, which also prints',
  async () => {
    const folder = testFolder()
    const silent = writeScript(path.join(folder, 'google-chrome-stable'), 'echo > "$0.started"\nexec sleep 600')
    setDataFolder(folder)
    fs.writeFileSync(path.join(folder, 'preferred-browser'), silent)
    vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
    expect(installedBrowsers()[0]).toBe(silent)
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    onTestFinished(() => void vi.useRealTimers())

    const gone = once(events, 'childGone')
    const launched = launchBrowser({ ...SIZE, profileFolder: path.join(folder, 'browser'), title: 'Deneme' })
    await vi.waitFor(() => fs.statSync(`${silent}.started`), { timeout: 20_000 })
    // On a computer that has just been switched on, a good one needs half a minute, however many there are.
    vi.advanceTimersByTime(30_000)
    expect(await Promise.race([gone, wait(200, 'still waited for')])).toBe('still waited for')
    vi.advanceTimersByTime(30_000)
    expect(await gone).toMatchObject([{ reason: expect.stringContaining(silent) }])
    const browser = await launched
    expect(fs.readFileSync(path.join(folder, 'preferred-browser'), 'utf8')).toBe(installedBrowsers()[0])

    const printer = createPdfPrinter(() => {})
    expect((await printer.print('<p>bir</p>')).subarray(0, 5).toString()).toBe('%PDF-')
    printer.end()
    await browser.close()
  },
)

test('a window has its name from the start, loads again when it is stopped, hears the keyboard, and a held key answers no box', async () => {
  const browser = await launchBrowser({ ...SIZE, profileFolder: testFolder(), title: 'Ön Büro' })
  onTestFinished(() => browser.close())
  const { page } = browser
  const title = async () => (await page.send('Runtime.evaluate', { expression: 'document.title' })).result.value
  await expect.poll(title).toBe('Ön Büro')

  let loads = 0
  page.on('Fetch.requestPaused', () => {
    if (++loads <= 3) page.send('Page.stopLoading')
  })
  const window = await openFrameWindow(browser, { title: 'Ön Büro', ui: null })
  expect(loads).toBeGreaterThan(3)
  const focus = await page.send('Runtime.evaluate', { expression: 'document.hasFocus()' })
  expect(focus.result.value).toBe(true)

  const answered = vi.fn()
  const box = { kind: 'info', title: '', message: 'Yedek?', detail: '', buttons: ['Evet', 'Hayır'] } as const
  const answer = window.call('messageBox', { ...box, buttons: [...box.buttons], defaultId: 0, cancelId: 1 })
  answer.then(answered)
  // Asked after the box, so that it is there when this is answered.
  await window.call('hiddenHeight')
  const escapeKey = { key: 'Escape', windowsVirtualKeyCode: 27 }
  const enterKey = { key: 'Enter', windowsVirtualKeyCode: 13, text: '\r' }
  const press = (key: typeof escapeKey, autoRepeat: boolean) =>
    page.send('Input.dispatchKeyEvent', { type: 'keyDown', autoRepeat, ...key })
  await press(enterKey, true)
  await press(escapeKey, true)
  await title()
  expect(answered).not.toHaveBeenCalled()
  await press(escapeKey, false)
  expect(await answer).toBe(1)
})

test('a window that is closed at once has been closed, and did not fail', async () => {
  const browser = await launchBrowser({ ...SIZE, profileFolder: testFolder(), title: 'Deneme' })
  await browser.connection.browser.send('Target.closeTarget', { targetId: browser.targetId })
  await expect(openFrameWindow(browser, { title: 'Deneme', ui: null })).rejects.toBeInstanceOf(WindowClosed)
})

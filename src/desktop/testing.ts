import fs from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Frame, type Page } from 'playwright-core'

export interface RunningWindow {
  /** The program's own page: `ui.getByRole('button', { name: 'Kaydet' }).click()`. */
  ui: Frame
  /** The frame around it: menu, message boxes and the picker; also keyboard and mouse of the whole window. */
  shell: Page
  /** Writes a picture of the whole window. */
  screenshot(file: string): Promise<void>
  /** Lets go of the window, which stays open. */
  close(): Promise<void>
}

const PATIENCE_MS = 30_000

/**
 * Connects a test to the window of a running program. The program must have been started with `VELMO_AUTOMATION=1`:
 *
 *     const { ui, shell, screenshot, close } = await connect(dataFolder)
 *     await ui.getByLabel('Tutar').fill('12,50')
 *     await shell.getByRole('menuitem', { name: 'Dosya' }).click()
 *
 * A box that is shown before the window exists has a window of its own: `connectToBox(dataFolder)`.
 */
export async function connect(dataFolder: string): Promise<RunningWindow> {
  const { shell, close } = await connectTo(path.join(dataFolder, 'browser'))
  const ui = await until(() => shell.frames().find(frame => frame.parentFrame() && frame.url().startsWith('http')))
  await ui.waitForLoadState()
  return { ui, shell, close, screenshot: file => takePicture(shell, file) }
}

export async function connectToBox(dataFolder: string): Promise<Omit<RunningWindow, 'ui'>> {
  const { shell, close } = await connectTo(path.join(dataFolder, 'browser-box'))
  return { shell, close, screenshot: file => takePicture(shell, file) }
}

async function connectTo(profileFolder: string): Promise<{ shell: Page; close(): Promise<void> }> {
  const portFile = path.join(profileFolder, 'DevToolsActivePort')
  // The browser creates the file a moment before it fills it.
  const port = await until(() => fs.existsSync(portFile) && fs.readFileSync(portFile, 'utf8').split('\n')[0])
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
  const shell = await until(() =>
    browser
      .contexts()
      .flatMap(context => context.pages())
      .find(page => page.url().startsWith('https://')),
  )
  // Without a listener, Playwright would answer the question of a closing window itself.
  shell.on('dialog', () => {})
  return { shell, close: () => browser.close() }
}

async function takePicture(page: Page, file: string): Promise<void> {
  await page.screenshot({ path: file })
}

async function until<T>(find: () => T | undefined | null | false): Promise<T> {
  for (const end = Date.now() + PATIENCE_MS; Date.now() < end; await wait(20)) {
    const found = find()
    if (found) return found
  }
  throw new Error('The window did not appear. Was the program started with VELMO_AUTOMATION=1?')
}

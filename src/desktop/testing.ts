import fs from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Frame, type Page } from 'playwright-core'

/** A window that shows nothing but a box. */
interface RunningBox {
  /** The window's own frame: menu, message boxes and the picker; also keyboard and mouse of the whole window. */
  shell: Page
  /** Writes a picture of the whole window. */
  screenshot(file: string): Promise<unknown>
  /** Lets go of the window, which stays open. */
  close(): Promise<void>
}

export interface RunningWindow extends RunningBox {
  /** The program's page inside the frame: `ui.getByRole('button', { name: 'Kaydet' }).click()`. */
  ui: Frame
}

const PATIENCE_MS = 30_000

/**
 * Connects a test to the window of a running program. The program must have been started with `VELMO_AUTOMATION=1`:
 *
 *     const { ui, shell, screenshot, close } = await connect(dataFolder)
 *     await ui.getByLabel('Tutar').fill('12,50')
 *     await shell.getByRole('menuitem', { name: 'Dosya' }).click()
 */
export async function connect(dataFolder: string): Promise<RunningWindow> {
  const window = await connectTo(path.join(dataFolder, 'browser'), 'iframe')
  const ui = await until(() =>
    window.shell.frames().find(frame => frame.parentFrame() && frame.url().startsWith('http')),
  )
  await ui.waitForLoadState()
  return { ...window, ui }
}

/** A box that is shown before the program has a window gets one of its own. */
export function connectToBox(dataFolder: string): Promise<RunningBox> {
  return connectTo(path.join(dataFolder, 'browser-box'), 'page')
}

async function connectTo(profileFolder: string, lastPart: 'page' | 'iframe'): Promise<RunningBox> {
  const portFile = path.join(profileFolder, 'DevToolsActivePort')
  // The browser creates the file a moment before it fills it.
  const port = await until(() => fs.existsSync(portFile) && fs.readFileSync(portFile, 'utf8').split('\n')[0])
  const address = `http://127.0.0.1:${port}`
  // The browser drops a page that it is just loading when Playwright comes in between.
  await until(async () => {
    // An idle connection would hold up the browser's end.
    const answer = await fetch(`${address}/json/list`, { headers: { connection: 'close' } })
    const targets = (await answer.json()) as { type: string; url: string }[]
    return targets.some(({ type, url }) => type === lastPart && url.startsWith('http'))
  })
  const browser = await chromium.connectOverCDP(address)
  const shell = await until(() =>
    browser
      .contexts()
      .flatMap(context => context.pages())
      .find(page => page.url().startsWith('https://')),
  )
  // Without a listener, Playwright would answer the question of a closing window itself.
  shell.on('dialog', () => {})
  return { shell, screenshot: file => shell.screenshot({ path: file }), close: () => browser.close() }
}

async function until<T>(find: () => T | Promise<T>): Promise<NonNullable<T>> {
  for (const end = Date.now() + PATIENCE_MS; Date.now() < end; await wait(20)) {
    const found = await find()
    if (found) return found
  }
  throw new Error('The window did not appear. Was the program started with VELMO_AUTOMATION=1?')
}

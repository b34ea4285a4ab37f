import fs from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { hasNoDisplay, launchBrowser } from './browser/launch'
import type { MessageBoxView, PickerView } from './frame/types'
import { type FrameWindow, openFrameWindow } from './frameWindow'
import { dataFolder, PROGRAM_NAME } from './paths'
import { usualPlaces } from './places'
import { showSystemBox } from './systemBox'
import { texts } from './texts'
import type { AppWindow, Dialogs, MessageBoxOptions, OpenDialogOptions } from './types'

/** The small window of a box that is shown before the program has one. */
interface OwnWindow {
  width: number
  height: number
  fitsContent: boolean
  /** Where there can be no window either. */
  lastResort(): Promise<void>
}

/** A box is drawn in the program's window; without one it gets a small window of its own. */
export function createDialogs(frameForBox: (parent?: AppWindow | null) => Promise<FrameWindow | null>): Dialogs {
  // Boxes without a program window come one after the other.
  let lastAlone: Promise<unknown> = Promise.resolve()

  return { showErrorBox, showMessageBox, showOpenDialog }

  async function showErrorBox(title: string, content: string): Promise<void> {
    await showMessageBox({ kind: 'error', title, message: content })
  }

  async function showMessageBox(options: MessageBoxOptions, parent?: AppWindow | null): Promise<number> {
    const buttons = options.buttons?.length ? options.buttons : [texts.ok]
    const box: MessageBoxView = {
      kind: options.kind ?? 'info',
      title: options.title ?? '',
      message: options.message,
      detail: options.detail ?? '',
      buttons,
      defaultId: options.defaultId ?? 0,
      cancelId: options.cancelId ?? buttons.length - 1,
    }
    const ownWindow = { width: 460, height: 260, fitsContent: true, lastResort: () => showSystemBox(box) }
    const ask = (frame: FrameWindow) => {
      const answer = frame.call('messageBox', box)
      options.until?.then(() => frame.call('cancelBox', box.title || box.message)).catch(() => {})
      return answer
    }
    return (await show(ask, await frameForBox(parent), ownWindow)) ?? box.cancelId
  }

  async function showOpenDialog(options: OpenDialogOptions, parent?: AppWindow | null): Promise<string[] | null> {
    const picker: PickerView = {
      ...options,
      startFolder: options.startFolder ?? os.homedir(),
      places: await usualPlaces(),
      texts: { ...texts },
    }
    const ownWindow = { width: 760, height: 540, fitsContent: false, lastResort: async () => {} }
    return (await show(frame => frame.call('picker', picker), await frameForBox(parent), ownWindow)) ?? null
  }

  /** Answers nothing when the window closes under the box, which cancels it. */
  async function show<T>(
    call: (frame: FrameWindow) => Promise<T>,
    frame: FrameWindow | null,
    ownWindow: OwnWindow,
  ): Promise<T | undefined> {
    if (frame) return call(frame).catch(() => undefined)
    const alone = lastAlone.then(() => showAlone(call, ownWindow))
    lastAlone = alone
    return alone
  }
}

async function showAlone<T>(
  call: (frame: FrameWindow) => Promise<T>,
  { width, height, fitsContent, lastResort }: OwnWindow,
): Promise<T | undefined> {
  // Nobody could answer there, except a test.
  if (hasNoDisplay() && process.env.VELMO_AUTOMATION !== '1') {
    await lastResort()
    return undefined
  }
  const profileFolder = path.join(dataFolder(), 'browser-box')
  let frame: FrameWindow
  try {
    const browser = await launchBrowser({ width, height, profileFolder, title: PROGRAM_NAME })
    frame = await openFrameWindow(browser, { title: PROGRAM_NAME, ui: null })
  } catch {
    await lastResort()
    return undefined
  }
  frame.browser.page.on('Page.javascriptDialogOpening', () => {
    frame.browser.page.send('Page.handleJavaScriptDialog', { accept: true }).catch(() => {})
  })
  const answer = call(frame).catch(() => undefined)
  // The user may close the window meanwhile.
  if (fitsContent) await fitHeight(frame, height).catch(() => {})
  const result = await answer
  await frame.browser.close()
  // A virus scanner may still hold a file. What stays is used again by the next box; the answer must not be lost for it.
  await fs.rm(profileFolder, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 }).catch(() => {})
  return result
}

async function fitHeight(frame: FrameWindow, height: number): Promise<void> {
  const { connection, targetId } = frame.browser
  const missing = await frame.call('hiddenHeight')
  if (missing <= 0) return
  const { windowId, bounds } = await connection.browser.send('Browser.getWindowForTarget', { targetId })
  await connection.browser.send('Browser.setWindowBounds', {
    windowId,
    bounds: { height: Math.min((bounds.height ?? height) + missing, 700) },
  })
}

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { hasNoDisplay } from './browser/launch'
import { usualPlaces } from './folders'
import type { FrameFunctions, MessageBoxView, PickerView } from './frame/types'
import { type FrameWindow, openFrameWindow } from './frameWindow'
import { dataFolder, PROGRAM_NAME } from './paths'
import { showSystemBox } from './systemBox'
import { texts } from './texts'
import type { Dialogs, MessageBoxOptions, OpenDialogOptions } from './types'

const MESSAGE_SIZE = { width: 460, height: 260 }
const PICKER_SIZE = { width: 760, height: 540 }

/** A box is drawn in the program's window; without one it gets a small window of its own. */
export function createDialogs(openWindow: () => Promise<FrameWindow | null>): Dialogs {
  // Boxes without a program window come one after the other.
  let lastAlone: Promise<unknown> = Promise.resolve()

  return { showErrorBox, showMessageBox, showOpenDialog }

  async function showErrorBox(title: string, content: string): Promise<void> {
    await showMessageBox({ kind: 'error', title, message: content })
  }

  async function showMessageBox(options: MessageBoxOptions): Promise<number> {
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
    return (await show('messageBox', box, MESSAGE_SIZE, () => showSystemBox(box))) ?? box.cancelId
  }

  async function showOpenDialog(options: OpenDialogOptions): Promise<string[] | null> {
    const picker: PickerView = {
      ...options,
      startFolder: options.startFolder ?? os.homedir(),
      places: await usualPlaces(),
      texts: { ...texts },
    }
    return (await show('picker', picker, PICKER_SIZE, () => undefined)) ?? null
  }

  async function show<K extends 'messageBox' | 'picker'>(
    kind: K,
    view: Parameters<FrameFunctions[K]>[0],
    size: { width: number; height: number },
    lastResort: () => void,
  ): Promise<Awaited<ReturnType<FrameFunctions[K]>> | undefined> {
    const call = (frame: FrameWindow) => frame.call(kind, ...([view] as unknown as Parameters<FrameFunctions[K]>))
    const frame = await openWindow()
    // A window that closes under the box cancels it.
    if (frame) return call(frame).catch(() => undefined)

    const alone = lastAlone.then(() => showAlone(call, size, kind === 'messageBox', lastResort))
    lastAlone = alone
    return alone
  }
}

async function showAlone<T>(
  call: (frame: FrameWindow) => Promise<T>,
  size: { width: number; height: number },
  fitsContent: boolean,
  lastResort: () => void,
): Promise<T | undefined> {
  // Nobody could answer there, except a test.
  if (hasNoDisplay() && process.env.VELMO_AUTOMATION !== '1') {
    lastResort()
    return undefined
  }
  const profileFolder = path.join(dataFolder(), 'browser-box')
  let frame: FrameWindow
  try {
    frame = await openFrameWindow({
      ...size,
      profileFolder,
      title: PROGRAM_NAME,
      ui: null,
      globals: {},
      onPageRequest: () => undefined,
      onEvent: () => undefined,
      onReady: async () => {},
      onPage: () => {},
      mayNavigate: () => false,
    })
  } catch {
    lastResort()
    return undefined
  }
  frame.browser.page.on('Page.javascriptDialogOpening', () => {
    frame.browser.page.send('Page.handleJavaScriptDialog', { accept: true }).catch(() => {})
  })
  const answer = call(frame)
  if (fitsContent) await fitHeight(frame, size.height)
  const result = await answer.catch(() => undefined)
  await frame.browser.close()
  fs.rmSync(profileFolder, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 })
  return result
}

async function fitHeight(frame: FrameWindow, height: number): Promise<void> {
  const { connection, targetId } = frame.browser
  const missing = (await frame.call('boxHeight')) - height
  if (missing <= 0) return
  const { windowId, bounds } = await connection.browser.send('Browser.getWindowForTarget', { targetId })
  await connection.browser.send('Browser.setWindowBounds', {
    windowId,
    bounds: { height: Math.min((bounds.height ?? height) + missing, 700) },
  })
}

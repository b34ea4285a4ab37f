import { installedBrowsers } from './browser/find'
import { createDialogs } from './dialogs'
import { events } from './events'
import type { FrameWindow } from './frameWindow'
import { releaseLock, takeLock } from './lock'
import { dataFolder, PROGRAM_NAME, PROGRAM_VERSION } from './paths'
import { createPdfPrinter } from './pdf'
import { dropPreparedBrowser, prepareBrowser } from './preparedBrowser'
import { ProgramWindow } from './programWindow'
import { listPrinters, openExternal, openPath, showInFolder } from './system'
import { setTexts, texts } from './texts'
import type { AppWindow, Desktop, Menu, RequestHandler } from './types'

/** One Ctrl+C comes up to three times: from the terminal, from npm and from the script that started the program. */
const SAME_KEY_MS = 500
/** Later, the user has answered the first one's question and gone on working. */
const PRESSED_AGAIN_MS = 10_000

const handlers = new Map<string, RequestHandler>()
const pdfPrinter = createPdfPrinter(details => events.emit('childGone', { ...details, type: 'pdf' }))
const windows = new Set<ProgramWindow>()
let menus: Menu[] = []
let quitting = false
let interruptedAt = Number.NEGATIVE_INFINITY

export const desktop: Desktop = {
  on: (event, listener) => void events.on(event, listener as never),

  async requestSingleInstanceLock() {
    return takeLock(dataFolder(), () => {
      events.emit('secondInstance')
      // A program without a window has no icon in the dock; starting it again is how its user asks for one.
      if (process.platform === 'darwin') events.emit('activate')
    })
  },

  async whenReady() {
    installedBrowsers()
    for (const signal of ['SIGTERM', 'SIGHUP'] as const) process.on(signal, endSession)
    process.on('SIGINT', interrupt)
  },

  quit,
  dialogs: createDialogs(frameForBox),

  prepareWindow: prepareBrowser,

  createWindow(options) {
    const window = new ProgramWindow(options, {
      menus: () => menus,
      request,
      quit,
      showAbout,
      pageGone: details => void events.emit('pageGone', details),
      closed,
    })
    windows.add(window)
    return window
  },

  setMenu(next) {
    menus = next
    for (const window of windows) window.menuChanged()
  },

  handle(channel, handler) {
    if (handlers.has(channel)) throw new Error(`A handler for '${channel}' exists already`)
    handlers.set(channel, handler)
  },

  async copyText(text) {
    const frame = await frameForBox()
    if (!(await frame?.call('copyText', text))) throw new Error('The text could not be copied')
  },

  setTexts,
  showInFolder,
  openPath,
  openExternal,
  listPrinters,
  printToPdf: pdfPrinter.print,
}

/** The frame of the window that a box belongs to, or else of the newest one; null while there is none. */
async function frameForBox(parent?: AppWindow | null): Promise<FrameWindow | null> {
  // A blank window behind the box would look like a program that hangs.
  await dropPreparedBrowser()
  const open = [...windows]
  const window = open.find(candidate => candidate === parent) ?? open.at(-1)
  return (await window?.frameForBoxes()) ?? null
}

async function request(url: string, channel: string, args: unknown[]): Promise<unknown> {
  const handler = handlers.get(channel)
  if (!handler) throw new Error(`No handler for '${channel}'`)
  return handler({ url }, ...args)
}

/** Ends the program unless a window refuses to close. */
function quit(): void {
  if (quitting) return
  quitting = true
  events.emit('beforeQuit')
  if (windows.size === 0) exit()
  for (const window of windows) {
    window.close()
    if (!window.isClosing()) {
      quitting = false
      return
    }
  }
}

function closed(window: ProgramWindow): void {
  windows.delete(window)
  if (windows.size > 0) return
  events.emit('allWindowsClosed')
  if (quitting) exit()
}

function exit(): never {
  events.emit('willQuit')
  pdfPrinter.end()
  releaseLock()
  process.exit()
}

/** Ctrl+C in the terminal is a quit like any other, which a window may refuse. Pressed again, it is meant at once. */
function interrupt(): void {
  const now = performance.now()
  if (now - interruptedAt > PRESSED_AGAIN_MS) interruptedAt = now
  if (now - interruptedAt < SAME_KEY_MS) quit()
  else endSession()
}

/** The system ends the session, or the terminal is closed: nobody can answer a question any more. */
function endSession(): void {
  for (const window of windows) window.endSession()
  quit()
}

async function showAbout(): Promise<void> {
  await desktop.dialogs.showMessageBox({ title: PROGRAM_NAME, message: `${texts.version} ${PROGRAM_VERSION}` })
}

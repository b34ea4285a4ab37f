import { EventEmitter } from 'node:events'
import type { Desktop, DesktopEvents, RequestHandler } from './types'

const events = new EventEmitter<DesktopEvents>()
const handlers = new Map<string, RequestHandler>()

const soon = (): never => {
  throw new Error('The desktop layer is being written; this part follows within the hour.')
}

export const desktop: Desktop = {
  on: (event, listener) => void events.on(event, listener as never),
  requestSingleInstanceLock: async () => true,
  whenReady: async () => {},
  quit: () => process.exit(0),
  dialogs: { showErrorBox: soon, showMessageBox: soon, showOpenDialog: soon },
  createWindow: soon,
  setMenu: () => {},
  handle(channel, handler) {
    if (handlers.has(channel)) throw new Error(`A handler for '${channel}' exists already`)
    handlers.set(channel, handler)
  },
  copyText: soon,
  showInFolder: soon,
  openPath: soon,
  openExternal: soon,
  listPrinters: soon,
  printToPdf: soon,
}

/**
 * What the desktop layer offers: one window on an installed browser, its menu, its dialogs and the
 * system services around it. Nothing in this folder knows what the program is for.
 */

import type { DesktopTexts } from './texts'

/** A file or folder picker. `pick` decides what may be chosen; a folder may also be created. */
export interface OpenDialogOptions {
  title: string
  pick: 'file' | 'files' | 'folder'
  startFolder?: string
  filter?: { name: string; extensions: string[] }
}

export interface MessageBoxOptions {
  kind?: 'info' | 'warning' | 'error'
  title?: string
  message: string
  detail?: string
  /** In the order shown; one OK button when left out. */
  buttons?: string[]
  defaultId?: number
  /** The answer to Escape and to closing the box. */
  cancelId?: number
  /** Once this is settled, what the box says no longer holds, and it goes by itself. */
  until?: Promise<unknown>
}

/** Works before any window exists; with a parent, the box belongs to that window. */
export interface Dialogs {
  showErrorBox(title: string, content: string): Promise<void>
  /** Answers the index of the chosen button. */
  showMessageBox(options: MessageBoxOptions, parent?: AppWindow | null): Promise<number>
  /** Answers the chosen paths, or null when cancelled. */
  showOpenDialog(options: OpenDialogOptions, parent?: AppWindow | null): Promise<string[] | null>
}

export type MenuRole =
  | 'quit'
  | 'undo'
  | 'redo'
  | 'cut'
  | 'copy'
  | 'paste'
  | 'selectAll'
  | 'reload'
  | 'forceReload'
  | 'devTools'
  | 'resetZoom'
  | 'zoomIn'
  | 'zoomOut'
  | 'fullscreen'
  | 'minimize'
  | 'close'
  | 'about'

export type MenuItem = { role: MenuRole; label: string } | 'separator'
export interface Menu {
  label: string
  items: MenuItem[]
}

/** Who sent a request: the address of the frame as the file that was served, null when it is gone. */
export interface RequestSender {
  readonly url: string | null
}
export type RequestHandler = (sender: RequestSender, ...args: unknown[]) => unknown

/** A tree of plain functions on the page; each leaf names the request that it sends. */
export interface BridgeTree {
  [name: string]: string | BridgeTree
}

export interface WindowSize {
  width: number
  height: number
}

export interface WindowOptions extends WindowSize {
  minWidth: number
  minHeight: number
  /** Global objects of the page, made before its scripts run: `{ api: { cari: { list: 'cari:list' } } }`. */
  bridge: Record<string, BridgeTree>
  devTools: boolean
}

/** An event that may be stopped. */
interface Cancellable {
  preventDefault(): void
}

export interface WindowEvents {
  /** Any attempt to close: title bar, keyboard, menu, quit. */
  close: [Cancellable]
  closed: []
  readyToShow: []
  unresponsive: []
  responsive: []
  /** The operating system ends the user's session. */
  sessionEnd: []
  devToolsOpened: []
  /** The page, or a redirect of it, wants to go to another address. */
  navigate: [Cancellable, string]
}

export type PermissionPolicy = (permission: string) => boolean

export interface AppWindow {
  on<K extends keyof WindowEvents>(event: K, listener: (...args: WindowEvents[K]) => void): void
  loadFile(path: string): Promise<void>
  loadUrl(url: string): Promise<void>
  show(): void
  focus(): void
  restore(): void
  isMinimized(): boolean
  /** Asks the close listeners first. */
  close(): void
  isDestroyed(): boolean
  isCrashed(): boolean
  closeDevTools(): void
  setPermissionPolicy(policy: PermissionPolicy): void
}

export interface ProcessGone {
  reason: string
  exitCode: number | null
}

export interface DesktopEvents {
  /** A second start of the program with the same data folder. */
  secondInstance: []
  /** The dock icon was clicked (macOS). */
  activate: []
  allWindowsClosed: []
  /** A quit was asked for; windows may still refuse to close. */
  beforeQuit: []
  /** Nothing can stop the quit any more. */
  willQuit: []
  pageGone: [ProcessGone]
  childGone: [ProcessGone & { type: string }]
}

export interface PdfOptions {
  landscape?: boolean
  /** Margins in millimetres; 15 all around when left out. */
  marginMm?: number
}

export interface Desktop {
  on<K extends keyof DesktopEvents>(event: K, listener: (...args: DesktopEvents[K]) => void): void
  /** Takes the one lock of this data folder; false when another process holds it. */
  requestSingleInstanceLock(): Promise<boolean>
  whenReady(): Promise<void>
  quit(): void
  dialogs: Dialogs
  /**
   * Starts the browser for the next window, whose page is a file, so that it gets ready while the program does. Until
   * then the window is blank; it is closed again when a box has to be shown first.
   */
  prepareWindow(size: WindowSize): void
  createWindow(options: WindowOptions): AppWindow
  setMenu(menu: Menu[]): void
  /** The words of the layer's own boxes, in the language of the program. */
  setTexts(texts: Partial<DesktopTexts>): void
  /**
   * One handler for each name; a second one throws. Failures reach the page as their message only. An answer is plain
   * data, or one Blob: that of `fs.openAsBlob` is read from its file piece by piece, as the page fetches it.
   */
  handle(channel: string, handler: RequestHandler): void
  copyText(text: string): Promise<void>
  showInFolder(path: string): Promise<void>
  /** Opens a file or folder with the system; answers the reason when that fails, else ''. */
  openPath(path: string): Promise<string>
  /** Opens a web address in the user's browser. */
  openExternal(url: string): Promise<void>
  listPrinters(): Promise<{ name: string; isDefault: boolean }[]>
  /** Draws the document off screen, with scripts and network off. */
  printToPdf(html: string, options?: PdfOptions): Promise<Buffer>
}

/*
 * Turns a browser window into the program's window, steering it over the browser's debugging
 * protocol. Loading opens the frame, stores it, then attaches the watchers and the permissions;
 * until then calls that need the frame do nothing or only keep their value for later. Events from
 * the frame come in through one switch and become menu commands, size checks or calls back to the
 * frame. Closing first asks the listeners, and the window counts as destroyed only once the
 * browser has exited.
 */
import { EventEmitter } from 'node:events'
import path from 'node:path'
import type { Session } from './browser/connection'
import type { MenuItemView, PageState } from './frame/types'
import { type FrameWindow, openFrameWindow } from './frameWindow'
import { EDIT_COMMANDS, shortcutText } from './menuRoles'
import { developmentSite, fileSite, type UiSite } from './page/site'
import { dataFolder, PROGRAM_NAME } from './paths'
import type { AppWindow, Menu, MenuRole, PermissionPolicy, ProcessGone, WindowEvents, WindowOptions } from './types'

export interface WindowHost {
  menu(): Menu[]
  request(url: string, channel: string, args: unknown[]): unknown
  quit(): void
  showAbout(): void
  pageGone(details: ProcessGone): void
  /** After the listeners of the window itself have been told. */
  closed(window: ProgramWindow): void
}

/** The permissions that the browser's protocol can grant; it refuses all others by itself. */
const PERMISSIONS = [
  'audioCapture',
  'clipboardReadWrite',
  'clipboardSanitizedWrite',
  'displayCapture',
  'geolocation',
  'idleDetection',
  'localFonts',
  'midi',
  'notifications',
  'sensors',
  'storageAccess',
  'videoCapture',
  'wakeLockScreen',
  'windowManagement',
] as const

const PING_MS = 5_000
/**
 * A page that freezes right after a ping is reported after nearly 10 seconds: up to 5 until the
 * next ping, then 5 of waiting for its answer.
 */
const FROZEN_AFTER_MS = 5_000
const ZOOM_STEP = 0.1

export class ProgramWindow implements AppWindow {
  private readonly events = new EventEmitter<WindowEvents>()
  private frame: FrameWindow | null = null
  /**
   * Kept so that `frameForBoxes` can wait for a window that is still on its way.
   */
  private opening: Promise<void> | null = null
  private windowId: number | undefined
  /**
   * Until the program sets a policy, every permission is refused.
   */
  private policy: PermissionPolicy = () => false
  private zoom = 1
  private minimized = false
  private destroyed = false
  private crashed = false
  private frozen = false
  /**
   * Set once the listeners have agreed to a close. It keeps them from being asked twice and tells
   * a wanted exit of the browser from a failure.
   */
  private closingForGood = false
  private readonly devToolTargets = new Set<string>()

  constructor(
    private readonly options: WindowOptions,
    private readonly host: WindowHost,
  ) {}

  on<K extends keyof WindowEvents>(event: K, listener: (...args: WindowEvents[K]) => void): void {
    this.events.on(event, listener as never)
  }

  loadFile(file: string): Promise<void> {
    return this.load(fileSite(file))
  }

  loadUrl(url: string): Promise<void> {
    return this.load(developmentSite(url))
  }

  private load(ui: UiSite): Promise<void> {
    this.opening = this.open(ui)
    return this.opening
  }

  private async open(ui: UiSite): Promise<void> {
    const { width, height, bridge } = this.options
    const frame = await openFrameWindow({
      profileFolder: path.join(dataFolder(), 'browser'),
      title: PROGRAM_NAME,
      width,
      height,
      ui,
      globals: bridge,
      onPageRequest: (url, channel, args) => this.host.request(ui.addressOf(url), channel, args),
      onEvent: (name, args) => this.onEvent(name, args),
      // Uses the window it is handed, because `this.frame` is set only after `openFrameWindow` has
      // resolved. Menu and zoom go first, so the page appears with both in place.
      onReady: async window => {
        await window.call('setMenu', this.menuView())
        await window.call('setZoom', this.zoom)
        await window.call('showPage', ui.url)
      },
      onPage: page => this.watchPage(page),
      mayNavigate: address => !this.ask('navigate', address),
    })
    // Must come before `applyPolicy`, which sends nothing while there is no frame.
    this.frame = frame
    this.watch(frame)
    this.applyPolicy()
    this.windowId = (
      await frame.browser.connection.browser.send('Browser.getWindowForTarget', { targetId: frame.browser.targetId })
    ).windowId
    this.events.emit('readyToShow')
  }

  /** Tells the listeners; answers true when one of them prevents it. */
  private ask(event: 'close'): boolean
  private ask(event: 'navigate', address: string): boolean
  private ask(event: 'close' | 'navigate', ...args: string[]): boolean {
    let prevented = false
    const question = {
      preventDefault() {
        prevented = true
      },
    }
    // `emit` runs the listeners synchronously, so `preventDefault` counts only when called before
    // a listener's first `await`; after that the answer has been given.
    this.events.emit(event, ...([question, ...args] as never))
    return prevented
  }

  private watch({ browser }: FrameWindow): void {
    const { page, connection } = browser
    page.on('Page.javascriptDialogOpening', ({ type }) => {
      // The title bar's close button, or Alt+F4. The browser's own question is refused and the program asked instead.
      page.send('Page.handleJavaScriptDialog', { accept: false }).catch(() => {})
      if (type === 'beforeunload') this.close()
    })
    connection.browser.on('Target.attachedToTarget', ({ targetInfo: { type, url, targetId } }) => {
      // Other targets, such as frames and workers, are left alone. Of the new pages only developer
      // tools may stay; any other is closed at once.
      if (type !== 'page') return
      if (url.startsWith('devtools://')) {
        this.devToolTargets.add(targetId)
        this.events.emit('devToolsOpened')
      } else connection.browser.send('Target.closeTarget', { targetId }).catch(() => {})
    })
    browser.exited.then(({ code, signal }) => {
      // Code 0 without a signal is an ordinary end and isn't reported. After a failure the host
      // hears `pageGone` first and `closed` second.
      if (!this.closingForGood && (code !== 0 || signal)) {
        this.host.pageGone({ reason: signal ?? 'browser exited', exitCode: code })
      }
      this.markClosed()
    })
  }

  private watchPage(page: Session): void {
    const pings = setInterval(() => void this.ping(page), PING_MS).unref()
    const crashed = () => {
      clearInterval(pings)
      // Also silences a ping still waiting for its answer, so that a crash isn't reported as a
      // freeze as well.
      this.crashed = true
      this.host.pageGone({ reason: 'crashed', exitCode: null })
    }
    this.crashed = false
    page.on('Inspector.targetCrashed', crashed)
    // The browser reports `Inspector.targetCrashed` only to sessions that have enabled this
    // domain.
    page.send('Inspector.enable').catch(() => {})
  }

  private markClosed(): void {
    if (this.destroyed) return
    this.destroyed = true
    this.events.emit('closed')
    this.host.closed(this)
  }

  /**
   * Any settled answer, even an error, shows that the page isn't hanging. `frozen` keeps the
   * events in pairs: several pings may be waiting at once, but one `unresponsive` is followed by
   * one `responsive`.
   */
  private async ping(page: Session): Promise<void> {
    const patience = setTimeout(() => {
      if (this.frozen || this.crashed) return
      this.frozen = true
      this.events.emit('unresponsive')
    }, FROZEN_AFTER_MS)
    await page.send('Runtime.evaluate', { expression: '1' }).catch(() => {})
    clearTimeout(patience)
    if (!this.frozen || this.destroyed) return
    this.frozen = false
    this.events.emit('responsive')
  }

  private onEvent(name: string, args: unknown[]): unknown {
    switch (name) {
      case 'pageState':
        return this.frame?.call('setPageState', args[0] as PageState)
      case 'role':
        return this.run(args[0] as MenuRole)
      case 'shortcut':
        // A shortcut works only while its role is in the program's menu; otherwise the answer is
        // false.
        return this.items().some(item => item.role === args[0]) && this.run(args[0] as MenuRole)
      case 'menuKey':
        return this.frame?.call('menuKey', args[0] as string)
      case 'contextMenu':
        return this.showContextMenu(...(args as [number, number, boolean, boolean]))
      case 'resized':
        return this.keepMinimumSize()
      case 'minimized':
        this.minimized = args[0] === true
        return
      default:
        throw new Error(`Unknown event of the frame: ${name}`)
    }
  }

  private items() {
    return this.host.menu().flatMap(menu => menu.items.filter(item => item !== 'separator'))
  }

  private menuView() {
    return this.host.menu().map(({ label, items }) => ({ label, items: items.map(item => this.itemView(item)) }))
  }

  private itemView(item: Menu['items'][number]): MenuItemView {
    if (item === 'separator') return { role: null, label: '', shortcut: '', disabled: false }
    return { ...item, shortcut: shortcutText(item.role), disabled: item.role === 'devTools' && !this.options.devTools }
  }

  /**
   * Labels come from the program's menu, so a role missing there is missing here too, and the
   * order is that of the menu. Without a selection, cut and copy are shown but disabled.
   */
  private async showContextMenu(x: number, y: number, isField: boolean, hasSelection: boolean): Promise<void> {
    const roles: MenuRole[] = isField ? ['cut', 'copy', 'paste', 'selectAll'] : ['copy']
    const items = this.items()
      .filter(item => roles.includes(item.role))
      .map(item => ({
        ...this.itemView(item),
        disabled: !hasSelection && (item.role === 'cut' || item.role === 'copy'),
      }))
    if (items.length) await this.frame?.call('contextMenu', items, x, y, true)
  }

  private async run(role: MenuRole): Promise<void> {
    // Editing roles are carried out by the page; the switch below handles those of the window and
    // the program.
    const command = EDIT_COMMANDS[role]
    if (command) return this.edit(command)
    switch (role) {
      case 'quit':
        return this.host.quit()
      case 'close':
        return this.close()
      case 'about':
        return this.host.showAbout()
      case 'minimize':
        return this.setState('minimized')
      case 'fullscreen':
        return this.setState((await this.bounds()).windowState === 'fullscreen' ? 'normal' : 'fullscreen')
      case 'resetZoom':
        return this.setZoom(1)
      case 'zoomIn':
        return this.setZoom(this.zoom + ZOOM_STEP)
      case 'zoomOut':
        return this.setZoom(this.zoom - ZOOM_STEP)
    }
  }

  private async edit(command: string): Promise<void> {
    const { page } = this.frame!.browser
    await this.frame!.restoreFocus()
    // The key stands for no character; the editing is done by `commands`.
    await page.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Unidentified', commands: [command] })
    await page.send('Input.dispatchKeyEvent', { type: 'keyUp', key: 'Unidentified' })
  }

  private async setZoom(zoom: number): Promise<void> {
    // Stays between 0.5 and 2: zooming in at 2 asks for 2.1 and gets 2. Before the frame exists
    // the value is just kept, and `onReady` sends it.
    this.zoom = Math.min(2, Math.max(0.5, zoom))
    await this.frame?.call('setZoom', this.zoom)
  }

  private async bounds() {
    const answer = await this.frame!.browser.connection.browser.send('Browser.getWindowBounds', {
      windowId: this.windowId!,
    })
    return answer.bounds
  }

  private async setState(windowState: 'normal' | 'minimized' | 'fullscreen'): Promise<void> {
    await this.frame!.browser.connection.browser.send('Browser.setWindowBounds', {
      windowId: this.windowId!,
      bounds: { windowState },
    })
  }

  private async keepMinimumSize(): Promise<void> {
    if (this.windowId === undefined) return
    const { width = 0, height = 0, windowState } = await this.bounds()
    const { minWidth, minHeight } = this.options
    // Only a normal window is corrected, never a maximized or fullscreen one. With a minimum of
    // 800 by 600, a window of 700 by 900 becomes 800 by 900.
    if (windowState !== 'normal' || (width >= minWidth && height >= minHeight)) return
    await this.frame!.browser.connection.browser.send('Browser.setWindowBounds', {
      windowId: this.windowId,
      bounds: { width: Math.max(width, minWidth), height: Math.max(height, minHeight) },
    })
  }

  private applyPolicy(): void {
    // The policy is asked for the whole list now, not when the page needs a permission. If its
    // answers change later, it has to be set again.
    const permissions = PERMISSIONS.filter(permission => this.policy(permission))
    this.frame?.browser.connection.browser.send('Browser.grantPermissions', { permissions }).catch(() => {})
  }

  menuChanged(): void {
    this.frame?.call('setMenu', this.menuView()).catch(() => {})
  }

  /** The frame, when it can show a box now. */
  async frameForBoxes(): Promise<FrameWindow | null> {
    // A failed opening is swallowed here and leaves the frame null; whoever called `loadFile` or
    // `loadUrl` gets the error.
    await this.opening?.catch(() => {})
    return this.destroyed ? null : this.frame
  }

  show(): void {
    this.focus()
  }

  focus(): void {
    this.frame?.browser.page.send('Page.bringToFront').catch(() => {})
  }

  restore(): void {
    // `setState` is async, so a frame that doesn't exist yet also ends in this catch instead of
    // throwing at the caller.
    this.setState('normal').catch(() => {})
  }

  isMinimized(): boolean {
    return this.minimized
  }

  close(): void {
    // A refusal leaves no trace, and the next attempt asks the listeners again.
    if (this.destroyed || this.closingForGood || this.ask('close')) return
    this.closingForGood = true
    // With a browser, `closed` follows from its exit in `watch`; without one nothing would ever
    // report it, so it is marked here.
    if (this.frame) void this.frame.browser.close()
    else this.markClosed()
  }

  isClosing(): boolean {
    return this.closingForGood || this.destroyed
  }

  isDestroyed(): boolean {
    return this.destroyed
  }

  isCrashed(): boolean {
    return this.crashed
  }

  closeDevTools(): void {
    for (const targetId of this.devToolTargets) {
      this.frame?.browser.connection.browser.send('Target.closeTarget', { targetId }).catch(() => {})
    }
    this.devToolTargets.clear()
  }

  setPermissionPolicy(policy: PermissionPolicy): void {
    this.policy = policy
    this.applyPolicy()
  }

  /**
   * Only passes the news on; closing the window is left to others.
   */
  endSession(): void {
    this.events.emit('sessionEnd')
  }
}

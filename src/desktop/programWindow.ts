import { EventEmitter } from 'node:events'
import type { Session } from './browser/connection'
import type { Browser } from './browser/launch'
import { WindowControl } from './browser/windowControl'
import type { PageState } from './frame/types'
import { type FrameWindow, openFrameWindow, WindowClosed } from './frameWindow'
import { hasRole, isEditRole, viewContextMenu, viewMenus } from './menuRoles'
import { watchHealth } from './page/health'
import { developmentSite, fileSite, type UiSite } from './page/site'
import { PROGRAM_NAME } from './paths'
import { takeBrowser } from './preparedBrowser'
import type { AppWindow, Menu, MenuRole, PermissionPolicy, ProcessGone, WindowEvents, WindowOptions } from './types'

/** What a window needs of the program around it. */
interface WindowHost {
  menus(): Menu[]
  request(url: string, channel: string, args: unknown[]): unknown
  quit(): void
  showAbout(): void
  pageGone(details: ProcessGone): void
  /** After the listeners of the window itself have been told. */
  closed(window: ProgramWindow): void
}

const CRASH_PAUSE_MS = 30_000
const ZOOM_STEP = 0.1
const MIN_ZOOM = 0.5
const MAX_ZOOM = 2

export class ProgramWindow implements AppWindow {
  private readonly events = new EventEmitter<WindowEvents>()
  private opening: Promise<void> | null = null
  private browser: Browser | null = null
  private frame: FrameWindow | null = null
  private control: WindowControl | null = null
  private policy: PermissionPolicy = () => false
  private pageUrl = ''
  private zoom = 1
  private minimized = false
  private crashed = false
  private readonly lastCrash = { frame: 0, page: 0 }
  /** Nobody is asked any more. */
  private closing = false
  private destroyed = false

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

  show(): void {
    this.focus()
  }

  focus(): void {
    this.frame?.browser.page.send('Page.bringToFront').catch(() => {})
  }

  restore(): void {
    this.control?.setState('normal').catch(() => {})
  }

  isMinimized(): boolean {
    return this.minimized
  }

  close(): void {
    if (this.closing || this.destroyed || this.isPrevented('close')) return
    this.closing = true
    if (this.browser) void this.browser.close()
    else this.markClosed()
  }

  /** False when a listener has kept the window open. */
  isClosing(): boolean {
    return this.closing || this.destroyed
  }

  isDestroyed(): boolean {
    return this.destroyed
  }

  isCrashed(): boolean {
    return this.crashed
  }

  closeDevTools(): void {
    this.control?.closeDevTools()
  }

  setPermissionPolicy(policy: PermissionPolicy): void {
    this.policy = policy
    this.control?.grantPermissions(policy).catch(() => {})
  }

  menuChanged(): void {
    this.frame?.call('setMenu', viewMenus(this.host.menus())).catch(() => {})
  }

  endSession(): void {
    this.events.emit('sessionEnd')
  }

  /** The frame that shows boxes, as soon as it is there. */
  async frameForBoxes(): Promise<FrameWindow | null> {
    await this.opening?.catch(() => {})
    return this.destroyed ? null : this.frame
  }

  private load(site: UiSite): Promise<void> {
    this.opening = this.open(site)
    return this.opening
  }

  private async open(site: UiSite): Promise<void> {
    this.pageUrl = site.url
    try {
      this.browser = await takeBrowser(this.options, site)
      if (this.closing) return void this.browser.close()
      await openFrameWindow(this.browser, {
        title: PROGRAM_NAME,
        ui: {
          site,
          globals: this.options.bridge,
          onRequest: (url, channel, args) => this.host.request(site.addressOf(url), channel, args),
          onEvent: (name, args) => this.onEvent(name, args),
          onFrameReady: frame => this.fill(frame),
          onProcess: page => this.watchPage(page),
          mayNavigate: address => !this.isPrevented('navigate', address),
        },
      })
    } catch (error) {
      this.opening = null
      this.browser = null
      if (!this.closing && !(error instanceof WindowClosed)) throw error
      return this.markClosed()
    }
    if (!this.closing) this.events.emit('readyToShow')
  }

  /** Runs again after the frame was loaded anew. */
  private async fill(frame: FrameWindow): Promise<void> {
    if (!this.frame) {
      this.frame = frame
      this.control = new WindowControl(frame.browser, () => this.events.emit('devToolsOpened'))
      this.watchClosing(frame)
      this.watchFrame(frame)
      await this.control.grantPermissions(this.policy)
    }
    await Promise.all([
      frame.call('setMenu', viewMenus(this.host.menus())),
      frame.call('setZoom', this.zoom),
      frame.call('showPage', this.pageUrl),
    ])
  }

  private watchPage(page: Session): void {
    this.crashed = false
    watchHealth(page, {
      unresponsive: () => void this.events.emit('unresponsive'),
      responsive: () => void this.events.emit('responsive'),
      crashed: () => this.recover('page', () => this.frame?.call('showPage', this.pageUrl)),
    })
  }

  private watchFrame({ browser: { page } }: FrameWindow): void {
    page.on('Inspector.targetCrashed', () => this.recover('frame', () => page.send('Page.reload')))
    page.send('Inspector.enable').catch(() => {})
  }

  private watchClosing({ browser }: FrameWindow): void {
    browser.page.on('Page.javascriptDialogOpening', () => {
      // The title bar's close button, or Alt+F4. The browser's own question is refused and the program's asked instead.
      browser.page.send('Page.handleJavaScriptDialog', { accept: false }).catch(() => {})
      this.close()
    })
    browser.exited.then(({ code, signal }) => {
      if (!this.closing && code !== 0) this.host.pageGone({ reason: signal ?? 'exited', exitCode: code })
      this.markClosed()
    })
  }

  private markClosed(): void {
    if (this.destroyed) return
    this.destroyed = true
    this.events.emit('closed')
    this.host.closed(this)
  }

  private recover(part: 'frame' | 'page', loadAnew: () => Promise<unknown> | undefined): void {
    this.crashed = true
    this.host.pageGone({ reason: 'crashed', exitCode: null })
    // The user gets the page back, unless it cannot stay.
    if (Date.now() - this.lastCrash[part] > CRASH_PAUSE_MS) loadAnew()?.catch(() => {})
    this.lastCrash[part] = Date.now()
  }

  private isPrevented(event: 'close'): boolean
  private isPrevented(event: 'navigate', address: string): boolean
  private isPrevented(event: 'close' | 'navigate', ...details: string[]): boolean {
    let prevented = false
    const question = {
      preventDefault() {
        prevented = true
      },
    }
    this.events.emit(event, ...([question, ...details] as never))
    return prevented
  }

  private onEvent(name: string, args: unknown[]): unknown {
    switch (name) {
      case 'pageState':
        return this.frame?.call('setPageState', args[0] as PageState)
      case 'role':
        return this.run(args[0] as MenuRole)
      case 'shortcut':
        return hasRole(this.host.menus(), args[0] as MenuRole) && this.run(args[0] as MenuRole)
      case 'menuKey':
        return this.frame?.call('menuKey', args[0] as string)
      case 'contextMenu':
        return this.showContextMenu(...(args as [number, number, boolean, boolean]))
      case 'minimized':
        this.minimized = args[0] === true
        return
      case 'resized':
        return this.keepUsable(...(args as [number, number]))
      default:
        throw new Error(`Unknown event of the window: ${name}`)
    }
  }

  /** On a screen that is smaller still, the window would reach below it. */
  private async keepUsable(screenWidth: number, screenHeight: number): Promise<void> {
    const { minWidth, minHeight } = this.options
    if (screenWidth >= minWidth && screenHeight >= minHeight) await this.control?.keepAtLeast(minWidth, minHeight)
  }

  private async showContextMenu(x: number, y: number, isField: boolean, hasSelection: boolean): Promise<void> {
    const items = viewContextMenu(this.host.menus(), isField, hasSelection)
    if (items.length) await this.frame?.call('contextMenu', items, x, y)
  }

  private async run(role: MenuRole): Promise<void> {
    const { frame, control } = this
    if (!frame || !control) return
    if (isEditRole(role)) return frame.edit(role)
    switch (role) {
      case 'quit':
        return this.host.quit()
      case 'close':
        return this.close()
      case 'about':
        return this.host.showAbout()
      case 'minimize':
        return control.setState('minimized')
      case 'fullscreen':
        return control.toggleFullscreen()
      case 'devTools':
        return this.options.devTools ? control.toggleDevTools() : undefined
      case 'reload':
        return frame.call('showPage', this.pageUrl)
      case 'forceReload':
        await frame.browser.page.send('Network.clearBrowserCache')
        return frame.call('showPage', this.pageUrl)
      case 'resetZoom':
        return this.setZoom(1)
      case 'zoomIn':
        return this.setZoom(this.zoom + ZOOM_STEP)
      case 'zoomOut':
        return this.setZoom(this.zoom - ZOOM_STEP)
      default:
        role satisfies never
    }
  }

  private async setZoom(zoom: number): Promise<void> {
    this.zoom = Math.min(MAX_ZOOM, Math.max(MIN_ZOOM, zoom))
    await this.frame?.call('setZoom', this.zoom)
  }
}

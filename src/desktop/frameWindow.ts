import type { Session } from './browser/connection'
import { NoUsableBrowser } from './browser/find'
import type { Browser } from './browser/launch'
import { createFolder, readFolder } from './folders'
import { frameFiles } from './frame/files'
import { startFrame } from './frame/frameScript'
import { createMenus } from './frame/menus'
import { createMessageBox } from './frame/messageBox'
import { createPicker } from './frame/picker'
import type { FrameFunctions } from './frame/types'
import { type EditRole, programShortcuts } from './menuRoles'
import { installGuard, installPageReports } from './page/guardScript'
import { pageScript } from './page/script'
import { FRAME_ORIGIN, SiteServer, type UiSite } from './page/site'
import { openWorld, type World } from './page/world'
import { texts } from './texts'
import type { BridgeTree } from './types'

interface FrameWindowOptions {
  title: string
  /** Null for a window that shows nothing but a box. */
  ui: UiPage | null
}

/** The program's page inside the frame, and what the window says of it. */
interface UiPage {
  site: UiSite
  globals: Record<string, BridgeTree>
  onRequest(url: string, channel: string, args: unknown[]): unknown
  /** What the user does in the window: menu roles, shortcuts, a changed size … */
  onEvent(name: string, args: unknown[]): unknown
  /** The frame has been loaded; again after it crashed and was loaded anew. */
  onFrameReady(window: FrameWindow): Promise<void>
  /** The page runs in a process of its own, and in another one after a crash. */
  onProcess(page: Session): void
  mayNavigate(address: string): boolean
}

export interface FrameWindow {
  browser: Browser
  call<K extends keyof FrameFunctions>(
    name: K,
    ...args: Parameters<FrameFunctions[K]>
  ): Promise<Awaited<ReturnType<FrameFunctions[K]>>>
  /** Gives the focus back to where the user was in the program's page. */
  restoreFocus(): Promise<void>
  /** Does what the role's key would do in the focused text. */
  edit(role: EditRole): Promise<void>
}

/** The user has closed the window before it was complete. */
export class WindowClosed extends Error {}

/** Puts the layer's own frame into the browser's blank window, and the program's page inside the frame. */
export function openFrameWindow(browser: Browser, options: FrameWindowOptions): Promise<FrameWindow> {
  const ended = browser.exited.then(({ code }) => {
    if (code === 0) throw new WindowClosed()
    throw new NoUsableBrowser(texts.browserFailed, { cause: `It ended with code ${code}` })
  })
  // When the page or the browser goes, whatever was asked of it fails. How the browser ended says why.
  const loaded = loadFrame(browser, options).catch(async error => {
    if (await hasPage(browser)) throw error
    if (browser.connection.isOpen) throw new WindowClosed()
    return ended
  })
  return Promise.race([loaded, ended]).catch(async error => {
    await browser.close()
    throw error
  })
}

function hasPage({ connection, targetId }: Browser): Promise<boolean> {
  return connection.browser.send('Target.getTargetInfo', { targetId }).then(
    () => true,
    () => false,
  )
}

async function loadFrame(browser: Browser, { title, ui }: FrameWindowOptions): Promise<FrameWindow> {
  const { page, connection, targetId } = browser
  const site = new SiteServer(frameFiles(title, ui === null), ui)
  const guard = pageScript(installGuard, programShortcuts(), process.platform === 'darwin')
  let firstReady: () => void
  const ready = new Promise<void>(resolve => {
    firstReady = resolve
  })
  let uiWorld: World | null = null

  page.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
    if (targetInfo.type !== 'iframe' || !ui) return
    openPage(ui, connection.session(sessionId), targetInfo.targetId).catch(() => {})
  })
  await Promise.all([
    site.serve(page),
    page.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }),
    // Escape would stop the browser's loading, and the window stay blank.
    page.send('Input.setIgnoreInputEvents', { ignore: true }),
  ])
  const frameWorld = await openWorld(page, site.pieces, {
    frameId: targetId,
    scripts: [pageScript(startFrame, FRAME_ORIGIN, createMenus, createMessageBox, createPicker), guard],
    globals: {},
    onRequest: () => undefined,
    onLayerRequest,
  })
  const window: FrameWindow = {
    browser,
    call: (name, ...args) => frameWorld.call(name, ...args) as never,
    async restoreFocus() {
      await window.call('focusPage')
      await uiWorld?.call('restoreFocus').catch(() => {})
    },
    async edit(role) {
      await window.restoreFocus()
      await page.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Unidentified', commands: [role] })
      await page.send('Input.dispatchKeyEvent', { type: 'keyUp', key: 'Unidentified' })
    },
  }
  await navigate(page)
  await ready
  await Promise.all([
    page.send('Input.setIgnoreInputEvents', { ignore: false }),
    page.send('Page.resetNavigationHistory'),
  ])
  // Loaded while keys were ignored, the page would have no focus before the first click.
  await page.send('Page.bringToFront')
  return window

  async function openPage({ globals, onRequest, onProcess }: UiPage, session: Session, frameId: string) {
    onProcess(session)
    await site.serve(session)
    uiWorld = await openWorld(session, site.pieces, {
      frameId,
      scripts: [guard, pageScript(installPageReports)],
      globals,
      onRequest,
      onLayerRequest,
    })
  }

  async function onLayerRequest(name: string, args: unknown[]): Promise<unknown> {
    switch (name) {
      case 'ready':
        await ui?.onFrameReady(window)
        return firstReady()
      case 'readFolder':
        return readFolder(...(args as Parameters<typeof readFolder>))
      case 'createFolder':
        return createFolder(...(args as Parameters<typeof createFolder>))
      case 'restoreFocus':
        return window.restoreFocus()
      default:
        return ui?.onEvent(name, args)
    }
  }
}

/** Loads the frame, and again when a key that was pressed before has stopped it. */
async function navigate(page: Session): Promise<void> {
  const { errorText } = await page.send('Page.navigate', { url: `${FRAME_ORIGIN}/` })
  if (errorText === 'net::ERR_ABORTED') return navigate(page)
  if (errorText) throw new NoUsableBrowser(texts.browserFailed, { cause: errorText })
}

import { type Browser, type LaunchOptions, launchBrowser } from './browser/launch'
import { createFolder, readFolder } from './folders'
import { frameFiles } from './frame/files'
import { startFrame } from './frame/frameScript'
import { createMenus } from './frame/menus'
import { createMessageBox } from './frame/messageBox'
import { createPicker } from './frame/picker'
import type { FrameFunctions } from './frame/types'
import { programShortcuts } from './menuRoles'
import { openBridge } from './page/bridge'
import { installGuard, installPageReports } from './page/guardScript'
import { pageScript } from './page/script'
import { FRAME_ORIGIN, serveSites, type UiSite } from './page/site'
import type { BridgeTree } from './types'

export interface FrameWindowOptions extends LaunchOptions {
  /** Null for a window that shows nothing but a box. */
  ui: UiSite | null
  globals: Record<string, BridgeTree>
  onPageRequest(url: string, channel: string, args: unknown[]): unknown
  /** What the user does in the frame: menu roles, shortcuts, a changed size … */
  onFrameEvent(name: string, args: unknown[]): unknown
  /** The frame has been loaded; again after the page crashed and was loaded anew. */
  onReady(window: FrameWindow): Promise<void>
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
}

/** Opens a browser window with the layer's own frame in it. */
export async function openFrameWindow(options: FrameWindowOptions): Promise<FrameWindow> {
  const browser = await launchBrowser(options)
  const { page } = browser
  let firstReady: () => void
  const ready = new Promise<void>((resolve, reject) => {
    firstReady = resolve
    browser.connection.once('closed', () => reject(new Error('The window was closed while it opened')))
  })

  const bridge = await openBridge(page, {
    globals: options.globals,
    layerScripts: [
      pageScript(startFrame, FRAME_ORIGIN, createMenus, createMessageBox, createPicker),
      pageScript(installGuard, programShortcuts(), process.platform === 'darwin'),
      pageScript(installPageReports),
    ],
    onPageRequest: options.onPageRequest,
    onLayerRequest,
  })
  const window: FrameWindow = {
    browser,
    call: (name, ...args) => bridge.call('frame', name, ...args) as never,
    async restoreFocus() {
      await window.call('focusPage')
      await bridge.call('ui', 'restoreFocus').catch(() => {})
    },
  }
  await serveSites(page, frameFiles(options.title, options.ui === null), options.ui, bridge.answers, options)
  await page.send('Page.navigate', { url: `${FRAME_ORIGIN}/` })
  await ready
  await page.send('Page.resetNavigationHistory')
  return window

  async function onLayerRequest(_from: 'frame' | 'ui', name: string, args: unknown[]): Promise<unknown> {
    switch (name) {
      case 'ready':
        await options.onReady(window)
        return firstReady()
      case 'readFolder':
        return readFolder(...(args as Parameters<typeof readFolder>))
      case 'createFolder':
        return createFolder(...(args as Parameters<typeof createFolder>))
      case 'restoreFocus':
        return window.restoreFocus()
      default:
        return options.onFrameEvent(name, args)
    }
  }
}

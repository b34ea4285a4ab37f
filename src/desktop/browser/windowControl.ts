import type { Protocol } from '../../../node_modules/playwright-core/types/protocol'
import type { Browser } from './launch'

/** The permissions that the browser can be told to grant; it refuses all others by itself. */
const PERMISSIONS: Protocol.Browser.PermissionType[] = [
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
]

/** Moves and resizes the window of a browser, and decides what may open beside it. */
export class WindowControl {
  private readonly devTools = new Set<string>()

  constructor(
    private readonly browser: Browser,
    onDevToolsOpened: () => void,
  ) {
    this.protocol.on('Target.attachedToTarget', ({ targetInfo: { type, url, targetId } }) => {
      // The developer tools call themselves a page only later.
      if (url.startsWith('devtools://')) {
        this.devTools.add(targetId)
        onDevToolsOpened()
      } else if (type === 'page') this.closeTarget(targetId)
    })
    this.protocol.on('Target.detachedFromTarget', ({ targetId }) => void this.devTools.delete(targetId ?? ''))
  }

  private get protocol() {
    return this.browser.connection.browser
  }

  async grantPermissions(isAllowed: (permission: string) => boolean): Promise<void> {
    await this.protocol.send('Browser.grantPermissions', { permissions: PERMISSIONS.filter(isAllowed) })
  }

  async setState(windowState: 'normal' | 'minimized' | 'fullscreen'): Promise<void> {
    await this.setBounds({ windowState })
  }

  async toggleFullscreen(): Promise<void> {
    const { bounds } = await this.where()
    await this.setState(bounds.windowState === 'fullscreen' ? 'normal' : 'fullscreen')
  }

  async keepAtLeast(minWidth: number, minHeight: number): Promise<void> {
    const { width = 0, height = 0, windowState } = (await this.where()).bounds
    if (windowState !== 'normal' || (width >= minWidth && height >= minHeight)) return
    await this.setBounds({ width: Math.max(width, minWidth), height: Math.max(height, minHeight) })
  }

  async toggleDevTools(): Promise<void> {
    if (this.devTools.size) this.closeDevTools()
    else await this.protocol.send('Target.openDevTools', { targetId: this.browser.targetId })
  }

  closeDevTools(): void {
    for (const targetId of this.devTools) this.closeTarget(targetId)
  }

  private closeTarget(targetId: string): void {
    this.protocol.send('Target.closeTarget', { targetId }).catch(() => {})
  }

  private where() {
    return this.protocol.send('Browser.getWindowForTarget', { targetId: this.browser.targetId })
  }

  private async setBounds(bounds: Protocol.Browser.Bounds): Promise<void> {
    const { windowId } = await this.where()
    await this.protocol.send('Browser.setWindowBounds', { windowId, bounds })
  }
}

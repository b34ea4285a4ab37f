import fs from 'node:fs/promises'
import path from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import type { Protocol } from '../../../node_modules/playwright-core/types/protocol'
import type { Session } from '../browser/connection'
import { PIECES_PATH, WaitingPieces } from './pieces'

/** Private addresses: nothing listens there, the layer answers them itself. */
export const FRAME_ORIGIN = 'https://app.invalid'
export const UI_ORIGIN = 'https://ui.app.invalid'

/** Where the program's own page comes from. */
export interface UiSite {
  url: string
  /** The address that the core knows: the file served, or the page of the development server. */
  addressOf(url: string): string
  /** Null on a development server, which answers for itself. */
  folder: string | null
}

export interface SiteFile {
  type: string
  body: string | Uint8Array
}

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
}

// Frames may ask for any web address, because a refusal by this policy would replace the page with an error page. The
// server below refuses as well, and leaves the page where it is.
const framePolicy = (uiOrigin: string | null) =>
  `default-src 'none'; style-src 'self'; font-src 'self'; img-src data: ${uiOrigin ?? ''}; frame-src http: https:; frame-ancestors 'none'`
const UI_POLICY = `default-src 'self'; style-src 'self' 'unsafe-inline'; img-src 'self' data: blob:; font-src 'self' data:; frame-src 'none'; object-src 'none'; base-uri 'none'; form-action 'none'; frame-ancestors ${FRAME_ORIGIN}`

export function fileSite(indexPath: string): UiSite {
  const folder = path.dirname(path.resolve(indexPath))
  return {
    url: `${UI_ORIGIN}/${encodeURIComponent(path.basename(indexPath))}`,
    folder,
    addressOf(url) {
      const { origin, pathname, search, hash } = new URL(url)
      if (origin !== UI_ORIGIN) return url
      return pathToFileURL(path.join(folder, decodeURIComponent(pathname))).href + search + hash
    },
  }
}

export function developmentSite(url: string): UiSite {
  return { url: new URL(url).href, folder: null, addressOf: address => address }
}

/** Answers every request of the window. What is neither the frame, the program's page nor an answer is refused. */
export class SiteServer {
  readonly pieces = new WaitingPieces()
  private readonly uiOrigin: string | null
  private started = false

  constructor(
    private readonly frameFiles: Map<string, SiteFile>,
    /** `mayNavigate` answers false to keep the page where it is. */
    private readonly ui: { site: UiSite; mayNavigate(address: string): boolean } | null,
  ) {
    this.uiOrigin = ui && new URL(ui.site.url).origin
  }

  async serve(page: Session): Promise<void> {
    page.on('Fetch.requestPaused', request => {
      // The page may have gone meanwhile.
      this.answer(page, request).catch(() => {})
    })
    await page.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] })
  }

  private async answer(page: Session, paused: Protocol.Fetch.requestPausedPayload): Promise<unknown> {
    const { requestId, request, resourceType } = paused
    const { origin, pathname } = new URL(request.url)
    if (origin === FRAME_ORIGIN) {
      return fulfil(page, requestId, this.frameFiles.get(pathname), framePolicy(this.uiOrigin))
    }
    if (resourceType === 'Document' && !this.allowsDocument(request.url)) {
      return page.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    }
    if (!this.ui || origin !== this.uiOrigin) {
      return page.send('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' })
    }
    if (pathname.startsWith(PIECES_PATH)) {
      const body = await this.pieces.take(pathname)
      return fulfil(page, requestId, body && { type: 'application/octet-stream', body }, UI_POLICY)
    }
    if (!this.ui.site.folder) return page.send('Fetch.continueRequest', { requestId })
    const file = await readFile(this.ui.site.folder, fileURLToPath(this.ui.site.addressOf(request.url)))
    return fulfil(page, requestId, file, UI_POLICY)
  }

  private allowsDocument(url: string): boolean {
    if (!this.ui) return false
    if (!this.started && url === this.ui.site.url) {
      this.started = true
      return true
    }
    return this.ui.mayNavigate(this.ui.site.addressOf(url)) && new URL(url).origin === this.uiOrigin
  }
}

async function fulfil(page: Session, requestId: string, file: SiteFile | null | undefined, policy: string) {
  await page.send('Fetch.fulfillRequest', {
    requestId,
    responseCode: file ? 200 : 404,
    responseHeaders: [
      { name: 'content-type', value: file?.type ?? 'text/plain' },
      { name: 'content-security-policy', value: policy },
      { name: 'x-content-type-options', value: 'nosniff' },
      { name: 'referrer-policy', value: 'no-referrer' },
      { name: 'cache-control', value: 'no-store' },
    ],
    body: Buffer.from(file?.body ?? '').toString('base64'),
  })
}

async function readFile(folder: string, file: string): Promise<SiteFile | null> {
  if (!file.startsWith(folder + path.sep)) return null
  const body = await fs.readFile(file).catch(() => null)
  return body && { type: TYPES[path.extname(file).toLowerCase()] ?? 'application/octet-stream', body }
}

import fs from 'node:fs/promises'
import path from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import type { Protocol } from '../../../node_modules/playwright-core/types/protocol'
import type { Session } from '../browser/connection'

/** Private addresses: nothing listens there, the layer answers them itself. Both belong to one site. */
export const FRAME_ORIGIN = 'https://app.invalid'
const UI_ORIGIN = 'https://ui.app.invalid'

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
  body: string | Buffer
}

export interface Guards {
  /** Answers false to keep the page where it is. */
  mayNavigate(address: string): boolean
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

const FRAME_POLICY = (uiOrigin: string) =>
  `default-src 'none'; style-src 'self'; font-src 'self'; img-src data: ${uiOrigin}; frame-src ${uiOrigin}; frame-ancestors 'none'; webrtc 'block'`
const UI_POLICY = `default-src 'self'; style-src 'self' 'unsafe-inline'; img-src 'self' data: blob:; font-src 'self' data:; frame-src 'none'; object-src 'none'; base-uri 'none'; form-action 'none'; frame-ancestors ${FRAME_ORIGIN}; webrtc 'block'`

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

/** Every request of the window passes here. What is neither the frame, the program's page nor an answer is refused. */
export async function serveSites(
  page: Session,
  frameFiles: Map<string, SiteFile>,
  ui: UiSite | null,
  answers: Map<string, Buffer>,
  guards: Guards,
): Promise<void> {
  const uiOrigin = ui ? new URL(ui.url).origin : "'none'"
  let started = false

  page.on('Fetch.requestPaused', request => {
    // The page may have gone meanwhile.
    answer(request).catch(() => {})
  })
  await page.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] })

  async function answer({ requestId, request, resourceType }: Protocol.Fetch.requestPausedPayload): Promise<void> {
    const url = new URL(request.url)
    if (url.origin === FRAME_ORIGIN) {
      const file = frameFiles.get(url.pathname)
      return fulfil(requestId, file, FRAME_POLICY(uiOrigin))
    }
    if (resourceType === 'Document') {
      const isFirst = ui !== null && !started && request.url === ui.url
      started ||= isFirst
      const allowed = isFirst || guards.mayNavigate(ui?.addressOf(request.url) ?? request.url)
      if (!allowed || url.origin !== uiOrigin) return refuse(requestId, 'Aborted')
    }
    if (!ui || url.origin !== uiOrigin) return refuse(requestId, 'BlockedByClient')

    const waiting = answers.get(url.pathname)
    if (waiting) {
      answers.delete(url.pathname)
      return fulfil(requestId, { type: 'application/gzip', body: waiting }, UI_POLICY)
    }
    if (!ui.folder) {
      await page.send('Fetch.continueRequest', { requestId })
      return
    }
    return fulfil(requestId, await readFile(ui.folder, fileURLToPath(ui.addressOf(request.url))), UI_POLICY)
  }

  async function refuse(requestId: string, errorReason: Protocol.Network.ErrorReason): Promise<void> {
    await page.send('Fetch.failRequest', { requestId, errorReason })
  }

  async function fulfil(requestId: string, file: SiteFile | null | undefined, policy: string): Promise<void> {
    await page.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: file ? 200 : 404,
      responseHeaders: [
        { name: 'content-type', value: file?.type ?? 'text/plain' },
        { name: 'content-security-policy', value: policy },
        { name: 'x-content-type-options', value: 'nosniff' },
        { name: 'referrer-policy', value: 'no-referrer' },
        { name: 'cache-control', value: 'no-store' },
        // Without this the two origins might get a process each, and the layer talks to one.
        { name: 'origin-agent-cluster', value: '?0' },
      ],
      body: Buffer.from(file?.body ?? '').toString('base64'),
    })
  }
}

async function readFile(folder: string, file: string): Promise<SiteFile | null> {
  if (!file.startsWith(folder + path.sep)) return null
  const body = await fs.readFile(file).catch(() => null)
  return body && { type: TYPES[path.extname(file).toLowerCase()] ?? 'application/octet-stream', body }
}

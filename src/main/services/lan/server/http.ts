/*
 * Holds what the LAN server needs to read a request and write an answer. A target or body that
 * can't be taken ends as a `BadRequest` carrying its status, and the caller has to turn that into
 * an answer. A body passes three gates in turn: its media type, its size while it arrives, and its
 * shape once parsed.
 */
import type { IncomingMessage, OutgoingHttpHeaders, ServerResponse } from 'node:http'
import { isPlainObject } from '../../../../shared/api/rules'
import type { JsonBody } from './routes'

export const MAX_BODY_BYTES = 4096
export const JSON_TYPE = 'application/json; charset=utf-8'

const SECURITY_HEADERS = new Map([
  ['X-Content-Type-Options', 'nosniff'],
  ['Cache-Control', 'no-store'],
  ['Referrer-Policy', 'no-referrer'],
  ['X-Frame-Options', 'DENY'],
  [
    'Content-Security-Policy',
    "default-src 'self'; script-src 'self'; style-src 'self'; connect-src 'self'; img-src 'self' data:; " +
      "frame-ancestors 'none'; base-uri 'none'; form-action 'self'",
  ],
])

/** The sender's fault. It is never logged, or a guest could flush the log. */
export class BadRequest extends Error {
  /**
   * 400 for a malformed request, 413 for a body that is too long, 415 for one that isn't JSON.
   */
  readonly status: number

  constructor(status: 400 | 413 | 415) {
    super('bad request')
    this.status = status
  }
}

export function setSecurityHeaders(res: ServerResponse): void {
  // Has to run before the answer's head is written; Node then merges these with the headers given
  // to `writeHead`.
  res.setHeaders(SECURITY_HEADERS)
}

export function sendBytes(res: ServerResponse, status: number, bytes: Buffer, headers: OutgoingHttpHeaders): void {
  // The length counts bytes, not characters. The caller's headers come last, so they win over the
  // defaults.
  res.writeHead(status, { 'Content-Length': bytes.length, ...headers }).end(bytes)
}

export function sendJson(res: ServerResponse, status: number, body: object, headers?: OutgoingHttpHeaders): void {
  sendBytes(res, status, Buffer.from(JSON.stringify(body)), { 'Content-Type': JSON_TYPE, ...headers })
}

export function sendText(res: ServerResponse, status: number, text: string): void {
  res.writeHead(status, { 'Content-Type': 'text/plain; charset=utf-8' }).end(text)
}

export function parseTarget(req: IncomingMessage): URL {
  const url = URL.parse(req.url ?? '', 'http://localhost')
  // `URL.parse` returns null where the constructor would throw, as for the target `//`, which
  // names no host.
  if (!url) throw new BadRequest(400)
  return url
}

/** Only JSON is taken, which a foreign page cannot send without asking first. */
export async function readJsonBody(req: IncomingMessage, maxBytes = MAX_BODY_BYTES): Promise<JsonBody> {
  // Parameters are cut off, so `application/json; charset=utf-8` passes.
  const mediaType = req.headers['content-type']?.split(';')[0]?.trim().toLowerCase()
  if (mediaType !== 'application/json') throw new BadRequest(415)
  const bytes = await readBytes(req, maxBytes)
  // A request without a body counts as an empty object, so routes needn't handle its absence.
  const body = bytes.length === 0 ? {} : parseJson(bytes.toString('utf8'))
  if (!isPlainObject(body)) throw new BadRequest(400)
  return body as JsonBody
}

function readBytes(req: IncomingMessage, maxBytes: number): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    const chunks: Buffer[] = []
    let size = 0
    req.on('data', (chunk: Buffer) => {
      // Once over the limit, later chunks are dropped and memory stays bounded. With the default
      // limit, 4096 bytes pass and 4097 are refused.
      if (size > maxBytes) return
      size += chunk.length
      if (size > maxBytes) reject(new BadRequest(413))
      else chunks.push(chunk)
    })
    req.on('end', () => resolve(Buffer.concat(chunks)))
    // The connection broke, so the answer goes nowhere.
    req.on('error', () => reject(new BadRequest(400)))
  })
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    // Undefined is no plain object, so broken JSON ends as a 400 in `readJsonBody`.
    return undefined
  }
}

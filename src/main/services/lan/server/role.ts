import { createHash, randomBytes, timingSafeEqual } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { ROLES, type RoleName } from '../../../../shared/api/lan/protocol'
import type { LoginLimit } from './loginLimit'
import type { FeatureRoute, RouteContext } from './routes'

const COOKIE_NAMES: Record<RoleName, string> = { kitchen: 'kds', waiter: 'wtr', shop: 'shp' }
const TOKEN_BYTES = 32

/** One kind of device, with a PIN and sessions of its own that open nothing but its own routes. */
export interface Role {
  /** Signing in and out. */
  openRoutes: FeatureRoute[]
  routes: FeatureRoute[]
  isAuthed(req: IncomingMessage): boolean
}

interface SessionRules {
  limit: LoginLimit
  tokenTtlMs: number
  now(): number
}

export function createRole(name: RoleName, pin: string, routes: FeatureRoute[], rules: SessionRules): Role {
  const { limit, tokenTtlMs, now } = rules
  const pinDigest = digestOf(pin)
  const expiries = new Map<string, number>()
  const tokenOf = (req: IncomingMessage) => parseCookies(req.headers.cookie).get(COOKIE_NAMES[name]) ?? ''

  async function handleLogin(context: RouteContext): Promise<void> {
    if (refuseWhileLocked(context)) return
    const body = await context.readJson()
    // Again, or any number of guesses could pass the first test together and send their bodies later.
    if (refuseWhileLocked(context)) return
    if (pinMatches(body.pin, pinDigest)) {
      limit.forgive(context.ip)
      sendCookie(context, startSession(), tokenTtlMs)
      return
    }
    const attempts_left = limit.registerFailure(context.ip)
    if (!refuseWhileLocked(context)) context.sendJson(401, { error: 'wrong_pin', attempts_left })
  }

  function handleLogout(context: RouteContext): void {
    expiries.delete(tokenOf(context.req))
    sendCookie(context, '', 0)
  }

  function refuseWhileLocked({ ip, sendJson }: RouteContext): boolean {
    const retry_after = Math.ceil(limit.lockRemainingMs(ip) / 1000)
    if (retry_after > 0) sendJson(429, { error: 'locked', retry_after }, { 'Retry-After': String(retry_after) })
    return retry_after > 0
  }

  function startSession(): string {
    for (const token of expiries.keys()) if (!isTokenValid(token)) expiries.delete(token)
    const token = randomBytes(TOKEN_BYTES).toString('hex')
    expiries.set(token, now() + tokenTtlMs)
    return token
  }

  function isTokenValid(token: string): boolean {
    return (expiries.get(token) ?? 0) > now()
  }

  function sendCookie({ sendJson }: RouteContext, token: string, lifetimeMs: number): void {
    const attributes = `HttpOnly; SameSite=Strict; Path=/; Max-Age=${Math.floor(lifetimeMs / 1000)}`
    sendJson(200, { ok: true }, { 'Set-Cookie': `${COOKIE_NAMES[name]}=${token}; ${attributes}` })
  }

  return {
    openRoutes: [
      { method: 'POST', path: `${ROLES[name].api}/login`, handler: handleLogin },
      { method: 'POST', path: `${ROLES[name].api}/logout`, handler: handleLogout },
    ],
    routes,
    isAuthed: req => isTokenValid(tokenOf(req)),
  }
}

function pinMatches(candidate: unknown, pinDigest: Buffer): boolean {
  const text = typeof candidate === 'string' || typeof candidate === 'number' ? String(candidate) : ''
  return timingSafeEqual(digestOf(text), pinDigest)
}

function digestOf(pin: string): Buffer {
  return createHash('sha256').update(pin).digest()
}

function parseCookies(header = ''): Map<string, string> {
  const cookies = new Map<string, string>()
  for (const piece of header.split(';')) {
    const sign = piece.indexOf('=')
    if (sign > 0) cookies.set(piece.slice(0, sign).trim(), piece.slice(sign + 1).trim())
  }
  return cookies
}

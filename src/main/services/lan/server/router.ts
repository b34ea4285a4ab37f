import type { IncomingMessage, ServerResponse } from 'node:http'
import { ROLES, type RoleName } from '../../../../shared/api/lan/protocol'
import { whenReleased } from '../../../database/heldRequests'
import { log } from '../../../utils/logService'
import { CodedRefusal } from '../refusal'
import { normalizeAddress } from './addresses'
import { BadRequest, parseTarget, readJsonBody, sendJson, sendText, setSecurityHeaders } from './http'
import type { Role } from './role'
import { type FeatureRoute, matchRoute, type RouteMatch } from './routes'

export const EVENTS_PATH = '/events'

/** All that one running server answers. */
export interface Site {
  isAllowed(ip: string): boolean
  publicRoutes: FeatureRoute[]
  /** Null for a role that is switched off. */
  roles: Record<RoleName, Role | null>
  errorStatus: ReadonlyMap<unknown, number>
  onSignedInRequest(role: RoleName, ip: string): void
  notifyChange(): void
}

interface Exchange {
  req: IncomingMessage
  res: ServerResponse
  url: URL
  ip: string
}

/** The one way in for every request. Never fails. */
export async function handle(site: Site, req: IncomingMessage, res: ServerResponse): Promise<void> {
  const ip = normalizeAddress(req.socket.remoteAddress)
  if (!site.isAllowed(ip)) return sendText(res, 403, 'Forbidden')
  setSecurityHeaders(res)
  try {
    await route(site, { req, res, ip, url: parseTarget(req) })
  } catch (error) {
    if (res.headersSent) res.end()
    else if (error instanceof BadRequest) sendJson(res, error.status, { error: 'bad_request' })
    else sendInternalError(res, '[kitchen] beklenmeyen hata:', error)
  }
}

function route(site: Site, exchange: Exchange): void | Promise<void> {
  const { req, res, url, ip } = exchange
  const find = (routes: FeatureRoute[]) => matchRoute(routes, req.method ?? '', url.pathname)

  const publicMatch = find(site.publicRoutes)
  if (publicMatch) return runRoute(site, exchange, publicMatch)

  const roleName = roleOfPath(url.pathname)
  if (!roleName) return sendText(res, 404, 'Not found')
  const role = site.roles[roleName]
  if (!role) return sendJson(res, 404, { error: 'not_found' })

  const openMatch = find(role.openRoutes)
  if (openMatch) return runRoute(site, exchange, openMatch)

  if (!role.isAuthed(req)) return sendJson(res, 401, { error: 'unauthorized' })
  site.onSignedInRequest(roleName, ip)
  const match = find(role.routes)
  return match ? runOnBooks(site, exchange, match) : sendJson(res, 404, { error: 'not_found' })
}

function roleOfPath(path: string): RoleName | undefined {
  if (path === EVENTS_PATH) return 'kitchen'
  // The kitchen comes last, since its prefix holds those of the others.
  return (['waiter', 'shop', 'kitchen'] as const).find(role => path.startsWith(`${ROLES[role].api}/`))
}

/** Signing in needs no books; all that comes after it does, and its body may arrive only when they are being replaced. */
async function runOnBooks(site: Site, exchange: Exchange, match: RouteMatch): Promise<void> {
  const { res } = exchange
  const untilReleased = async () => {
    await whenReleased()
    // Who has given up waiting sends the request again, and would have it done twice.
    if (res.destroyed) throw new BadRequest(400)
  }
  await untilReleased()
  return runRoute(site, exchange, match, untilReleased)
}

function runRoute(
  site: Site,
  exchange: Exchange,
  { route, params }: RouteMatch,
  afterBody = async () => {},
): void | Promise<void> {
  const { req, res } = exchange
  return route.handler({
    ...exchange,
    params,
    async readJson() {
      const body = await readJsonBody(req, route.maxBodyBytes)
      await afterBody()
      return body
    },
    sendJson: (status, body, headers) => sendJson(res, status, body, headers),
    handleError: error => handleServiceError(site, res, error),
    notifyChange: site.notifyChange,
  })
}

function handleServiceError(site: Site, res: ServerResponse, error: unknown): void {
  const code = (error as { code?: unknown } | null)?.code
  const status = site.errorStatus.get(code)
  if (status) sendJson(res, status, { error: code, ...(error instanceof CodedRefusal && error.details) })
  else sendInternalError(res, '[kitchen] istek hatası:', error)
}

function sendInternalError(res: ServerResponse, logLine: string, error: unknown): void {
  log.error(logLine, error)
  sendJson(res, 500, { error: 'internal' })
}

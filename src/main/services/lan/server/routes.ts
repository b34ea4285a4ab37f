import type { IncomingMessage, OutgoingHttpHeaders, ServerResponse } from 'node:http'
import type { StaticFileEntry } from './staticFiles'

/** How a role's requests plug into the server. */

/** As a device sent it: nothing in it has been checked. */
export type JsonBody = Record<string, unknown>

export interface RouteContext {
  req: IncomingMessage
  res: ServerResponse
  url: URL
  ip: string
  /** What the route's pattern captured, still percent-encoded. */
  params: string[]
  /** Let its failure pass: the server answers it as a bad request. */
  readJson(): Promise<JsonBody>
  sendJson(status: number, body: object, headers?: OutgoingHttpHeaders): void
  /** Answers an error whose `code` has a status with that code; any other is logged and answered 500. */
  handleError(error: unknown): void
  /** Sends the kitchen displays their tickets at once. */
  notifyChange(): void
}

export interface FeatureRoute {
  method: string
  /** The whole path, or a pattern anchored at both ends. */
  path: string | RegExp
  handler(context: RouteContext): void | Promise<void>
  maxBodyBytes?: number
}

export interface FeatureRouteModule {
  /** By their path; served without a session. */
  staticFiles?: Record<string, StaticFileEntry>
  publicRoutes?: FeatureRoute[]
  waiterRoutes?: FeatureRoute[]
  shopRoutes?: FeatureRoute[]
  /** The HTTP status of each error code. */
  errorStatus?: Record<string, number>
}

/** On an equal path or code the later module wins; of two routes that match, the earlier one. */
export function mergeRouteModules(modules: readonly FeatureRouteModule[]): Required<FeatureRouteModule> {
  return {
    staticFiles: Object.assign({}, ...modules.map(module => module.staticFiles)),
    publicRoutes: modules.flatMap(module => module.publicRoutes ?? []),
    waiterRoutes: modules.flatMap(module => module.waiterRoutes ?? []),
    shopRoutes: modules.flatMap(module => module.shopRoutes ?? []),
    errorStatus: Object.assign({}, ...modules.map(module => module.errorStatus)),
  }
}

export interface RouteMatch {
  route: FeatureRoute
  params: string[]
}

export function matchRoute(routes: readonly FeatureRoute[], method: string, path: string): RouteMatch | null {
  for (const route of routes) {
    if (route.method !== method) continue
    const params = typeof route.path === 'string' ? route.path === path && [] : route.path.exec(path)?.slice(1)
    if (params) return { route, params }
  }
  return null
}

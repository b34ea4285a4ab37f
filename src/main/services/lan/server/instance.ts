/*
 * Assembles the LAN server from its parts and runs it from a start to its stop. `createSite`
 * builds the roles and routes, `prepareRun` puts a listener, the event streams and two timers
 * around them, and `createKitchenServer` keeps the result in `run`. `run` is the one state that
 * tells whether the server is started; each start builds a new one, so nothing of an earlier run
 * carries over. A request of a signed-in display leaves its time in `seen`, from which the status
 * counts clients.
 */
import { once } from 'node:events'
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { DEFAULT_PORT, type KitchenServerStatus } from '../../../../shared/api/lan'
import { ROLES } from '../../../../shared/api/lan/protocol'
import { log } from '../../../utils/logService'
import { displayRoutes, ERROR_STATUS, type TicketService } from '../kitchen/displayRoutes'
import { createEventStreams, type EventStreams, MAX_SSE_PER_IP } from '../kitchen/eventStreams'
import { kitchenRoutes } from '../kitchenRoutes'
import * as kitchenService from '../kitchenService'
import { isPrivateAddress } from './addresses'
import { createListener, MAX_CONNECTIONS } from './listener'
import { createLoginLimit } from './loginLimit'
import { createRole, type Role } from './role'
import { EVENTS_PATH, handle, type Site } from './router'
import { type FeatureRoute, type FeatureRouteModule, mergeRouteModules } from './routes'
import { pageFiles, staticRoutes } from './staticFiles'
import { stringsRoute } from './webStrings'

/** A display without a stream counts as connected for this long after its last request. */
const ACTIVE_WINDOW_MS = 10_000

const DEFAULTS = {
  service: kitchenService as TicketService,
  port: DEFAULT_PORT,
  host: '0.0.0.0',
  isAllowed: isPrivateAddress as (ip: string) => boolean,
  // Looks up `Date.now` at each call, so a clock replaced later is followed.
  now: () => Date.now(),
  pollMs: 2000,
  heartbeatMs: 15_000,
  maxFailures: 5,
  maxGlobalFailures: 20,
  failWindowMs: 60_000,
  lockMs: 60_000,
  tokenTtlMs: 12 * 60 * 60 * 1000,
  maxSsePerIp: MAX_SSE_PER_IP,
  maxConnections: MAX_CONNECTIONS,
  waiterPin: null as string | null,
  shopPin: null as string | null,
  extraRoutes: kitchenRoutes as FeatureRouteModule,
}
type Settings = typeof DEFAULTS & { pin: string }
/**
 * The PIN is the one option without a default.
 */
export type KitchenServerOptions = Partial<Settings> & Pick<Settings, 'pin'>

export interface KitchenServer {
  start(): Promise<{ port: number }>
  stop(): Promise<void>
  getStatus(): Omit<KitchenServerStatus, 'error'>
}

/** What lives from a start to its stop. Sessions and locks hang on the listener, so they end with it. */
interface Run {
  listener: Server
  streams: EventStreams
  /** When each display last asked. */
  seen: Map<string, number>
  timers: NodeJS.Timeout[]
}

export function createKitchenServer(options: KitchenServerOptions): KitchenServer {
  if (!options.pin) throw new Error('kitchen server requires a PIN')
  // An option given as undefined would overwrite its default, so leave the key out instead.
  const settings = { ...DEFAULTS, ...options }
  let run: Run | null = null

  async function start(): Promise<{ port: number }> {
    if (run) throw new Error('kitchen server already started')
    // Set before the wait below, so a second start is refused while the first is still binding its
    // port.
    run = prepareRun(settings)
    const { listener } = run
    try {
      // `once` also rejects on an error event, such as a port that is already taken.
      await once(listener.listen(settings.port, settings.host), 'listening')
    } catch (error) {
      // The timers already run at this point. Stopping clears them and empties `run`, so another
      // start can be tried.
      await stop()
      throw error
    }
    // From here on nothing awaits the listener, and an error event without a handler would end the
    // process.
    listener.on('error', error => log.error('[kitchen] sunucu hatası:', error))
    // The port really bound, which differs from the setting when that is 0 and the system picks
    // one.
    return { port: portOf(listener)! }
  }

  async function stop(): Promise<void> {
    if (!run) return
    const { listener, streams, timers } = run
    // Emptied before the wait, so the status shows a stopped server at once and a second stop
    // returns early.
    run = null
    for (const timer of timers) clearInterval(timer)
    streams.endAll()
    // `close` calls back when the last connection has ended, so the open ones are cut. After a
    // failed start it calls back with an error, which resolves the promise just the same.
    await new Promise(closed => listener.close(closed).closeAllConnections())
  }

  function getStatus(): ReturnType<KitchenServer['getStatus']> {
    // Null without a run and also until the port is bound, so `running` stays false during a
    // start.
    const port = run && portOf(run.listener)
    return { running: port !== null, port, clients: run ? activeClientCount(run, settings.now()) : 0 }
  }

  return { start, stop, getStatus }
}

function prepareRun(settings: Settings): Run {
  const streams = createEventStreams(settings)
  const seen = new Map<string, number>()
  const site = createSite(settings, streams, seen)
  const listener = createListener({
    maxConnections: settings.maxConnections,
    handle: (req, res) => handle(site, req, res),
    isStream: streams.isStream,
  })
  const timers = [
    // The desk doesn't announce its changes; they are found by looking.
    setInterval(() => streams.refresh({ force: false }), settings.pollMs).unref(),
    setInterval(streams.heartbeat, settings.heartbeatMs).unref(),
  ]
  // The timers are unreferenced and don't keep the process alive, but they go on until `stop`
  // clears them.
  return { listener, streams, seen, timers }
}

function createSite(settings: Settings, streams: EventStreams, seen: Run['seen']): Site {
  const { pin, waiterPin, shopPin, service, now, tokenTtlMs, isAllowed } = settings
  const offered = mergeRouteModules([
    { staticFiles: pageFiles('kitchen'), errorStatus: ERROR_STATUS },
    settings.extraRoutes,
  ])
  // The three roles get the same limit object, not one each.
  const rules = { limit: createLoginLimit(settings), tokenTtlMs, now }
  const eventsRoute: FeatureRoute = {
    method: 'GET',
    path: EVENTS_PATH,
    // `kitchen` is declared below. That works because this runs on a request, when the constant
    // has long been set.
    handler: context => streams.handleEvents(context, () => kitchen.isAuthed(context.req)),
  }
  const kitchen: Role = createRole('kitchen', pin, [eventsRoute, ...displayRoutes(service, now)], rules)
  return {
    isAllowed,
    publicRoutes: [homeRoute, ...staticRoutes(offered.staticFiles), ...offered.publicRoutes, stringsRoute],
    roles: {
      kitchen,
      waiter: waiterPin ? createRole('waiter', waiterPin, offered.waiterRoutes, rules) : null,
      shop: shopPin ? createRole('shop', shopPin, offered.shopRoutes, rules) : null,
    },
    errorStatus: new Map(Object.entries(offered.errorStatus)),
    // Sign-ins of waiters and shop guests don't count as displays.
    onSignedInRequest(role, ip) {
      if (role === 'kitchen') seen.set(ip, now())
    },
    notifyChange: () => streams.refresh({ force: true }),
  }
}

const homeRoute: FeatureRoute = {
  method: 'GET',
  path: '/',
  handler({ res }) {
    res.writeHead(302, { Location: ROLES.kitchen.page }).end()
  },
}

function portOf(listener: Server): number | null {
  // Null before the listener is bound and after it has closed.
  return (listener.address() as AddressInfo | null)?.port ?? null
}

function activeClientCount({ seen, streams }: Run, now: number): number {
  // A display last seen 10,000 ms ago still counts; at 10,001 ms it is forgotten.
  for (const [ip, time] of seen) if (now - time > ACTIVE_WINDOW_MS) seen.delete(ip)
  // Counts addresses, so a display that has a stream and also sends requests counts once.
  return new Set([...seen.keys(), ...streams.addresses()]).size
}

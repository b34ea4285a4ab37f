import { once } from 'node:events'
import { createServer, type IncomingMessage, request, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, vi } from 'vitest'
import type { RoleName } from '../../shared/api/lan/protocol'
import { enterPin } from './deviceBrowser'
import { PINS, startLanServer } from './lanServer'

/** A LAN server behind a relay on the loopback that can lose or delay one exchange. */

export const FAULTS = ['drops the request', 'drops the answer', 'cuts the answer', 'holds the answer'] as const
export type Fault = (typeof FAULTS)[number]

export const REPEATS = ['at once', 'after a new sign-in', 'after a minute'] as const

export type FlakyWifi = Awaited<ReturnType<typeof startBehindFlakyWifi>>

export async function startBehindFlakyWifi() {
  let lan = await startLanServer()
  let planned: { fault: Fault; matches(line: string): boolean; onHit(deliver: () => void): void } | null = null
  const posts: string[] = []

  async function forward(req: IncomingMessage, res: ServerResponse): Promise<void> {
    const { method, url: path, headers } = req
    const body = Buffer.concat(await req.toArray())
    if (method === 'POST') posts.push(path!)
    const plan = planned?.matches(`${method} ${path}`) ? planned : null
    if (plan) planned = null
    let deliver = () => {}
    if (plan?.fault === 'drops the request') res.destroy()
    else {
      const target = { host: '127.0.0.1', port: lan.port, agent: false }
      const [answer] = await once(request({ ...target, method, path, headers }).end(body), 'response')
      const bytes = Buffer.concat(await answer.toArray())
      // A browser repeats by itself what fails on a connection that it has used before.
      const head = () => res.writeHead(answer.statusCode, { ...answer.headers, connection: 'close' })
      if (!plan) head().end(bytes)
      else if (plan.fault === 'drops the answer') res.destroy()
      else if (plan.fault === 'cuts the answer') head().write(bytes.subarray(0, bytes.length / 2), () => res.destroy())
      else deliver = () => void head().end(bytes)
    }
    plan?.onHit(deliver)
  }

  const relay = createServer((req, res) => forward(req, res).catch(() => res.destroy())).listen(0, '127.0.0.1')
  await once(relay, 'listening')
  onTestFinished(() => {
    relay.close().closeAllConnections()
    vi.restoreAllMocks()
  })

  /** Resolves when a request whose method and path match has met the fault; with what lets a held answer go on. */
  const plan = (fault: Fault, pattern: RegExp) =>
    new Promise<() => void>(onHit => {
      planned = { fault, onHit, matches: line => pattern.test(line) }
    })

  return {
    port: (relay.address() as AddressInfo).port,
    posts,
    plan,

    /** Returns once the page has given up on the write that `tap` starts. */
    async lose(page: Page, fault: Fault, tap: () => Promise<unknown>): Promise<void> {
      await Promise.all([plan(fault, /^POST/), tap()])
      if (fault === 'holds the answer') await page.clock.fastForward(10_000)
      await shown(page, '.msg:visible').toContain('Offline')
    },

    /** The next request meets a server that has started anew, and the PIN is entered again. */
    async signInAgainAfter(page: Page, role: RoleName, tap: () => Promise<unknown>): Promise<void> {
      await lan.server.stop()
      lan = await startLanServer()
      await tap()
      await enterPin(page, PINS[role])
      await page.locator('.topbar').waitFor()
    },
  }
}

/** For the page and the server alike. */
export async function letAMinutePass(page: Page): Promise<void> {
  const realNow = Date.now
  vi.spyOn(Date, 'now').mockImplementation(() => realNow() + 61_000)
  await page.clock.fastForward(61_000)
}

export function shown(page: Page, selector: string) {
  return expect.poll(() => page.locator(selector).allTextContents())
}

export function press(page: Page, name: string | RegExp): Promise<void> {
  return page.getByRole('button', { name, exact: true }).last().click()
}

/** Every write with every way of repeating it, and the faults in turn. VELMO_ALL_FAULTS=1 takes every fault for each. */
export function mishaps<Name extends string>(writes: Record<Name, unknown>) {
  return (Object.keys(writes) as Name[]).flatMap((write, row) =>
    REPEATS.flatMap((repeat, column) =>
      FAULTS.filter((_, index) => process.env.VELMO_ALL_FAULTS || index === (row + column + 1) % FAULTS.length).map(
        fault => [write, fault, repeat] as const,
      ),
    ),
  )
}

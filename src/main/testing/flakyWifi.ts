import { once } from 'node:events'
import { createServer, type IncomingMessage, request, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, vi } from 'vitest'
import type { RoleName } from '../../shared/api/lan/protocol'
import { enterPin, look, lookAndTap } from './deviceBrowser'
import { PINS, startLanServer } from './lanServer'

/** A LAN server behind a relay on the loopback that can lose or delay one exchange. */

const FAULTS = [
  'drops the request',
  'holds the request',
  'drops the answer',
  'cuts the answer',
  'holds the answer',
] as const
type Fault = (typeof FAULTS)[number]

const REPEATS = ['at once', 'after a new sign-in', 'after a minute'] as const

export type FlakyWifi = Awaited<ReturnType<typeof startBehindFlakyWifi>>

/** Lets what the relay holds go on. */
type Deliver = () => unknown

interface Plan {
  fault: Fault
  pattern: RegExp
  isLasting: boolean
  onHit(deliver: Deliver): void
}

export async function startBehindFlakyWifi() {
  let lan = await startLanServer()
  let planned: Plan | null = null
  let restartsAtNextPost = false
  const posts: string[] = []

  async function forward(req: IncomingMessage, res: ServerResponse): Promise<void> {
    const { method, url: path, headers } = req
    const body = Buffer.concat(await req.toArray())
    if (method === 'POST') posts.push(path!)
    if (method === 'POST' && restartsAtNextPost) await restart()
    const plan = planned?.pattern.test(`${method} ${path}`) ? planned : null
    if (plan && !plan.isLasting) planned = null

    async function ask() {
      const target = { host: '127.0.0.1', port: lan.port, agent: false }
      const [answer] = await once(request({ ...target, method, path, headers }).end(body), 'response')
      const head = () => res.writeHead(answer.statusCode, { ...answer.headers, connection: 'close' })
      return { head, bytes: Buffer.concat(await answer.toArray()) }
    }

    let deliver: Deliver = () => {}
    if (plan?.fault === 'drops the request') res.destroy()
    else if (plan?.fault === 'holds the request') deliver = ask
    else {
      const { head, bytes } = await ask()
      if (!plan) head().end(bytes)
      else if (plan.fault === 'drops the answer') res.destroy()
      else if (plan.fault === 'cuts the answer') head().write(bytes.subarray(0, bytes.length / 2), () => res.destroy())
      else deliver = () => void head().end(bytes)
    }
    plan?.onHit(deliver)
  }

  async function restart(): Promise<void> {
    restartsAtNextPost = false
    await lan.server.stop()
    lan = await startLanServer()
  }

  const relay = createServer((req, res) => forward(req, res).catch(() => res.destroy())).listen(0, '127.0.0.1')
  await once(relay, 'listening')
  onTestFinished(() => {
    relay.close().closeAllConnections()
    vi.restoreAllMocks()
  })

  /** Resolves when a request whose method and path match has met the fault. */
  const plan = (fault: Fault, pattern: RegExp, { isLasting = false } = {}) =>
    new Promise<Deliver>(onHit => {
      planned = { fault, pattern, isLasting, onHit }
    })

  return {
    port: (relay.address() as AddressInfo).port,
    posts,
    plan,

    /** Returns once the page has given up on the write that `tap` starts. */
    async lose(page: Page, fault: Fault, tap: () => Promise<unknown>): Promise<Deliver> {
      // A browser repeats by itself what fails on a connection that it had opened ahead. That is lost too.
      const [deliver] = await Promise.all([plan(fault, /^POST/, { isLasting: true }), tap()])
      if (fault.startsWith('holds')) await page.clock.fastForward(10_000)
      await shown(page, '.msg:visible').toContain('Offline')
      planned = null
      await look(page)
      return fault === 'holds the request' ? deliver : () => {}
    },

    /** The write that `tap` starts meets a server that has started anew, and the PIN is entered again. */
    async signInAgainAfter(page: Page, role: RoleName, tap: () => Promise<unknown>): Promise<void> {
      // No sooner, or a read that is still under way would bring up the PIN before the tap.
      restartsAtNextPost = true
      await tap()
      await enterPin(page, PINS[role])
      await page.locator('.topbar').waitFor()
      await look(page)
    },
  }
}

/** Whether the server has seen the write when it is repeated. A held one is overtaken, unless a minute passes. */
export function arrivesFirst(fault: Fault, repeat: (typeof REPEATS)[number]): boolean {
  return fault === 'holds the request' ? repeat === 'after a minute' : fault !== 'drops the request'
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
  return lookAndTap(page.getByRole('button', { name, exact: true }).last())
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

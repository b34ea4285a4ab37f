import { randomUUID } from 'node:crypto'
import type { Session } from '../browser/connection'
import type { BridgeTree } from '../types'
import { installBridge, installRelay, parseRequest } from './bridgeScript'
import type { WaitingPieces } from './pieces'
import { unpackValue } from './records'
import { pageScript } from './script'

interface WorldOptions {
  /** The frame of the page; frames inside it are strangers. */
  frameId: string
  /** Run before the page's own scripts, where they cannot be reached; they find `relay` there. */
  scripts: string[]
  /** The functions that the page itself gets. */
  globals: Record<string, BridgeTree>
  /** A request of the page. */
  onRequest(url: string, channel: string, args: unknown[]): unknown
  /** Something that the layer's own scripts say or ask. */
  onLayerRequest(name: string, args: unknown[]): unknown
}

/** The layer's own corner of a page: its scripts, and the road of requests between the page and the core. */
export interface World {
  /** Calls a global function of the layer's scripts and waits for its answer. */
  call(name: string, ...args: unknown[]): Promise<unknown>
}

interface Request {
  from: 'page' | 'layer'
  url: string
  id: number
  channel: string
  args: ArrayLike<unknown>
}

const WORLD = 'desktop'
const BINDING = 'layerSend'

export async function openWorld(page: Session, pieces: WaitingPieces, options: WorldOptions): Promise<World> {
  let current: number | null = null

  page.on('Runtime.executionContextCreated', ({ context }) => {
    if (context.name === WORLD && context.auxData?.frameId === options.frameId) current = context.id
  })
  page.on('Runtime.executionContextDestroyed', ({ executionContextId }) => {
    if (current === executionContextId) current = null
  })
  page.on('Runtime.bindingCalled', ({ executionContextId, payload }) => {
    // A page that has gone meanwhile needs no answer.
    if (executionContextId === current) receive(executionContextId, parseRequest(payload)).catch(() => {})
  })

  const eventName = `request-${randomUUID()}`
  await Promise.all([
    page.send('Page.enable'),
    page.send('Runtime.enable'),
    page.send('Runtime.addBinding', { name: BINDING, executionContextName: WORLD }),
    page.send('Page.addScriptToEvaluateOnNewDocument', {
      worldName: WORLD,
      source: [pageScript(installRelay, eventName), ...options.scripts].join('\n'),
    }),
    page.send('Page.addScriptToEvaluateOnNewDocument', {
      source: pageScript(installBridge, eventName, options.globals, unpackValue),
    }),
    // A page inside another one waits until all of this is in place.
    page.send('Runtime.runIfWaitingForDebugger'),
  ])

  return {
    call: (name, ...args) =>
      current === null ? Promise.reject(new Error(`${name}: the page is not there`)) : callIn(current, name, args),
  }

  async function receive(context: number, { from, url, id, channel, args }: Request): Promise<void> {
    let text: string
    try {
      const given = Array.from(args)
      if (from === 'page') text = pieces.offer(await options.onRequest(url, channel, given))
      else text = JSON.stringify({ value: await options.onLayerRequest(channel, given) })
    } catch (error) {
      text = JSON.stringify({ error: error instanceof Error ? error.message : String(error) })
    }
    await callIn(context, 'deliver', [from, id, text])
  }

  async function callIn(executionContextId: number, name: string, args: unknown[]): Promise<unknown> {
    const { result, exceptionDetails } = await page.send('Runtime.callFunctionOn', {
      executionContextId,
      functionDeclaration: '(name, ...args) => globalThis[name](...args)',
      arguments: [name, ...args].map(value => ({ value })),
      returnByValue: true,
      awaitPromise: true,
      // Copying to the clipboard and holding a window that closes both need a gesture of the user.
      userGesture: true,
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value
  }
}

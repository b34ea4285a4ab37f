import { randomUUID } from 'node:crypto'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import type { Session } from '../browser/connection'
import type { BridgeTree } from '../types'
import { installBridge, installRelay } from './bridgeScript'
import { packValue, unpackValue } from './records'
import { pageScript } from './script'

/** `frame` is the layer's own outer page, `ui` the program's page inside it. */
export type FrameRole = 'frame' | 'ui'

export interface BridgeOptions {
  globals: Record<string, BridgeTree>
  /** More scripts for the isolated world of both frames; they find `relay` there. */
  layerScripts: string[]
  /** A request of the program's page. */
  onPageRequest(url: string, channel: string, args: unknown[]): unknown
  /** Something that the layer's own scripts say or ask. */
  onLayerRequest(from: FrameRole, name: string, args: unknown[]): unknown
}

export interface Bridge {
  /** Calls a global function of the layer's scripts in a frame and waits for its answer. */
  call(role: FrameRole, name: string, ...args: unknown[]): Promise<unknown>
  /** Large answers wait here, by their address, until the page fetches them. */
  answers: Map<string, Buffer>
}

interface Request {
  id: number
  channel: string
  args: ArrayLike<unknown>
}

const WORLD = 'desktop'
const BINDING = 'layerSend'
/** Above this size, an answer is compressed and fetched by the page: the protocol is slow with long texts. */
const LARGE_ANSWER_CHARS = 64 * 1024
const compress = promisify(gzip)

export async function openBridge(page: Session, options: BridgeOptions): Promise<Bridge> {
  const frames = new Map<string, { url: string; parentId?: string }>()
  const worlds = new Map<number, string>()
  const answers = new Map<string, Buffer>()

  page.on('Page.frameNavigated', ({ frame }) => {
    frames.set(frame.id, { url: frame.url, parentId: frame.parentId })
    if (roleOf(frame.id) === 'ui') answers.clear()
  })
  page.on('Page.frameDetached', ({ frameId, reason }) => {
    if (reason === 'remove') frames.delete(frameId)
  })
  page.on('Runtime.executionContextCreated', ({ context }) => {
    if (context.name === WORLD) worlds.set(context.id, (context.auxData as { frameId: string }).frameId)
  })
  page.on('Runtime.executionContextDestroyed', ({ executionContextId }) => void worlds.delete(executionContextId))
  page.on('Runtime.executionContextsCleared', () => worlds.clear())
  page.on('Runtime.bindingCalled', ({ executionContextId, payload }) => void receive(executionContextId, payload))

  const eventName = `request-${randomUUID()}`
  await Promise.all([
    page.send('Page.enable'),
    page.send('Runtime.enable'),
    page.send('Runtime.addBinding', { name: BINDING, executionContextName: WORLD }),
    page.send('Page.addScriptToEvaluateOnNewDocument', {
      worldName: WORLD,
      source: [pageScript(installRelay, eventName), ...options.layerScripts].join('\n'),
    }),
    page.send('Page.addScriptToEvaluateOnNewDocument', {
      source: pageScript(installBridge, eventName, options.globals, unpackValue),
    }),
  ])

  return { call, answers }

  function roleOf(frameId: string | undefined): FrameRole | null {
    const frame = frameId ? frames.get(frameId) : undefined
    if (!frame) return null
    if (!frame.parentId) return 'frame'
    return frames.get(frame.parentId)?.parentId ? null : 'ui'
  }

  async function receive(world: number, payload: string): Promise<void> {
    const frameId = worlds.get(world)
    const role = roleOf(frameId)
    if (!frameId || !role) return
    const space = payload.indexOf(' ')
    const from = payload.slice(0, space)
    const { id, channel, args } = JSON.parse(payload.slice(space + 1)) as Request
    let text: string
    try {
      const given = Array.from(args)
      const value = await (from === 'page'
        ? options.onPageRequest(frames.get(frameId)!.url, channel, given)
        : options.onLayerRequest(role, channel, given))
      text = JSON.stringify(from === 'page' ? packValue(value) : { value })
    } catch (error) {
      text = JSON.stringify({ error: error instanceof Error ? error.message : String(error) })
    }
    if (from === 'page' && text.length > LARGE_ANSWER_CHARS) {
      const address = `/answer-${randomUUID()}`
      answers.set(address, await compress(text, { level: 1 }))
      text = JSON.stringify({ address })
    }
    // A page that has gone meanwhile needs no answer.
    await callIn(world, 'deliver', [from, id, text]).catch(() => {})
  }

  function call(role: FrameRole, name: string, ...args: unknown[]): Promise<unknown> {
    const world = [...worlds].find(([, frameId]) => roleOf(frameId) === role)?.[0]
    if (world === undefined) return Promise.reject(new Error(`${name}: the page is not there`))
    return callIn(world, name, args)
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

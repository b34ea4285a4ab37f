import type { BridgeTree } from '../types'
import type { Notice, RowsPiece } from './pieces'
import type { unpackValue } from './records'

/*
 * The road of a request through the page:
 *
 *   page function → event → relay (isolated world) → binding → core
 *
 * and the answer takes it backwards. The page's own scripts see the functions only: the relay lives in a world that
 * shares nothing but the document with them, and the events between the two carry a name that they cannot know.
 */

/** Runs in the page's own world, before its scripts: makes the functions that the program offers to its page. */
export function installBridge(
  eventName: string,
  globals: Record<string, BridgeTree>,
  unpack: typeof unpackValue,
): void {
  // A frame inside the page gets nothing.
  if (window === window.top || window.parent !== window.top) return

  // The page might replace any of these later.
  const { parse, stringify } = JSON
  const read = window.fetch.bind(window)
  const dispatch = document.dispatchEvent.bind(document)
  const EventType = CustomEvent
  const Unzip = DecompressionStream
  const Reader = Response
  const Bytes = Blob

  /** Each lane fetches one piece of a large answer after the other. */
  const lanes = Array.from({ length: 3 }, () => Promise.resolve())
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>()
  let lastId = 0

  document.addEventListener(`${eventName}-answer`, async event => {
    const { id, text } = (event as CustomEvent<{ id: number; text: string }>).detail
    const request = waiting.get(id)
    waiting.delete(id)
    try {
      const answer = parse(text)
      if ('error' in answer) request?.reject(new Error(answer.error))
      else request?.resolve(answer.address ? await gather(answer) : unpack(answer))
    } catch (error) {
      request?.reject(error as Error)
    }
  })

  async function gather(notice: Notice): Promise<unknown> {
    if (notice.blobType !== undefined) {
      return new Bytes(await fetchPieces(notice, piece => piece.arrayBuffer()), { type: notice.blobType })
    }
    const [outline, ...lists] = await fetchPieces(notice, async ({ body }) => {
      const piece: RowsPiece = await new Reader(body!.pipeThrough(new Unzip('gzip'))).json()
      return { path: piece.path, value: unpack(piece) }
    })
    for (const { path, value } of lists) {
      const list = path.reduce((node, key) => (node as Record<string, unknown>)[key], outline!.value) as unknown[]
      list.push(...(value as unknown[]))
    }
    return outline!.value
  }

  /** Only a few are under way at a time, or they would fill the pipe as a whole answer would. Answers take turns. */
  async function fetchPieces<T>({ address, count }: Notice, open: (piece: Response) => Promise<T>): Promise<T[]> {
    const pieces = new Array<T>(count)
    let next = 0
    const fetchPiece = async (number: number) => {
      const piece = await read(address + number)
      if (!piece.ok) throw new Error('The answer has not arrived whole')
      pieces[number] = await open(piece)
    }
    await Promise.all(
      lanes.map(async (_, lane) => {
        while (next < count) {
          const number = next++
          const fetched = lanes[lane]!.then(() => fetchPiece(number))
          lanes[lane] = fetched.catch(() => {})
          await fetched
        }
      }),
    )
    return pieces
  }

  /** JSON would turn NaN and Infinity into null, which says that nothing was entered. */
  const keepNumber = (_name: string, value: unknown) =>
    typeof value === 'number' && !Number.isFinite(value) ? { $number: String(value) } : value

  const send = (channel: string, args: unknown[]) =>
    new Promise((resolve, reject) => {
      const id = ++lastId
      // As a record, the list keeps the places of arguments that were not given.
      const detail = stringify({ id, channel, args: { ...args, length: args.length } }, keepNumber)
      waiting.set(id, { resolve, reject })
      dispatch(new EventType(eventName, { detail }))
    })

  const build = (tree: BridgeTree): object =>
    Object.freeze(
      Object.fromEntries(
        Object.entries(tree).map(([name, node]) => [
          name,
          typeof node === 'string' ? (...args: unknown[]) => send(node, args) : build(node),
        ]),
      ),
    )
  for (const [name, tree] of Object.entries(globals)) Object.defineProperty(window, name, { value: build(tree) })
}

/** Reads in the core what the page has sent. */
export function parseRequest(text: string) {
  return JSON.parse(text, (_name, value) => (typeof value?.$number === 'string' ? Number(value.$number) : value))
}

/** What the isolated world offers to the layer's own scripts and to the core. */
interface Relay {
  /** Sends something of the layer itself, which the page cannot imitate. */
  ask(name: string, ...args: unknown[]): Promise<unknown>
}

export interface RelayGlobals {
  layerSend?: (text: string) => void
  deliver: (to: 'page' | 'layer', id: number, text: string) => void
  relay: Relay
}

/** Runs in the isolated world of every frame. */
export function installRelay(eventName: string): void {
  const world = globalThis as unknown as RelayGlobals
  const bound = world.layerSend!
  // The page decides about neither the origin nor the address of what it sends.
  const send = (from: string, request: object) => bound(JSON.stringify({ ...request, from, url: location.href }))
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>()
  let lastId = 0

  document.addEventListener(eventName, event => send('page', JSON.parse((event as CustomEvent<string>).detail)))

  world.deliver = (to, id, text) => {
    if (to === 'page') {
      document.dispatchEvent(new CustomEvent(`${eventName}-answer`, { detail: { id, text } }))
      return
    }
    const request = waiting.get(id)
    waiting.delete(id)
    const answer = JSON.parse(text)
    if ('error' in answer) request?.reject(new Error(answer.error))
    else request?.resolve(answer.value)
  }

  world.relay = {
    ask: (name, ...args) =>
      new Promise((resolve, reject) => {
        const id = ++lastId
        waiting.set(id, { resolve, reject })
        send('layer', { id, channel: name, args: { ...args, length: args.length } })
      }),
  }
}

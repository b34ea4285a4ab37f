/*
 * Keeps the open event streams of the kitchen displays and sends them the ticket list. A stream
 * gets the list on opening; after that `refresh` reads it once for all and sends it if its
 * signature differs from the last one or if forced. `heartbeat` pings the streams and ends those
 * whose session is gone. A stream leaves the set when it closes, is ended or falls too far behind,
 * which frees its place under both limits.
 */
import type { ServerResponse } from 'node:http'
import type { KitchenOrders } from '../../../../shared/api/lan/kitchen'
import { log } from '../../../utils/logService'
import type { RouteContext } from '../server/routes'
import { readOrders, type TicketService } from './displayRoutes'

const MAX_SSE_CLIENTS = 50
export const MAX_SSE_PER_IP = 3
/** A write to a tablet that has vanished doesn't fail, it piles up. */
const MAX_WAITING_BYTES = 1024 * 1024

const STREAM_HEADERS = {
  'Content-Type': 'text/event-stream; charset=utf-8',
  'Cache-Control': 'no-cache, no-transform',
  Connection: 'keep-alive',
  'X-Accel-Buffering': 'no',
}

interface Stream {
  res: ServerResponse
  ip: string
  isSignedIn(): boolean
}

export type EventStreams = ReturnType<typeof createEventStreams>

/** The displays' open streams. Each gets the whole list of tickets when it opens and whenever the list changes. */
export function createEventStreams(options: { service: TicketService; now: () => number; maxSsePerIp: number }) {
  const { service, now, maxSsePerIp } = options
  const streams = new Set<Stream>()
  // Null means nothing sent yet, so the next `refresh` that finds a stream takes the list as
  // changed.
  let lastSignature: string | null = null

  function handleEvents({ res, ip, sendJson }: RouteContext, isSignedIn: () => boolean): void {
    if (streams.size >= MAX_SSE_CLIENTS) sendJson(503, { error: 'too_many_clients' })
    else if (addresses().filter(other => other === ip).length >= maxSsePerIp) {
      sendJson(503, { error: 'too_many_streams' })
    } else open({ res, ip, isSignedIn })
  }

  function open(stream: Stream): void {
    streams.add(stream)
    stream.res.on('close', () => streams.delete(stream)).writeHead(200, STREAM_HEADERS)
    sseWrite(stream, 'retry: 3000\n\n')
    const list = readOrLog('[kitchen] ilk olay gönderilemedi:')
    if (!list) return
    // With others open, the signature stays that of what they were sent: they may still lack a change.
    if (streams.size === 1) lastSignature = service.ordersSignature(list.orders)
    sseWrite(stream, ordersEvent(list))
  }

  function refresh({ force }: { force: boolean }): void {
    // Without listeners the tickets aren't read at all.
    if (streams.size === 0) {
      lastSignature = null
      return
    }
    const list = readOrLog('[kitchen] sipariş okunamadı:')
    // The signature stays as it was, so a change missed by a failed read is still sent by the next
    // one that succeeds.
    if (!list) return
    const signature = service.ordersSignature(list.orders)
    if (!force && signature === lastSignature) return
    lastSignature = signature
    const event = ordersEvent(list)
    // Goes through a copy, because `sseWrite` may take a stream out of the set.
    for (const stream of [...streams]) sseWrite(stream, event)
  }

  function heartbeat(): void {
    for (const stream of [...streams]) {
      if (stream.isSignedIn()) sseWrite(stream, ': ping\n\n')
      else end(stream)
    }
  }

  function sseWrite(stream: Stream, text: string | Buffer): void {
    // Measured before writing, so the limit may be passed once. With events of 250,000 bytes and
    // nothing read, the fifth brings the queue to 1,250,000 and the sixth drops the stream.
    if (stream.res.writableLength <= MAX_WAITING_BYTES) stream.res.write(text)
    else {
      streams.delete(stream)
      stream.res.destroy()
    }
  }

  function end(stream: Stream): void {
    streams.delete(stream)
    stream.res.end()
  }

  function readOrLog(failure: string): KitchenOrders | null {
    try {
      return readOrders(service, now())
    } catch (error) {
      log.error(failure, error)
      return null
    }
  }

  function addresses(): string[] {
    return [...streams].map(stream => stream.ip)
  }

  return {
    handleEvents,
    refresh,
    heartbeat,
    addresses,
    isStream: (res: ServerResponse) => [...streams].some(stream => stream.res === res),
    endAll: () => streams.forEach(end),
  }
}

/** As bytes, so that all streams share one copy. */
function ordersEvent(list: KitchenOrders): Buffer {
  return Buffer.from(`event: orders\ndata: ${JSON.stringify(list)}\n\n`)
}

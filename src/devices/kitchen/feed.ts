import { type KitchenOrders, type KitchenTicket, ordersSignature } from '../../shared/api/lan/kitchen'
import { request } from '../common/request'

const POLL_MS = 3000
/** A page cannot see the stream's heartbeats, so a stream that died silently is found by asking. */
const STREAM_CHECK_MS = 15_000

export type ConnectionState = 'live' | 'polling' | 'offline'

interface Listener {
  onOrders(orders: KitchenTicket[]): void
  onState(state: ConnectionState): void
  onSessionLost(): void
}

export interface Feed {
  fetchOrders(): Promise<unknown>
  disconnect(): void
}

/** Keeps the tickets coming for one session: over the event stream, and by polling while that is not open. */
export function connect({ onOrders, onState, onSessionLost }: Listener): Feed {
  let stream: EventSource | undefined
  let isStreamOpen = false
  let streamedSignature: string | null = null
  let isOver = false
  /** Lists are numbered when they are asked for or streamed, so that a slow answer never undoes a newer list. */
  let lastNumber = 0
  let shownNumber = 0

  function openStream(): void {
    stream?.close()
    isStreamOpen = false
    streamedSignature = null
    if (typeof EventSource === 'undefined') return
    stream = new EventSource('/events')
    stream.onopen = () => {
      isStreamOpen = true
      onState('live')
    }
    stream.onerror = () => {
      if (isStreamOpen) onState('polling')
      isStreamOpen = false
      fetchOrders()
    }
    stream.addEventListener('orders', event => {
      const orders = parseOrders(event.data)
      if (!orders) return
      streamedSignature = ordersSignature(orders)
      show(orders, ++lastNumber)
    })
  }

  /** Answers whether the stream is in doubt: the request failed, or brought what the stream did not. */
  async function fetchOrders(): Promise<boolean> {
    const number = ++lastNumber
    const answer = await request<KitchenOrders>('/api/orders')
    if (isOver || number < shownNumber) return false
    if (answer?.isOk) show(answer.data.orders, number)
    else if (answer?.status === 401) onSessionLost()
    else if (!answer) onState('offline')
    return !answer?.isOk || ordersSignature(answer.data.orders) !== streamedSignature
  }

  function show(orders: KitchenTicket[], number: number): void {
    shownNumber = number
    onState(isStreamOpen ? 'live' : 'polling')
    onOrders(orders)
  }

  async function checkStream(): Promise<void> {
    const isInDoubt = !isStreamOpen || (await fetchOrders())
    if (isInDoubt && !isOver) openStream()
  }

  const timers = [setInterval(() => isStreamOpen || fetchOrders(), POLL_MS), setInterval(checkStream, STREAM_CHECK_MS)]
  openStream()
  fetchOrders()

  return {
    fetchOrders,
    disconnect() {
      isOver = true
      stream?.close()
      for (const timer of timers) clearInterval(timer)
    },
  }
}

function parseOrders(data: string): KitchenTicket[] | null {
  try {
    return JSON.parse(data).orders ?? []
  } catch {
    return null
  }
}

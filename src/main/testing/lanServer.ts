import { once } from 'node:events'
import { connect } from 'node:net'
import { onTestFinished } from 'vitest'
import type { KitchenOrders } from '../../shared/api/lan/kitchen'
import { createKitchenServer, type KitchenServerOptions } from '../services/lan/server/instance'
import { type Device, deviceAt, PINS } from './lanDevice'

export * from './lanDevice'

/** With all three roles on, on a free port, until the end of the test. */
export async function startLanServer(options: Partial<KitchenServerOptions> = {}) {
  const { kitchen: pin, waiter: waiterPin, shop: shopPin } = PINS
  const server = createKitchenServer({ pin, waiterPin, shopPin, host: '127.0.0.1', port: 0, ...options })
  const { port } = await server.start()
  onTestFinished(server.stop)
  return { server, port, device: (number = 1) => deviceAt(port, number) }
}

/** A connection that says exactly what the test writes, and keeps its own half open whatever the server does. */
export async function rawConnection({ address }: Device) {
  const socket = connect({ ...address, allowHalfOpen: true })
  const connection = { socket, received: '', isEnded: false }
  const noteEnd = () => Object.assign(connection, { isEnded: true })
  socket.setEncoding('utf8').on('end', noteEnd).on('error', noteEnd)
  socket.on('data', text => {
    connection.received += text
  })
  onTestFinished(() => void socket.destroy())
  await once(socket, 'connect')
  return connection
}

/** Resolves once the server has begun to answer. */
export async function openStream(device: Device) {
  const connection = await rawConnection(device)
  connection.socket.write(`GET /events HTTP/1.1\r\nHost: till\r\nCookie: ${device.cookie()}\r\n\r\n`)
  await once(connection.socket, 'data')
  const events = (): KitchenOrders[] =>
    [...connection.received.matchAll(/^event: orders\ndata: (.*)\n\n/gm)].map(([, data]) => JSON.parse(data!))
  return Object.assign(connection, { events })
}

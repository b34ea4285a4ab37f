import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { Socket } from 'node:net'
import type { Duplex } from 'node:stream'

/** The connections. A guest on the shop's network must be able neither to use them up nor to fill the memory. */

export const MAX_CONNECTIONS = 64
const TIME_LIMITS = { headersTimeout: 10_000, requestTimeout: 15_000, connectionsCheckingInterval: 1000 }

interface Connection {
  socket: Socket
  address: string | undefined
  lastAnswer?: ServerResponse
}

interface ListenerOptions {
  maxConnections: number
  handle(req: IncomingMessage, res: ServerResponse): void
  isStream(res: ServerResponse): boolean
}

export function createListener({ maxConnections, handle, isStream }: ListenerOptions): Server {
  /** Oldest first. */
  const connections = new Map<Socket, Connection>()

  function admit(socket: Socket): void {
    connections.set(socket, { socket, address: socket.remoteAddress })
    socket.on('close', () => connections.delete(socket))
    if (connections.size > maxConnections) close(mostDispensable())
  }

  /** The oldest connection of the address that holds the most, so that a flood pushes out only itself. */
  function mostDispensable(): Socket {
    const byAddress = new Map<string | undefined, Socket[]>()
    for (const { socket, address, lastAnswer } of connections.values()) {
      if (!lastAnswer || !isStream(lastAnswer)) byAddress.set(address, [...(byAddress.get(address) ?? []), socket])
    }
    return [...byAddress.values()].reduce((most, own) => (own.length > most.length ? own : most))[0]!
  }

  /**
   * Browsers wait for an answer before they ask again: who doesn't would have the answers kept in memory. And they say
   * how long a body is: sent in chunks it may never end, and each chunk costs a call, however small it is.
   */
  function answerOneAtATime(req: IncomingMessage, res: ServerResponse): void {
    const connection = connections.get(req.socket)
    const isAnswering = connection?.lastAnswer?.writableFinished === false
    if (!connection || isAnswering || 'transfer-encoding' in req.headers) close(req.socket)
    else {
      connection.lastAnswer = res
      handle(req, res)
    }
  }

  function close(socket: Socket): void {
    connections.delete(socket)
    socket.destroy()
  }

  // Node would itself answer a request without a Host or with an unknown Expect, any number of them in a row.
  return createServer({ ...TIME_LIMITS, requireHostHeader: false }, answerOneAtATime)
    .on('checkExpectation', answerOneAtATime)
    .on('connection', admit)
    .on('clientError', refuseConnection)
}

/** Malformed or too slow. Ending it would close only our half, and a silent peer would keep its place for ever. */
function refuseConnection(_error: Error, socket: Duplex): void {
  if (socket.writable) socket.write('HTTP/1.1 400 Bad Request\r\n\r\n')
  socket.destroy()
}

/*
 * Runs a TCP server on a free port that keeps the bytes of each finished connection as one job for
 * the test to look into.
 */
import { once } from 'node:events'
import net, { type AddressInfo, type Socket } from 'node:net'
import { onTestFinished } from 'vitest'

/** A printer on the loopback for one test. It takes each job and closes, unless `behave` does something else. */
export async function networkPrinter(
  behave: (socket: Socket) => void = socket => socket.on('end', () => socket.end()),
) {
  const jobs: Buffer[] = []
  const sockets: Socket[] = []
  // Half open, so that `behave` decides when to close; otherwise the socket would end itself as
  // soon as the sender has.
  const server = net.createServer({ allowHalfOpen: true }, socket => {
    const pieces: Buffer[] = []
    sockets.push(socket)
    socket.on('data', (piece: Buffer) => pieces.push(piece))
    socket.on('end', () => jobs.push(Buffer.concat(pieces)))
    // Without a listener, a reset connection would throw in the test's process.
    socket.on('error', () => {})
    behave(socket)
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const switchOff = () => {
    // Closing only refuses new connections; open ones have to be destroyed.
    server.close()
    for (const socket of sockets) socket.destroy()
  }
  onTestFinished(switchOff)
  const { port } = server.address() as AddressInfo
  return {
    jobs,
    switchOff,
    host: '127.0.0.1',
    port,
    settings: { mode: 'network', address: `127.0.0.1:${port}` } as const,
  }
}

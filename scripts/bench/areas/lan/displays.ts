import assert from 'node:assert/strict'
import { once } from 'node:events'
import { get, type IncomingMessage } from 'node:http'
import { createInterface } from 'node:readline'
import { deviceAt } from '../../../../src/main/testing/lanDevice'

/** Displays take the addresses from 127.0.0.100 on. */
const FIRST_ADDRESS = 100

export interface Displays {
  /** The milliseconds from the start of `change` until every display has an event that holds `text`. */
  timeUntilAllShow(text: string, change: () => Promise<unknown>): Promise<number>
  close(): void
}

/** Signed-in kitchen displays that listen to their streams. */
export async function openDisplays(port: number, count: number): Promise<Displays> {
  const streams: IncomingMessage[] = []
  for (let number = 0; number < count; number++) {
    const device = deviceAt(port, FIRST_ADDRESS + number)
    await device.signIn()
    const options = { ...device.address, path: '/events', agent: false, headers: { cookie: device.cookie() } }
    const [stream] = await once(get(options), 'response')
    assert.equal(stream.statusCode, 200)
    streams.push(stream)
  }
  // Closing a stream is a failure for its reader.
  const readers = streams.map(input => createInterface({ input }).on('error', () => {}))

  return {
    async timeUntilAllShow(text, change) {
      const start = performance.now()
      const arrivals = readers.map(
        reader =>
          new Promise<void>(arrived => {
            reader.on('line', function look(line) {
              if (!line.includes(text)) return
              reader.off('line', look)
              arrived()
            })
          }),
      )
      await Promise.all([change(), ...arrivals])
      return performance.now() - start
    },
    close() {
      for (const stream of streams) stream.destroy()
    },
  }
}

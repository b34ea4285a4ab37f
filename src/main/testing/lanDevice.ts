import { once } from 'node:events'
import { type Agent, type IncomingHttpHeaders, type OutgoingHttpHeaders, request } from 'node:http'
import { createServer } from 'node:net'
import { ROLES, type RoleName } from '../../shared/api/lan/protocol'

/** A phone or tablet for tests and the bench. All stays on the loopback: 127.0.0.x gives each an address of its own. */

export const PINS: Record<RoleName, string> = { kitchen: '111111', waiter: '222222', shop: '333333' }

export interface Reply {
  status: number
  headers: IncomingHttpHeaders
  // biome-ignore lint/suspicious/noExplicitAny: tests look into answers of every shape
  body: any
}

export type Device = ReturnType<typeof deviceAt>

/** Keeps its cookies, as a browser does. Without an agent, every request has a connection of its own. */
export function deviceAt(port: number, number = 1, agent: Agent | false = false) {
  const cookies = new Map<string, string>()
  const address = { host: '127.0.0.1', port, localAddress: `127.0.0.${number}` }
  const cookie = () => [...cookies.values()].join('; ')

  function send(method: string, path: string, body?: string, headers?: OutgoingHttpHeaders): Promise<Reply> {
    return new Promise((resolve, reject) => {
      const options = { ...address, method, path, agent, headers: { cookie: cookie(), ...headers } }
      request(options, async answer => {
        const given = answer.headers['set-cookie']?.[0]?.split(';')[0]
        if (given) cookies.set(given.split('=')[0]!, given)
        const text = Buffer.concat(await answer.toArray()).toString()
        const isJson = answer.headers['content-type']?.startsWith('application/json')
        resolve({ status: answer.statusCode!, headers: answer.headers, body: isJson && text ? JSON.parse(text) : text })
      })
        .on('error', reject)
        .end(body)
    })
  }

  const post = (path: string, body: unknown = {}) =>
    send('POST', path, JSON.stringify(body), { 'content-type': 'application/json' })

  return {
    address,
    cookie,
    send,
    post,
    get: (path: string) => send('GET', path),
    signIn: (role: RoleName = 'kitchen', pin: unknown = PINS[role]) => post(`${ROLES[role].api}/login`, { pin }),
  }
}

/** Below the ports that the system hands out by itself, so that no other connection takes it while nothing listens. */
export async function freePort(): Promise<number> {
  for (let attempt = 1; ; attempt++) {
    const port = 20_000 + Math.floor(Math.random() * 12_000)
    const listener = createServer().listen(port, '127.0.0.1')
    try {
      await once(listener, 'listening')
      await once(listener.close(), 'close')
      return port
    } catch (error) {
      if (attempt === 20) throw error
    }
  }
}

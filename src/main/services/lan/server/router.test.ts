import { describe, expect, it, vi } from 'vitest'
import { catalogs } from '../../../../renderer/locales/catalogs'
import type { RoleName } from '../../../../shared/api/lan/protocol'
import { startLanServer } from '../../../testing/lanServer'
import { useRestaurant } from '../../../testing/restaurant'
import { log } from '../../../utils/logService'
import { CodedRefusal } from '../refusal'
import { isPrivateAddress, listLanAddresses } from './addresses'
import type { FeatureRoute } from './routes'

useRestaurant()

const NOT_FOUND = { error: 'not_found' }
const UNAUTHORIZED = { error: 'unauthorized' }
const echo = (path: string | RegExp): FeatureRoute => ({
  method: 'POST',
  path,
  maxBodyBytes: 8192,
  handler: async ({ readJson, sendJson, params }) => sendJson(200, { params, body: await readJson() }),
})
const extraRoutes = { waiterRoutes: [echo('/api/waiter/echo')], shopRoutes: [echo(/^\/api\/shop\/echo\/(\d+)$/)] }

it.each<[RoleName | 'guest', string, number, unknown]>([
  ['guest', 'GET /', 302, ''],
  ['guest', 'POST /', 404, 'Not found'],
  ['guest', 'GET /mutfak/', 404, 'Not found'],
  ['guest', 'HEAD /mutfak', 404, ''],
  ['guest', 'GET /mutfak/index.html', 404, 'Not found'],
  ['guest', 'GET /mutfak/../../package.json', 404, 'Not found'],
  ['guest', 'GET /mutfak/..%2f..%2fmain%2fmain.js', 404, 'Not found'],
  ['guest', 'GET /kitchen/page.js', 404, 'Not found'],
  ['guest', 'GET /__proto__', 404, 'Not found'],
  ['guest', 'GET /events', 401, UNAUTHORIZED],
  ['guest', 'GET /mutfak/../api/orders', 401, UNAUTHORIZED],
  ['guest', 'GET /api/login', 401, UNAUTHORIZED],
  ['guest', 'GET /api/waiter/unknown', 401, UNAUTHORIZED],
  ['kitchen', 'GET /api/waiter', 404, NOT_FOUND],
  ['kitchen', 'POST /api/items/1234567890123/status', 404, NOT_FOUND],
  ['kitchen', 'POST /api/waiter/echo', 401, UNAUTHORIZED],
  ['waiter', 'GET /api/orders', 401, UNAUTHORIZED],
  ['waiter', 'POST /api/shop/echo/7', 401, UNAUTHORIZED],
  ['waiter', 'GET /api/waiter/echo', 404, NOT_FOUND],
  ['waiter', 'POST /api/waiter/echo', 200, { params: [], body: {} }],
  ['shop', 'POST /api/shop/echo/7?x=1', 200, { params: ['7'], body: {} }],
])('answers the %s on %s with %i', async (who, line, status, body) => {
  const device = (await startLanServer({ extraRoutes })).device()
  if (who !== 'guest') await device.signIn(who)
  const [method, path] = line.split(' ') as [string, string]
  const reply = await device.send(method, path, undefined, { 'content-type': 'application/json' })
  expect([reply.status, reply.body]).toEqual([status, body])
  expect(reply.headers).toMatchObject({ 'cache-control': 'no-store', 'x-frame-options': 'DENY' })
  expect(reply.headers['content-security-policy']).toContain("script-src 'self'")
})

it("takes no role's token under another role's cookie, and closes a role that is off", async () => {
  const device = (await startLanServer({ extraRoutes, shopPin: null })).device()
  await device.signIn('waiter')
  const cookie = device.cookie().replace('wtr=', 'kds=')
  expect((await device.send('GET', '/api/orders', undefined, { cookie })).status).toBe(401)
  expect(await device.signIn('shop')).toMatchObject({ status: 404, body: NOT_FOUND })
})

it('reads only JSON objects within the limit of their route', async () => {
  const device = (await startLanServer({ extraRoutes })).device()
  await device.signIn('waiter')
  const ofSize = (bytes: number) => `{"pin":"111111"}`.padEnd(bytes)
  const cases: [string, string, string, number][] = [
    ['/api/login', 'Application/JSON; charset=utf-8', ofSize(4096), 200],
    ['/api/login', 'application/json', ofSize(4097), 413],
    ['/api/login', 'text/plain', ofSize(0), 415],
    ['/api/login', 'application/json', '[]', 400],
    ['/api/login', 'application/json', 'null', 400],
    ['/api/login', 'application/json', ' ', 400],
    ['/api/waiter/echo', 'application/json', ofSize(8192), 200],
    ['/api/waiter/echo', 'application/json', ofSize(8193), 413],
  ]
  for (const [path, type, body, status] of cases) {
    expect((await device.send('POST', path, body, { 'content-type': type })).status, body.trim()).toBe(status)
  }
  expect((await device.signIn('kitchen', '0')).body.attempts_left).toBe(4)
})

it('tells a device the code of a known refusal, and nothing of any other failure', async () => {
  const logged = vi.spyOn(log, 'error').mockReturnValue()
  const publicRoutes: FeatureRoute[] = [
    { method: 'GET', path: /^\/refuse\/(\w+)$/, handler: c => c.handleError(new CodedRefusal(c.params[0]!, 'Secret')) },
    { method: 'GET', path: '/fail', handler: () => Promise.reject(new Error('Secret')) },
  ]
  const device = (await startLanServer({ extraRoutes: { publicRoutes, errorStatus: { TAKEN: 409 } } })).device()
  const replies = [await device.get('/refuse/TAKEN'), await device.get('/refuse/toString'), await device.get('/fail')]
  expect(replies.map(({ status, body }) => [status, body])).toEqual([
    [409, { error: 'TAKEN' }],
    [500, { error: 'internal' }],
    [500, { error: 'internal' }],
  ])
  expect(logged.mock.calls.map(([line]) => line)).toEqual(['[kitchen] istek hatası:', '[kitchen] beklenmeyen hata:'])
})

it("serves the texts in the language asked for, else in the core's", async () => {
  const device = (await startLanServer()).device()
  const languages = [
    { code: 'tr', name: 'Türkçe' },
    { code: 'en', name: 'English' },
  ]
  const { body } = await device.get('/api/strings?lang=tr')
  expect(body).toEqual({ lang: 'tr', dir: 'ltr', strings: catalogs.tr.kitchen_web, languages })
  expect((await device.get('/api/strings?lang=constructor')).body.strings.empty).toBe('No pending orders.')
})

it('counts a display for ten seconds after its last request, and never a waiter', async () => {
  let now = 0
  const { server, device } = await startLanServer({ extraRoutes, now: () => now })
  const [display, phone] = [device(2), device(3)]
  await Promise.all([display.signIn(), phone.signIn('waiter')])
  await Promise.all([display.get('/api/orders'), display.get('/api/orders'), phone.post('/api/waiter/echo')])
  now = 10_000
  expect(server.getStatus().clients).toBe(1)
  now++
  expect(server.getStatus().clients).toBe(0)
})

describe('addresses', () => {
  it('admits this computer and private IPv4 networks only', () => {
    const admitted = ['::1', '127.0.0.1', '10.255.0.1', '172.16.0.1', '172.31.0.1', '::ffff:192.168.1.20']
    const refused = ['', '8.8.8.8', '172.15.0.1', '172.32.0.1', '169.254.1.1', '192.169.0.1', 'fe80::1', '10.0.0.256']
    expect([...admitted, ...refused].filter(isPrivateAddress)).toEqual(admitted)
  })

  it('tells a refused address nothing, whom ever it claims to forward for', async () => {
    const { device } = await startLanServer({ isAllowed: ip => ip !== '127.0.0.9' })
    const reply = await device(9).send('GET', '/api/strings', undefined, { 'x-forwarded-for': '127.0.0.1' })
    expect([reply.status, reply.body, reply.headers['cache-control']]).toEqual([403, 'Forbidden', undefined])
  })

  it('lists the likeliest address of this computer first', () => {
    const v4 = (address: string) => ({ address, family: 'IPv4', internal: false })
    const interfaces = {
      lo: [{ ...v4('127.0.0.1'), internal: true }],
      vm: [v4('172.20.0.5'), v4('8.8.8.8')],
      vpn: [{ ...v4('10.0.0.7'), family: 4 }],
      wifi: [{ ...v4('fe80::1'), family: 'IPv6' }, v4('192.168.1.4')],
    }
    expect(listLanAddresses(4000, { role: 'waiter', interfaces })).toEqual([
      { name: 'wifi', ip: '192.168.1.4', url: 'http://192.168.1.4:4000/garson' },
      { name: 'vpn', ip: '10.0.0.7', url: 'http://10.0.0.7:4000/garson' },
      { name: 'vm', ip: '172.20.0.5', url: 'http://172.20.0.5:4000/garson' },
    ])
  })
})

import { beforeEach, expect, it, vi } from 'vitest'
import { type Device, PINS, rawConnection, startLanServer } from '../../../testing/lanServer'
import { useRestaurant } from '../../../testing/restaurant'

useRestaurant()

let wallClock: number
let uptime: number
let device: (number?: number) => Device
beforeEach(async () => {
  wallClock = Date.UTC(2026, 2, 6)
  uptime = 1_000_000
  vi.spyOn(performance, 'now').mockImplementation(() => uptime)
  ;({ device } = await startLanServer({ now: () => wallClock }))
})

const wrong = (attempts_left: number) => ({ error: 'wrong_pin', attempts_left })
const locked = (retry_after: number) => ({ error: 'locked', retry_after })

async function guess(times: number, guest = device()): Promise<object[]> {
  const bodies = []
  for (let time = 0; time < times; time++) bodies.push((await guest.signIn(time % 2 ? 'waiter' : 'shop', '0')).body)
  return bodies
}

it('locks an address for a minute at its fifth wrong PIN of any role, also against the right one', async () => {
  expect(await guess(3)).toEqual([wrong(4), wrong(3), wrong(2)])
  await guess(1, device(2))
  expect(await guess(2)).toEqual([wrong(1), locked(60)])
  uptime += 10_000
  expect(await device().signIn()).toMatchObject({ status: 429, headers: { 'retry-after': '50' }, body: locked(50) })
  expect((await device(2).signIn()).status).toBe(200)
  uptime += 49_999
  expect(await guess(1)).toEqual([locked(1)])
  uptime += 1
  // Somebody corrects the date at the desk.
  wallClock -= 24 * 3_600_000
  expect(await guess(1)).toEqual([wrong(4)])
})

it('gives the attempts back after the right PIN, and a minute after the first wrong one', async () => {
  await guess(3)
  await device().signIn()
  expect(await guess(1)).toEqual([wrong(4)])
  uptime += 60_000
  expect(await guess(1)).toEqual([wrong(3)])
  uptime += 1
  expect(await guess(1)).toEqual([wrong(4)])
})

it('locks everybody at the twentieth wrong PIN of all addresses, whoever signed in between', async () => {
  const display = device(50)
  for (let number = 1; number < 20; number++) await guess(1, device(number))
  await display.signIn()
  expect(await guess(1, device(20))).toEqual([locked(60)])
  expect((await device(21).signIn()).body).toEqual(locked(60))
  expect((await display.get('/api/orders')).status).toBe(200)
  uptime += 60_000
  expect(await guess(1, device(21))).toEqual([wrong(4)])
})

it('neither compares nor counts the PINs of logins that held back their bodies until the lock', async () => {
  const logins = []
  for (let number = 0; number < 60; number++) {
    const login = await rawConnection(device())
    const head = ['Host: till', 'Content-Type: application/json', 'Content-Length: 16', 'Expect: 100-continue']
    login.socket.write(`POST /api/login HTTP/1.1\r\n${head.join('\r\n')}\r\n\r\n`)
    await expect.poll(() => login.received, { interval: 1 }).toContain('100 Continue')
    logins.push(login)
  }
  const statuses = []
  for (const [number, login] of logins.entries()) {
    login.socket.write(JSON.stringify({ pin: number === 59 ? PINS.kitchen : '000000' }))
    await expect.poll(() => login.received, { interval: 1 }).toContain('}')
    statuses.push(Number(login.received.match(/HTTP\/1.1 ([24]\d\d)/)![1]))
  }
  expect(statuses).toEqual([...Array(4).fill(401), ...Array(56).fill(429)])
  expect((await device(2).signIn()).status).toBe(200)
})

it('keeps a session for twelve hours however it is used, or until it signs out', async () => {
  const [display, leaving] = [device(), device()]
  const { headers } = await display.signIn('kitchen', Number(PINS.kitchen))
  expect(headers['set-cookie']![0]).toMatch(/^kds=[0-9a-f]{64}; HttpOnly; SameSite=Strict; Path=\/; Max-Age=43200$/)

  await leaving.signIn()
  const cookie = leaving.cookie()
  const farewell = await leaving.post('/api/logout')
  expect(farewell.headers['set-cookie']).toEqual(['kds=; HttpOnly; SameSite=Strict; Path=/; Max-Age=0'])
  expect((await leaving.send('GET', '/api/orders', undefined, { cookie })).status).toBe(401)

  wallClock += 12 * 3_600_000 - 1
  expect((await display.get('/api/orders')).status).toBe(200)
  wallClock += 1
  expect((await display.get('/api/orders')).status).toBe(401)
})

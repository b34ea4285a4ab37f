/*
 * Plays clients that misbehave against a running server, over raw sockets where an HTTP client
 * would be too polite. The tests cover who loses a connection when all places are taken, when a
 * silent, malformed or pushy peer is cut off, and that none of the guest's faults tried here
 * reaches the error log.
 */
import { once } from 'node:events'
import { expect, it, vi } from 'vitest'
import { openStream, PINS, rawConnection, startLanServer } from '../../../testing/lanServer'
import { useRestaurant } from '../../../testing/restaurant'
import { log } from '../../../utils/logService'
import type { FeatureRoute } from './routes'

/** A guest on the shop's network, who keeps no rule of HTTP. */

useRestaurant()

const HOST = 'Host: till\r\n'
/**
 * Each header brings its own line end, so the last one here is the blank line that closes the
 * head.
 */
const get = (headers: string) => `GET /x HTTP/1.1\r\n${headers}\r\n`

it("makes room for a newcomer at the cost of whoever holds the most, but never of a display's stream", async () => {
  const { device } = await startLanServer()
  const guest = device(66)
  await guest.signIn()
  const stream = await openStream(guest)
  const bystander = await rawConnection(device(2))
  const silent: { isEnded: boolean }[] = []
  // With the stream, the bystander and the newcomer below, these 72 make 75 connections, 11 over
  // the limit of 64. So the silent ones numbered 0 to 10 have to go.
  for (let count = 0; count < 72; count++) silent.push(await rawConnection(guest))

  expect((await device(3).get('/api/strings')).status).toBe(200)
  await expect.poll(() => silent.map(({ isEnded }) => isEnded)).toEqual(silent.map((_, number) => number < 11))
  expect([stream.isEnded, bystander.isEnded]).toEqual([false, false])
})

it.each([
  ['says nothing for ten seconds', ''],
  ['speaks no HTTP', 'hello\r\n\r\n'],
])('lets go of a connection that %s, although its peer does not', async (_what, text) => {
  const { device } = await startLanServer()
  const connection = await rawConnection(device())
  connection.socket.write(text)
  // The silent peer is cut by the ten-second limit on headers, which is checked once a second,
  // hence the long timeout.
  await expect.poll(() => connection.received, { timeout: 20_000 }).toBe('HTTP/1.1 400 Bad Request\r\n\r\n')
  // A connection that is only half closed would take these for ever.
  await expect.poll(() => connection.socket.write('.') && connection.socket.writable).toBe(false)
})

it.each([HOST, '', `${HOST}Expect: x\r\n`])('ends a connection that waits for no answer: %j', async headers => {
  const handler = vi.fn<FeatureRoute['handler']>(({ sendJson }) => sendJson(200, {}))
  const { device } = await startLanServer({ extraRoutes: { publicRoutes: [{ method: 'GET', path: '/x', handler }] } })
  const connection = await rawConnection(device())
  // Five requests that each wait for their answer show that reusing a connection is allowed.
  for (let turn = 0; turn < 5; turn++) {
    connection.socket.write(get(HOST))
    await once(connection.socket, 'data')
  }
  connection.socket.write(get(headers).repeat(5000))
  await expect.poll(() => connection.isEnded).toBe(true)
  // The burst's first request finds the earlier answers finished and is handled, so the count
  // passes 5. The first one to find an answer unfinished ends the connection, far short of 5000.
  expect(handler.mock.calls.length).toBeGreaterThan(5)
  expect(handler.mock.calls.length).toBeLessThan(10)
})

it('ends a connection that sends a body in chunks, whatever it asks for', async () => {
  const connection = await rawConnection((await startLanServer()).device())
  connection.socket.write(`POST /x HTTP/1.1\r\n${HOST}Transfer-Encoding: chunked\r\n\r\n1\r\nx\r\n`)
  await expect.poll(() => connection.isEnded).toBe(true)
  // Empty, because the connection is cut before any route could answer, even with a 404.
  expect(connection.received).toBe('')
})

it('logs nothing that a guest can cause', async () => {
  const logged = vi.spyOn(log, 'error')
  const guest = (await startLanServer()).device()
  const brokenOff = await rawConnection(guest)
  // Announces 99 bytes but sends only a few. The expectation makes Node answer `100 Continue`, and
  // waiting for that shows the request has arrived before the reset.
  const head = 'Host: till\r\nContent-Type: application/json\r\nContent-Length: 99\r\nExpect: 100-continue'
  brokenOff.socket.write(`POST /api/login HTTP/1.1\r\n${head}\r\n\r\n{"pin":`)
  await once(brokenOff.socket, 'data')
  brokenOff.socket.resetAndDestroy()

  expect(await guest.get('//')).toMatchObject({ status: 400, body: { error: 'bad_request' } })
  // A PIN of the wrong type costs an attempt like any wrong one. Four of five are left, so the
  // login broken off above cost none.
  expect((await guest.signIn('kitchen', { toString: 1 })).body).toEqual({ error: 'wrong_pin', attempts_left: 4 })
  // The right PIN inside a list is still wrong: it isn't turned into a string.
  expect((await guest.signIn('kitchen', [PINS.kitchen])).body).toEqual({ error: 'wrong_pin', attempts_left: 3 })
  expect(logged).not.toHaveBeenCalled()
})

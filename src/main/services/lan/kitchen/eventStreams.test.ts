/*
 * Checks the event streams over real connections: what is sent and when, how many streams may be
 * open, and how they end. The ticket reader is wrapped in a spy, which lets the tests count the
 * server's checks, make one fail or feed it invented tickets. The check interval decides what a
 * test proves: a few milliseconds for the regular check, ten minutes to rule it out.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { expect, it, vi } from 'vitest'
import { openStream, startLanServer } from '../../../testing/lanServer'
import { lines, tabWith, useRestaurant } from '../../../testing/restaurant'
import { log } from '../../../utils/logService'
import * as kitchenService from '../kitchenService'
import type { KitchenServerOptions } from '../server/instance'

useRestaurant()

async function kitchen(options: Partial<KitchenServerOptions> = {}) {
  const listKitchenOrders = vi.fn(kitchenService.listKitchenOrders)
  const lan = await startLanServer({ service: { ...kitchenService, listKitchenOrders }, ...options })
  const display = async (number = 1) => {
    const device = lan.device(number)
    await device.signIn()
    return device
  }
  // Resolves after more than three further reads. An event that was wrongly due would have been
  // sent by then, which makes "nothing came" a fair result.
  const threeMoreChecks = () => {
    const before = listKitchenOrders.mock.calls.length
    return expect.poll(() => listKitchenOrders.mock.calls.length).toBeGreaterThan(before + 3)
  }
  return { ...lan, display, listKitchenOrders, threeMoreChecks }
}

it("sends the list once, then only the desk's changes, and reads nothing while no display listens", async () => {
  let now = Date.now()
  const { display, listKitchenOrders, threeMoreChecks } = await kitchen({ pollMs: 5, now: () => now })
  await wait(30)
  expect(listKitchenOrders).not.toHaveBeenCalled()

  const stream = await openStream(await display())
  await threeMoreChecks()
  expect(stream.received).toMatch(/no-cache, no-transform.*text\/event-stream.*retry: 3000\n\n/s)
  expect(stream.events()).toEqual([{ orders: [], server_time: new Date(now).toISOString() }])

  await lines.sendToKitchen((await tabWith('8', 100)).id)
  await expect.poll(stream.events).toHaveLength(2)
  // A minute later the tickets' age differs, but age alone is no change, so no third event may
  // follow.
  now += 60_000
  await threeMoreChecks()
  expect(stream.events()).toMatchObject([{}, { orders: [{ table_no: '8' }] }])
})

it('sends a status change to every display at once', async () => {
  // The next regular check is ten minutes off, so the second event can come only from the status
  // change itself.
  const { display } = await kitchen({ pollMs: 600_000 })
  await lines.sendToKitchen((await tabWith('8', 100)).id)
  const cook = await display(2)
  const streams = [await openStream(cook), await openStream(await display(3))]
  await cook.post('/api/items/1/status', { status: 'ready' })
  for (const stream of streams) {
    await expect.poll(() => stream.events().map(event => event.orders[0]!.all_ready)).toEqual([false, true])
  }
})

it('goes on after the tickets could not be read', async () => {
  const logged = vi.spyOn(log, 'error').mockReturnValue()
  const { display, listKitchenOrders } = await kitchen({ pollMs: 5 })
  // Fails just the read made on opening. The stream stays open, and the next check delivers the
  // list.
  listKitchenOrders.mockImplementationOnce(() => {
    throw new Error('disk')
  })
  const stream = await openStream(await display())
  await expect.poll(stream.events).toHaveLength(1)
  expect(logged.mock.calls).toEqual([['[kitchen] ilk olay gönderilemedi:', new Error('disk')]])
})

it('allows three streams to an address and fifty in all', async () => {
  const { display, server } = await kitchen()
  const first = await display(1)
  const { socket } = await openStream(first)
  for (let more = 0; more < 2; more++) await openStream(first)
  expect(await first.get('/events')).toMatchObject({ status: 503, body: { error: 'too_many_streams' } })
  // Three streams from the first address and 47 from devices 2 to 48 make fifty.
  for (let number = 2; number <= 48; number++) await openStream(await display(number))
  // The first address is at its own limit too, but the total is checked first and names the
  // refusal.
  expect(await first.get('/events')).toMatchObject({ status: 503, body: { error: 'too_many_clients' } })
  expect(server.getStatus().clients).toBe(48)

  socket.destroy()
  // The place becomes free when the server sees the connection close, which takes a moment, hence
  // the polling.
  await expect.poll(async () => (await openStream(first)).received).toContain('200 OK')
})

it('ends the stream of a display that signed out, and no other', async () => {
  const { display } = await kitchen({ heartbeatMs: 5 })
  const leaving = await display(2)
  const [ended, staying] = [await openStream(leaving), await openStream(await display(3))]
  await leaving.post('/api/logout')
  // A chunk of length zero closes a chunked reply, so the stream was ended properly and not cut
  // off.
  await expect.poll(() => ended.received).toMatch(/\r\n0\r\n\r\n$/)
  // Emptied so that the ping found next must have come after the other stream ended.
  staying.received = ''
  await expect.poll(() => staying.received).toContain(': ping\n\n')
})

it('drops a display that reads nothing instead of piling its events up', async () => {
  let now = 0
  const { display, server, listKitchenOrders } = await kitchen({ pollMs: 1, now: () => now })
  await lines.sendToKitchen((await tabWith('8', 100)).id)
  const [ticket] = kitchenService.listKitchenOrders()
  const { socket } = await openStream(await display())
  socket.pause()
  now += 60_000
  expect(server.getStatus().clients).toBe(1)

  let version = 0
  // At most 50 MB, of which the system's own buffers take a few.
  listKitchenOrders.mockImplementation(() => [{ ...ticket!, notes: 'x'.repeat(250_000 + Math.min(version++, 200)) }])
  await expect.poll(() => server.getStatus().clients).toBe(0)
})

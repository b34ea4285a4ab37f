/*
 * Sends a fixed mix of requests from twelve phones, two tills and a kitchen display for a minute,
 * and prints how long the answers took, how the desk fared meanwhile and how much memory the core
 * used. `trafficOf` signs the devices in and returns a function that turns a request's number into
 * a request, so the mix is the same in each run. The main loop only keeps the clock and collects
 * promises; they are awaited after the last request has set out.
 */
import assert from 'node:assert/strict'
import { randomUUID } from 'node:crypto'
import { Agent } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { type Device, deviceAt, type Reply } from '../../../../src/main/testing/lanDevice'
import type { RoleName } from '../../../../src/shared/api/lan/protocol'
import { COMPANY } from '../../baseCompany'
import type { Stopwatch } from '../../stopwatch'

const REQUESTS = 6000
const EVERY_MS = 10
const PHONES = 12
const TILLS = 2
const FIRST_ADDRESS = 10

type Request = () => Promise<Reply>

/** A minute of 100 requests a second, a fifth of them writes. They set out by the clock, answered or not. */
export async function measureRushHour(bench: Stopwatch, port: number, barcode: string): Promise<void> {
  // A browser keeps a few connections. With a new one for each request, a core that is held up for some seconds finds
  // the system's queue of waiting connections overflown, and these are reset.
  const agent = new Agent({ keepAlive: true, maxSockets: 3, scheduling: 'fifo' })
  const requestAt = await trafficOf(bench, address => deviceAt(port, address, agent), barcode)
  const answers: Promise<{ ms: number; failure: string | null }>[] = []
  const deskTimes: Promise<number>[] = []
  const memory = [await bench.coreMegabytes()]
  // This answer is dropped; the one that is printed is asked for after the last request.
  await bench.longestPause()
  const start = performance.now()
  for (let number = 0; number < REQUESTS; number++) {
    // Request 250 is due 2,500 ms after the start, whatever happened to those before it. If the
    // loop falls behind, the wait drops to 0 until it has caught up.
    await wait(Math.max(0, start + number * EVERY_MS - performance.now()))
    const sentAt = performance.now()
    // `failureOf` turns a rejection into text, so one lost request does not end the run, and its
    // time still counts.
    answers.push(failureOf(requestAt(number)).then(failure => ({ failure, ms: performance.now() - sentAt })))
    if (number % 50 === 0) deskTimes.push(bench.send(['restoran.tabs.list']))
    // Six readings, after each 1,000 requests, besides the one from before the start.
    if (number % 1000 === 999) memory.push(await bench.coreMegabytes())
  }
  const results = await Promise.all(answers)
  agent.destroy()
  // Comparing with an empty list shows the failures themselves when there are any.
  assert.deepEqual(
    results.filter(({ failure }) => failure),
    [],
  )
  const times = results.map(({ ms }) => ms).sort((a, b) => a - b)
  bench.print('rush hour: half of the requests within', { ms: times[REQUESTS / 2]! })
  // Index 5,700 of the 6,000 sorted times.
  bench.print('rush hour: 95 % within', { ms: times[REQUESTS * 0.95]! })
  bench.print("rush hour: the desk's grid, at the slowest", {
    ms: Math.max(...(await Promise.all(deskTimes))),
    heldMs: await bench.longestPause(),
  })
  console.log(`rush hour: MB in use, every 10 s: ${memory.map(({ kept }) => kept.toFixed(1)).join(', ')}`)
  console.log(`rush hour: MB of the whole core:  ${memory.map(({ whole }) => whole.toFixed(0)).join(', ')}`)
}

function failureOf(request: Request): Promise<string | null> {
  return request().then(({ status, body }) => (status < 300 ? null : `${status} ${body.error}`), String)
}

async function trafficOf(
  bench: Stopwatch,
  newDevice: (address: number) => Device,
  barcode: string,
): Promise<(number: number) => Request> {
  // One counter for all roles, so each device has its own address: phones 10 to 21, tills 22 and
  // 23, the display 24.
  let address = FIRST_ADDRESS
  const signIn = (role: RoleName, count: number) =>
    Promise.all(
      Array.from({ length: count }, async () => {
        const device = newDevice(address++)
        await device.signIn(role)
        return device
      }),
    )
  const [phones, tills, [display]] = [
    await signIn('waiter', PHONES),
    await signIn('shop', TILLS),
    await signIn('kitchen', 1),
  ]
  const tabIds = bench.idsOf("SELECT id FROM open_tabs WHERE status = 'open' AND is_deleted = 0")
  const dishIds = bench.idsOf('SELECT id FROM menu_items WHERE is_active = 1')
  // Each write carries a new `request_id`, so none repeats another's.
  const write = (device: Device, path: string, body = {}) => device.post(path, { ...body, request_id: randomUUID() })
  const inTurn = <Item>(items: Item[], turn: number) => items[turn % items.length]!
  const tabPath = (turn: number) => `/api/waiter/tabs/${inTurn(tabIds, turn)}`

  // A send that overtook its lines would find nothing to send.
  const lastWrites = new Map<string, Promise<Reply>>()
  // Chains the writes to one tab, while other tabs go on side by side. `then(next, next)` carries
  // on after a failed write too, so one failure does not block the tab.
  function writeToTab(phone: Device, tab: string, action: string, body?: object): Promise<Reply> {
    const next = () => write(phone, `${tab}/${action}`, body)
    const reply = lastWrites.get(tab)?.then(next, next) ?? next()
    lastWrites.set(tab, reply)
    return reply
  }

  // Twenty requests make a round, and `quarters` holds its twenty places. Four of them write: two
  // adds, one `send` and one sale. Request 210 is place 10 of round 10, a send.
  return number => {
    const round = Math.floor(number / 20)
    const [phone, till] = [inTurn(phones, number), inTurn(tills, round)]
    const add = () =>
      writeToTab(phone, tabPath(round), 'items', { menu_item_id: inTurn(dishIds, number), quantity_milliunit: 1000 })
    // In the first ten rounds there is nothing to send yet, so they add a dish instead. From then
    // on a round sends the tab that was filled ten rounds before: round 10 sends the tab of round
    // 0.
    const send = round < 10 ? add : () => writeToTab(phone, tabPath(round - 10), 'send')
    const items = [1, 2, 3].map(line => ({ product_id: 1 + ((number + line) % COMPANY.products), quantity: line }))
    const sell = () => write(till, '/api/shop/sales', { items, payment_type: 'cash' })
    const tables = () => phone.get('/api/waiter/tables')
    const tab = () => phone.get(tabPath(number))
    const scan = () => till.get(`/api/shop/barcode/${barcode}`)
    const info = () => till.get('/api/shop/info')
    const products = () => till.get('/api/shop/products')
    const tickets = () => display!.get('/api/orders')
    const quarters = [
      [add, tables, tab, scan, tab],
      [add, tables, tab, scan, tickets],
      [send, tables, tab, scan, tab],
      [sell, info, products, tables, tab],
    ]
    return inTurn(quarters.flat(), number)
  }
}

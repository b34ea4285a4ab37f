import assert from 'node:assert/strict'
import { randomUUID } from 'node:crypto'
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

/** A minute of 100 requests a second, a fifth of them writes. None waits for the answer to the one before. */
export async function measureRushHour(bench: Stopwatch, port: number, barcode: string): Promise<void> {
  const requestAt = await trafficOf(bench, port, barcode)
  const answers: Promise<{ ms: number; status: number }>[] = []
  const deskTimes: Promise<number>[] = []
  const memory: number[] = []
  await bench.longestPause()
  const start = performance.now()
  for (let number = 0; number < REQUESTS; number++) {
    await wait(Math.max(0, start + number * EVERY_MS - performance.now()))
    const sentAt = performance.now()
    answers.push(requestAt(number)().then(({ status }) => ({ status, ms: performance.now() - sentAt })))
    if (number % 50 === 0) deskTimes.push(bench.send(['restoran.tabs.list']))
    if (number % 1000 === 999) memory.push(await bench.coreMegabytes())
  }
  const results = await Promise.all(answers)
  assert.deepEqual(
    results.filter(({ status }) => status >= 300),
    [],
  )
  const times = results.map(({ ms }) => ms).sort((a, b) => a - b)
  bench.print('rush hour: half of the requests within', { ms: times[REQUESTS / 2]! })
  bench.print('rush hour: 95 % within', { ms: times[REQUESTS * 0.95]! })
  bench.print("rush hour: the desk's grid, at the slowest", {
    ms: Math.max(...(await Promise.all(deskTimes))),
    heldMs: await bench.longestPause(),
  })
  console.log(`rush hour: the core's MB every 10 s: ${memory.map(Math.round).join(', ')}`)
}

async function trafficOf(bench: Stopwatch, port: number, barcode: string): Promise<(number: number) => Request> {
  let address = FIRST_ADDRESS
  const signIn = (role: RoleName, count: number) =>
    Promise.all(
      Array.from({ length: count }, async () => {
        const device = deviceAt(port, address++)
        await device.signIn(role)
        return device
      }),
    )
  const [phones, tills, [display]] = [
    await signIn('waiter', PHONES),
    await signIn('shop', TILLS),
    await signIn('kitchen', 1),
  ]
  const idsOf = (sql: string) => bench.sql.prepare(sql).pluck().all() as number[]
  const tabIds = idsOf("SELECT id FROM open_tabs WHERE status = 'open' AND is_deleted = 0")
  const dishIds = idsOf('SELECT id FROM menu_items WHERE is_active = 1')
  const write = (device: Device, path: string, body = {}) => device.post(path, { ...body, request_id: randomUUID() })
  const inTurn = <Item>(items: Item[], turn: number) => items[turn % items.length]!

  return number => {
    const round = Math.floor(number / 20)
    const [phone, till] = [inTurn(phones, number), inTurn(tills, round)]
    const tabPath = (turn: number) => `/api/waiter/tabs/${inTurn(tabIds, turn)}`
    const add = () =>
      write(phone, `${tabPath(round)}/items`, { menu_item_id: inTurn(dishIds, number), quantity_milliunit: 1000 })
    // Several rounds after its lines, so that it never overtakes them.
    const send = round < 10 ? add : () => write(phone, `${tabPath(round - 10)}/send`)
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

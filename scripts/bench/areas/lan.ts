/*
 * Starts the server for devices on a free port and measures the kitchen, then the waiters and the
 * till, and stops it again. A device or a display reports its own milliseconds, so each time
 * covers the whole way from the request to the answer or the event. The kitchen's steps share
 * three displays, and the fifty are opened only after these are closed.
 */
import { type Device, deviceAt, freePort, PINS } from '../../../src/main/testing/lanDevice'
import type { KitchenOrders } from '../../../src/shared/api/lan/kitchen'
import type { BenchArea } from '../area'
import type { Stopwatch } from '../stopwatch'
import { LONG_DESK_WORK, slowestDuring } from './lan/deskWork'
import { type Displays, openDisplays } from './lan/displays'
import { measureService } from './lan/service'

/**
 * CROSS JOIN keeps SQLite going from the open tabs to their lines, not through all the lines of
 * ten years.
 */
const SENT_LINES = `
  SELECT line.*, tab.table_no, product.name
  FROM open_tabs tab CROSS JOIN open_tab_items line ON line.open_tab_id = tab.id
    JOIN products product ON product.id = line.product_id
  WHERE tab.status = 'open' AND tab.is_deleted = 0 AND line.sent_at IS NOT NULL ORDER BY line.sent_at, line.id`

export default {
  needs: ['trade', 'restoran'],

  async measure(bench) {
    const port = await freePort()
    // The port and the PIN are set before the start, and `cook` signs in only once the server
    // runs.
    await bench.send(['lan.kitchen.setSettings', { port, pin: PINS.kitchen }])
    await bench.send(['lan.start'])
    await measureKitchen(bench, port)
    await measureService(bench, port)
    await bench.send(['lan.stop'])
  },
} satisfies BenchArea

async function measureKitchen(bench: Stopwatch, port: number): Promise<void> {
  const cook = deviceAt(port)
  await cook.signIn()
  const fetchTickets = async () => {
    const start = performance.now()
    await cook.get('/api/orders')
    return performance.now() - start
  }
  const sentLines = bench.sql.prepare(SENT_LINES)
  await bench.measure('the tickets of 60 tabs, on a device', fetchTickets, () => sentLines.all(), 15)

  const changeStatus = await statusChanger(cook)
  const displays = await openDisplays(port, 3)
  await bench.measure('a status change, on 3 displays', () => changeStatus(displays))
  await measureSending(bench, displays)
  // One round for each kind of desk work, since a round already repeats the change until that work
  // is done.
  for (const [what, call] of LONG_DESK_WORK) {
    await bench.measure(
      `a change during ${what}`,
      () => slowestDuring(bench, call, () => changeStatus(displays)),
      undefined,
      1,
    )
  }
  displays.close()

  const crowd = await openDisplays(port, 50)
  await bench.measure('a status change, on 50 displays', () => changeStatus(crowd))
  crowd.close()
}

/** Sets one line to "preparing" and back, again and again. */
async function statusChanger(cook: Device): Promise<(displays: Displays) => Promise<number>> {
  // Needs at least one ticket with a line. The item is kept between calls, as it holds the status
  // that was set last.
  const { orders }: KitchenOrders = (await cook.get('/api/orders')).body
  const item = orders[0]!.items[0]!
  return displays => {
    item.status = item.status === 'pending' ? 'preparing' : 'pending'
    // The time of the change is not known beforehand, so `status_at` is left out, and the closing
    // brace is cut off so that it may follow. `{"id":7,"status":"preparing"}` becomes
    // `{"id":7,"status":"preparing"`. This matches only while `status_at` comes after the other
    // fields.
    const upToStatus = JSON.stringify({ ...item, status_at: undefined }).slice(0, -1)
    return displays.timeUntilAllShow(upToStatus, () =>
      cook.post(`/api/items/${item.id}/status`, { status: item.status }),
    )
  }
}

/** Each round follows the check that found the one before, so it waits as long as a send ever does. */
async function measureSending(bench: Stopwatch, displays: Displays): Promise<void> {
  const menu_item_id = bench.sql.prepare('SELECT MIN(id) FROM menu_items').pluck().get()
  const tabId = await bench.ui.evaluate(async () => (await window.api.restoran.tabs.open({ table_no: 'Bench' })).id)
  const times = []
  for (let round = 0; round < 3; round++) {
    // The note differs in each round, so an event from an earlier send cannot pass for this one.
    const item_note = `Round ${round}`
    await bench.send(['restoran.lines.add', tabId, { menu_item_id, quantity_milliunit: 1_000, item_note }])
    times.push(await displays.timeUntilAllShow(item_note, () => bench.send(['restoran.lines.sendToKitchen', tabId])))
  }
  // The bench's own tab does not stay open for the steps that follow.
  await bench.send(['restoran.tabs.cancel', tabId])
  bench.print('a send at the desk, at the slowest', { ms: Math.max(...times) })
}

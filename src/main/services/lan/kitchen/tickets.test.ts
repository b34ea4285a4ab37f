/*
 * Checks how lines in the database become kitchen tickets and how their status is changed. The
 * first tests call the ticket reader directly with a time of their own and write the sending times
 * into the rows, so ages and limits are exact. The last one goes through the server, since it also
 * checks the HTTP status and error code of each refusal. Line ids count from 1 in the order the
 * lines are added, and the tests rely on that.
 */
import { expect, it } from 'vitest'
import { rows } from '../../../testing/checks'
import { startLanServer } from '../../../testing/lanServer'
import { lines, payments, payUnits, tabs, tabWith, useRestaurant } from '../../../testing/restaurant'
import { updateLine } from '../../restoran/tabs/tabRows'
import { listKitchenOrders, ordersSignature } from '../kitchenService'

useRestaurant()

const NOON = Date.parse('2026-03-01T12:00:00.000Z')
const at = (msAfterNoon: number) => new Date(NOON + msAfterNoon).toISOString()
const statuses = () => rows('SELECT kitchen_status FROM open_tab_items ORDER BY id').flat()

it('makes one ticket of each send, oldest first, and leaves out what is unsent', async () => {
  const tab = await tabWith('8', { name: 'Soup', price_kurus: 100, units: 1.5 }, 100, 100, 100)
  await tabs.setInfo(tab.id, { guest_count: 4, notes: 'Birthday' })
  // Sent five seconds after the reading time, as when a clock was set back: the age is 0, not
  // negative.
  updateLine(1, { sent_at: at(5000), item_note: 'No salt' })
  // 61.9 seconds are cut to 61, 250 thousandths become "0.25", and an empty note becomes null.
  updateLine(2, { sent_at: at(-61_900), quantity_milliunit: 250, item_note: '' })
  updateLine(3, { sent_at: at(-61_900), kitchen_status: 'ready', kitchen_status_at: at(-1) })

  const ofTab = { tab_id: tab.id, table_no: '8', guest_count: 4, notes: 'Birthday', all_ready: false }
  const line = { name: 'Dish', unit: 'adet', note: null, status: 'pending', status_at: null }
  expect(listKitchenOrders({ now: NOON })).toEqual([
    {
      ...ofTab,
      key: `${tab.id}|${at(-61_900)}`,
      sent_at: at(-61_900),
      age_seconds: 61,
      items: [
        { ...line, id: 2, quantity: '0.25' },
        { ...line, id: 3, quantity: '1', status: 'ready', status_at: at(-1) },
      ],
    },
    {
      ...ofTab,
      key: `${tab.id}|${at(5000)}`,
      sent_at: at(5000),
      age_seconds: 0,
      items: [{ ...line, id: 1, name: 'Soup', quantity: '1.5', note: 'No salt' }],
    },
  ])
})

it('keeps a ready line for ten minutes, and takes only that for a change, not the ageing', async () => {
  await tabWith('1', 100, 100)
  updateLine(1, { sent_at: at(0), kitchen_status: 'ready', kitchen_status_at: at(0) })
  updateLine(2, { sent_at: at(0), kitchen_status: 'ready', kitchen_status_at: at(60_000) })
  const after = (ms: number) => listKitchenOrders({ now: NOON + ms })

  expect(ordersSignature(after(600_000))).toBe(ordersSignature(after(0)))
  expect(ordersSignature(after(600_001))).not.toBe(ordersSignature(after(0)))
  expect(after(600_001)).toMatchObject([{ all_ready: true, items: [{ id: 2 }] }])
  expect(after(660_001)).toEqual([])
})

it('shows paid lines until their tab closes, and deleted ones no longer', async () => {
  const tab = await tabWith('1', { price_kurus: 100, units: 3 }, 100)
  await lines.sendToKitchen(tab.id)
  await lines.remove(2, 'Changed their mind')
  await payUnits(tab.id, 1, 1)
  // Paying one of three units splits the line into 2 and 1, and the kitchen goes on seeing both
  // parts.
  expect(listKitchenOrders()).toMatchObject([{ items: [{ quantity: '2' }, { quantity: '1' }] }])
  await payments.closeTab(tab.id, { payment_type: 'cash' })
  expect(listKitchenOrders()).toEqual([])
})

it('sets the status of all listed lines or of none', async () => {
  const [sent, closed, unsent, deleted] = [1, 3, 4, 5]
  await lines.sendToKitchen((await tabWith('1', 100, 100)).id)
  const closedTab = await tabWith('2', 100)
  await lines.sendToKitchen(closedTab.id)
  await payments.closeTab(closedTab.id, { payment_type: 'cash' })
  await tabWith('3', 100, 100)
  await lines.remove(deleted)
  const display = (await startLanServer()).device()
  await display.signIn()

  // The status is checked before the ids, so null with a wrong status gives 400. In the last three
  // rows one bad line refuses the good one beside it.
  const refusals: [unknown, unknown, number, string][] = [
    [null, 'READY', 400, 'KITCHEN_STATUS_INVALID'],
    [sent, 'ready', 404, 'KITCHEN_ITEM_NOT_FOUND'],
    [[], 'ready', 404, 'KITCHEN_ITEM_NOT_FOUND'],
    [Array(501).fill(sent), 'ready', 404, 'KITCHEN_ITEM_NOT_FOUND'],
    [[unsent, 0], 'ready', 404, 'KITCHEN_ITEM_NOT_FOUND'],
    [[true], 'ready', 404, 'KITCHEN_ITEM_NOT_FOUND'],
    [[{ toString: 1 }], 'ready', 404, 'KITCHEN_ITEM_NOT_FOUND'],
    [[sent, deleted], 'ready', 404, 'KITCHEN_ITEM_NOT_FOUND'],
    [[sent, unsent], 'ready', 409, 'KITCHEN_ITEM_NOT_SENT'],
    [[sent, closed], 'ready', 409, 'KITCHEN_TAB_CLOSED'],
  ]
  for (const [item_ids, status, httpStatus, error] of refusals) {
    const reply = await display.post('/api/items/status', { item_ids, status })
    expect([reply.status, reply.body], JSON.stringify(item_ids)).toEqual([httpStatus, { error }])
  }
  // The removed line and the one on the closed tab still have their rows, so five values come
  // back, none of them changed.
  expect(statuses()).toEqual([null, null, null, null, null])

  // An id may come as text, and the answer keeps the order asked for: 2, then 1. Both lines get
  // the same time.
  const { body } = await display.post('/api/items/status', { item_ids: ['2', 1], status: 'ready' })
  const update = { status: 'ready', status_at: rows('SELECT kitchen_status_at FROM open_tab_items')[0]![0] }
  expect(body).toEqual({ updated: [2, 1].map(id => ({ id, ...update })) })
  // Going back stores "pending" and not null, the value of a line that was never touched.
  expect((await display.post('/api/items/2/status', { status: 'pending' })).body).toMatchObject({ id: 2 })
  expect(statuses()).toEqual(['ready', 'pending', null, null, null])
})

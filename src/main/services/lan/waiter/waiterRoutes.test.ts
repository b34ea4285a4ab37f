import { beforeEach, expect, it, vi } from 'vitest'
import { desktop } from '../../../../desktop'
import { setLanguage, t } from '../../../i18n'
import { rows } from '../../../testing/checks'
import { type Device, openStream, startLanServer } from '../../../testing/lanServer'
import { networkPrinter } from '../../../testing/networkPrinter'
import { deposit, lines, menu, page, payUnits, tables, tabs, tabWith, useRestaurant } from '../../../testing/restaurant'
import { log } from '../../../utils/logService'
import { keptWrites } from '../../../wholeBooks/disk'
import { CODES_OF_TEXTS, translateError } from './refusals'

useRestaurant()

let phone: Device
let display: Device
/**
 * Answers the body alone, whereas `post` keeps the status beside it, since refusals are checked by
 * both.
 */
const get = async (path: string) => (await phone.get(`/api/waiter${path}`)).body
const post = (path: string, body?: object) => phone.post(`/api/waiter${path}`, body)

// The poll interval is ten minutes, far longer than a test, so that the events on a stream come
// from the requests and not from a timer.
beforeEach(async () => {
  const { device } = await startLanServer({ pollMs: 600_000 })
  phone = device(1)
  display = device(2)
  await Promise.all([phone.signIn('waiter'), display.signIn()])
})

it('takes an order at the price of the menu, whatever else the request names', async () => {
  await tables.create('Bahçe İ')
  const soup = await menu.items.create({ name: 'Soup', price_kurus: 95_00 })
  const other = await menu.items.create({ name: 'Other', price_kurus: 1 })
  // Outer spaces and case don't count when the table is looked up, and the tab takes the spelling
  // of the defined table.
  expect(await post('/tabs', { table_no: ' BAHÇE i ' })).toMatchObject({
    status: 201,
    body: { tab: { table_no: 'Bahçe İ' } },
  })
  // Another product, a price of 1, a discount of 5 and another tab's id: none of it may reach the
  // line. The rows read at the end show the soup's product and a discount of 0.
  const forged = { product_id: other.product_id, unit_price_kurus: 1, discount_kurus: 5, open_tab_id: 9 }
  const added = await post('/tabs/1/items', {
    ...forged,
    menu_item_id: `${soup.id}`,
    quantity_milliunit: 1500,
    item_note: ' hot ',
  })
  expect(added.status).toBe(201)
  // 95_00 for 1000 thousandths makes 142_50 for 1500. The note has lost its outer spaces.
  expect(added.body.tab.items).toEqual([
    {
      id: 1,
      name: 'Soup',
      quantity_milliunit: 1500,
      unit_price_kurus: 95_00,
      net_kurus: 142_50,
      item_note: 'hot',
      sent: false,
      kitchen_status: null,
      is_paid: false,
      is_comp: false,
      cancel_request: null,
    },
  ])
  // Leaving the note out clears it, as the `null` in the next answer shows. The id is too short
  // for the replay guard, but this route runs without the guard, so nothing refuses it.
  await post('/tabs/1/items/1/note', { request_id: '!' })
  expect((await post('/tabs/1/send')).body).toMatchObject({
    count: 1,
    print_requested: false,
    items: [{ name: 'Soup', quantity_milliunit: 1500, item_note: null }],
    tab: { unsent_count: 0, items: [{ kitchen_status: 'pending' }] },
  })
  // What was sent stays as it was: going from 1500 to 2500 keeps the sent line and puts the
  // missing 1000 on a new, unsent one.
  await post('/tabs/1/items/1/quantity', { quantity_milliunit: 2500 })
  expect(rows('SELECT product_id, quantity_milliunit, discount_kurus, sent_at NOT NULL FROM open_tab_items')).toEqual([
    [soup.product_id, 1500, 0, 1],
    [soup.product_id, 1000, 0, 0],
  ])
})

it('lists the defined tables, then the tabs that stand on none, and only the menu that is on offer', async () => {
  for (const name of ['b', 'a']) await tables.create(name)
  await tabWith('Bar')
  // `A` lands on the table `a`, while `Bar` matches no table and so comes last, although its tab
  // was opened first.
  await deposit((await tabWith('A', 50_00)).id, 20_00)
  const figures = { total_kurus: 50_00, remaining_kurus: 30_00, deposit_kurus: 20_00, item_count: 1, unsent_count: 1 }
  expect((await get('/tables')).tables).toEqual([
    { name: 'b', tab: null },
    { name: 'a', tab: { id: 2, ...figures, ready_count: 0 } },
    { name: 'Bar', tab: expect.objectContaining({ id: 1, unsent_count: 0 }) },
  ])
  // The only item of this category is switched off, so the category must vanish from the menu
  // along with it.
  const { id: category_id } = await menu.categories.create({ name: 'Winter' })
  await menu.items.update((await menu.items.create({ name: 'Salep', price_kurus: 1, category_id })).id, {
    is_active: false,
  })
  const { categories, items } = await get('/menu')
  expect([categories, items]).toEqual([[], [{ id: 1, category_id: null, name: 'Dish', price_kurus: 50_00 }]])
})

it('refuses with a code and writes nothing', async () => {
  await tables.create('1')
  // Line 1 is paid, 2 is sent, 3 waits for the cashier's decision, 4 is unsent and needed to cover the deposit.
  await tabWith('1', 10_00, 10_00, 10_00, { price_kurus: 10_00, units: 2 })
  await lines.sendToKitchen(1, [1, 2, 3])
  await payUnits(1, 1, 1)
  await post('/tabs/1/items/3/cancel-request', { reason: 'cold' })
  await deposit(1, 35_00)
  // This makes tab 2 a closed one, and the next call makes tab 3 an open one without lines. The
  // paths below count on these numbers.
  await tabs.cancel((await tabWith('closed')).id)
  await tabWith('empty')
  await menu.items.update(2, { is_active: false })
  const order = { menu_item_id: 1, quantity_milliunit: 1000 }
  const cases: [path: string, body: object, status: number, code: string][] = [
    ['', { table_no: '1', request_id: null }, 400, 'REQUEST_ID_INVALID'],
    ['', { table_no: 1 }, 400, 'TABLE_INVALID'],
    ['', { table_no: 'nowhere' }, 400, 'TABLE_INVALID'],
    ['', { table_no: '1' }, 409, 'TABLE_OCCUPIED'],
    ['/00/items', order, 400, 'BAD_REQUEST'],
    ['/1/items', { ...order, menu_item_id: true }, 400, 'BAD_REQUEST'],
    ['/1/items', { ...order, menu_item_id: [1] }, 400, 'BAD_REQUEST'],
    ['/1/items', { product_id: 1, quantity_milliunit: 1000 }, 400, 'BAD_REQUEST'],
    ['/1/items', { ...order, quantity_milliunit: '1000' }, 400, 'QUANTITY_INVALID'],
    ['/1/items', { ...order, quantity_milliunit: 99_001 }, 400, 'QUANTITY_INVALID'],
    ['/1/items', { ...order, quantity_milliunit: 1500.5 }, 400, 'QUANTITY_INVALID'],
    ['/1/items', { ...order, item_note: 'x'.repeat(201) }, 400, 'NOTE_INVALID'],
    ['/1/items', { ...order, item_note: 5 }, 400, 'NOTE_INVALID'],
    ['/1/items', { ...order, menu_item_id: 2 }, 404, 'MENU_ITEM_NOT_FOUND'],
    ['/9/items', order, 404, 'TAB_NOT_FOUND'],
    ['/2/items', order, 409, 'TAB_CLOSED'],
    ['/3/items/4/remove', {}, 404, 'ITEM_NOT_FOUND'],
    ['/1/items/1/note', {}, 409, 'ITEM_PAID'],
    ['/1/items/2/note', {}, 409, 'ITEM_SENT'],
    ['/1/items/2/remove', {}, 409, 'ITEM_SENT'],
    ['/1/items/2/quantity', order, 409, 'ITEM_SENT'],
    ['/1/items/2/quantity', { quantity_milliunit: 500 }, 409, 'ITEM_SENT'],
    ['/1/items/4/quantity', order, 409, 'EDIT_BELOW_PAYMENTS'],
    ['/1/items/4/remove', {}, 409, 'EDIT_BELOW_PAYMENTS'],
    ['/1/items/9/cancel-request', { reason: ' ' }, 400, 'CANCEL_REASON_INVALID'],
    ['/1/items/4/cancel-request', { reason: 'x' }, 409, 'ITEM_NOT_SENT'],
    ['/1/items/3/cancel-request', { reason: 'x' }, 409, 'CANCEL_PENDING'],
    ['/3/send', {}, 409, 'NOTHING_TO_SEND'],
    ['/1/release', {}, 409, 'TAB_NOT_EMPTY'],
    ['/2/release', {}, 409, 'TAB_CLOSED'],
  ]
  // Read after the setup, so that only refused requests lie between the two readings.
  const writes = keptWrites()
  for (const [path, body, status, code] of cases) {
    const answer = await post(`/tabs${path}`, body)
    // The path is compared with itself so that a failure shows which case it was.
    expect([path, answer.status, answer.body]).toEqual([path, status, { error: `WAITER_${code}` }])
  }
  // With the JSON around it, the note makes a body of 16,395 bytes, 11 above the limit of 16,384.
  expect((await post('/tabs/1/items/4/note', { note: 'x'.repeat(16_384) })).status).toBe(413)
  expect(keptWrites()).toBe(writes)
})

it.each(['en', 'tr'])('tells the refusals of the tabs apart by their texts in %s', language => {
  setLanguage(language)
  // A refusal is recognised by its text alone, so two keys with the same text in one language
  // would be given the same code.
  const texts = CODES_OF_TEXTS.map(([key]) => t(key))
  expect(new Set(texts).size).toBe(15)
  expect(texts.map(text => translateError(new Error(text)))).toMatchObject(CODES_OF_TEXTS.map(([, code]) => ({ code })))
})

it('tells the kitchen and prints once for a send that arrives twice, and a note stays text on the slip', async () => {
  const { jobs: slips, settings } = await networkPrinter()
  await page.restoran.printing.kitchenPrinter.set({ ...settings, auto_print: true })
  const openDrawer = '\x1bp\x00\x19\x19'
  await tabWith('1', 100)
  await post('/tabs/1/items/1/note', { note: `no${openDrawer}salt\x10\x14\x01` })
  const stream = await openStream(display)

  // Both requests carry one id. Whichever runs first has its answer stored before the other is
  // looked up, so the other gets that answer without sending again.
  const [first, second] = await Promise.all([1, 2].map(() => post('/tabs/1/send', { request_id: 'sent-twice' })))
  expect(first!.body).toMatchObject({ count: 1, print_requested: true })
  expect(second!.body).toEqual(first!.body)
  // A test slip follows as the second job. Waiting for two jobs gives a doubled order slip the
  // chance to show up in the count of orders.
  await page.restoran.printing.kitchenPrinter.test()
  await expect.poll(() => slips.length).toBe(2)
  // Latin-1 turns each byte into one character, so raw control bytes can be searched for as text.
  const orders = slips.map(slip => slip.toString('latin1')).filter(slip => slip.includes('salt'))
  expect(orders).toHaveLength(1)
  for (const command of ['\x1bp', '\x10\x14']) expect(orders[0]).not.toContain(command)
  // One event without orders when the stream opens, one with the order after the send. The
  // replayed request doesn't reach `notifyChange`, so there is no third.
  expect(stream.events().map(event => event.orders.length)).toEqual([0, 1])
})

it('keeps a send whose slip fails, and logs that', async () => {
  const logged = vi.spyOn(log, 'error').mockImplementation(() => {})
  // Only `auto_print` is set, without the settings of a printer, so a slip is asked for and then
  // fails.
  await page.restoran.printing.kitchenPrinter.set({ auto_print: true })
  await tabWith('1', 100)
  expect((await post('/tabs/1/send')).body).toMatchObject({ print_requested: true, tab: { unsent_count: 0 } })
  // The failure may be logged after the answer has gone out, hence the polling.
  await expect.poll(() => logged.mock.calls).toEqual([['[waiter] mutfak fişi yazdırılamadı:', expect.any(Error)]])
})

it('answers no repeated request from the time before a reset', async () => {
  vi.spyOn(desktop.dialogs, 'showMessageBox').mockResolvedValue(1)
  await tables.create('1')
  const open = () => post('/tabs', { table_no: '1', request_id: 'opened-twice' })
  expect((await open()).status).toBe(201)
  // The reset changes the count at the head of the replay key, so the old answer is no longer
  // found under the same id. The request runs again and meets a database without table `1`.
  await page.backup.resetAllData()
  expect((await open()).body).toEqual({ error: 'WAITER_TABLE_INVALID' })
})

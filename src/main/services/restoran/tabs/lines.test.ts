import { expect, test } from 'vitest'
import { getDatabase } from '../../../database/db'
import { expectRefusal, rows } from '../../../testing/checks'
import { lines, menu, page, payUnits, quickNotes, tabs, tabWith, useRestaurant } from '../../../testing/restaurant'
import { setSetting } from '../../settings/settingsStore'
import { requestItemCancel } from '../masaService'

useRestaurant()

const ONE = { quantity_milliunit: 1_000 }

test("every addition is a line of its own, at the price of that moment: the menu's, else the product's", async () => {
  const cola = await page.stok.products.create({ name: 'Cola 33 cl', unit: 'adet', sale_price_kurus: 0 })
  const tab = await tabWith('1', { name: 'Cola', price_kurus: 40_00, stock_product_id: cola.id })
  await menu.items.update(1, { price_kurus: 45_00 })
  await lines.add(tab.id, { ...ONE, menu_item_id: 1, item_note: ' No ice ' })

  const { items } = await lines.add(tab.id, { ...ONE, product_id: cola.id, unit_price_kurus: 1 } as typeof ONE)

  expect(items.map(item => [item.product_name, item.product_id, item.unit_price_kurus, item.item_note])).toEqual([
    ['Cola', cola.id, 40_00, null],
    ['Cola', cola.id, 45_00, 'No ice'],
    ['Cola 33 cl', cola.id, 0, null],
  ])
})

test('what is not on offer is refused, and so is a barcode in the quantity field', async () => {
  const tab = await tabWith('1', 320_00, 10_00, 0)
  const unpriced = await page.stok.products.create({ name: 'Salt', unit: 'kg' })
  await menu.items.update(2, { is_active: false })
  const barcode = 8_690_000_000_012 * 1000
  for (const [order, key] of [
    [{ menu_item_id: 2 }, 'restoran.err_menu_item_not_found'],
    [{}, 'restoran.err_product_not_found'],
    [{ product_id: unpriced.id }, 'restoran.err_product_no_price'],
    [{ menu_item_id: 1, item_note: 'x'.repeat(201) }, 'restoran.err_note_too_long'],
    [{ menu_item_id: 3, quantity_milliunit: barcode }, 'restoran.err_quantity_invalid'],
  ] as const) {
    await expectRefusal(lines.add(tab.id, { ...ONE, ...order }), key, { name: 'Salt', max: 200 })
  }
  await expectRefusal(lines.setQuantity(3, barcode), 'restoran.err_quantity_invalid')
  await expectRefusal(lines.setQuantity(1, 1_000_000_000_000), 'restoran.err_quantity_invalid')
})

test('a line goes to the kitchen once, and not at all when it was paid or removed before', async () => {
  const tab = await tabWith('1', 10_00, 20_00, 30_00, 40_00, 50_00)
  await tabWith('2', 60_00)
  await payUnits(tab.id, 4, 1)
  await lines.remove(5)
  const sentIds = async (ids?: number[]) => (await lines.sendToKitchen(tab.id, ids)).items.map(item => item.id)

  expect(await sentIds([])).toEqual([])
  expect(await sentIds([2, 4, 5, 6])).toEqual([2])
  const unsent = await lines.listUnsent(tab.id)
  const ticket = await lines.sendToKitchen(tab.id)
  expect(ticket).toEqual({ ...unsent, sent_at: expect.any(String) })
  expect(rows('SELECT sent_at FROM open_tab_items WHERE id IN (1, 3)').flat()).toEqual([ticket.sent_at, ticket.sent_at])
  expect(await sentIds()).toEqual([])
})

test('a changed note warns only when the kitchen has the old one', async () => {
  const tab = await tabWith('1', 10_00)
  expect(await lines.setNote(1, 'Rare')).not.toHaveProperty('note_resend_warning')
  await lines.sendToKitchen(tab.id)
  expect(await lines.setNote(1, ' Rare ')).toEqual(await tabs.get(tab.id))
  expect(await lines.setNote(1, '')).toMatchObject({ note_resend_warning: true, items: [{ item_note: null }] })
})

test("a waiter's cancel request is for sent lines, one at a time, and the desk decides", async () => {
  const tab = await tabWith('1', 10_00)
  const request = async (reason: string) => requestItemCancel(1, reason)
  await expectRefusal(request('Cold'), 'restoran.err_cancel_request_unsent')
  await lines.sendToKitchen(tab.id)
  await expectRefusal(request(' '), 'restoran.err_cancel_reason_required')
  await expectRefusal(lines.resolveCancelRequest(1, true), 'restoran.err_cancel_request_none')
  await request('Cold')
  await expectRefusal(request('Cold'), 'restoran.err_cancel_request_pending')

  expect((await lines.resolveCancelRequest(1, false)).items).toMatchObject([{ cancel_request_status: 'rejected' }])
  expect((await request(' Burnt ')).items).toMatchObject([{ cancel_request_by: 'waiter', cancel_resolved_at: null }])
  expect((await lines.resolveCancelRequest(1, true)).items).toEqual([])
  expect(rows('SELECT cancel_request_status, delete_reason FROM open_tab_items')).toEqual([
    ['approved', 'Waiter request: Burnt'],
  ])
})

test('the grid counts only what still needs somebody', async () => {
  const tab = await tabWith('1', 10_00, 20_00, 30_00, { price_kurus: 3_33, units: 1.5 }, 50_00)
  await tabWith('2')
  await lines.sendToKitchen(tab.id, [1, 2, 3])
  getDatabase().exec("UPDATE open_tab_items SET kitchen_status = 'ready' WHERE id < 3")
  requestItemCancel(3, 'Cold')
  await payUnits(tab.id, 1, 1)
  await payUnits(tab.id, 5, 1)
  expect(await tabs.list()).toMatchObject([
    {
      item_count: 5,
      ready_count: 1,
      cancel_request_count: 1,
      unsent_count: 1,
      total_kurus: 115_00,
      remaining_kurus: 55_00,
    },
    { item_count: 0, ready_count: 0, cancel_request_count: 0, unsent_count: 0, total_kurus: 0, remaining_kurus: 0 },
  ])
})

test('quick notes are stored clean, and whatever is stored reads as a list', async () => {
  const many = Array.from({ length: 21 }, (_, index) => `Note ${index}`)
  await quickNotes.set([' No salt ', '', 'NO SALT', 'Rare'])
  expect(await quickNotes.get()).toEqual(['No salt', 'Rare'])
  await expectRefusal(quickNotes.set(many), 'restoran.quicknote_err_too_many', { max: 20 })
  await expectRefusal(quickNotes.set(['x'.repeat(31)]), 'restoran.quicknote_err_too_long', { max: 30 })
  await expectRefusal(quickNotes.set([7 as never]), 'restoran.quicknote_err_invalid')

  for (const [stored, labels] of [
    ['{"a":1}', []],
    ['["Rare"', []],
    [JSON.stringify([7, ' ', ...many]), many.slice(0, 20)],
  ] as const) {
    setSetting('restoran_quick_notes', stored)
    expect(await quickNotes.get()).toEqual(labels)
  }
})

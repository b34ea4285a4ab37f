import { expect, test } from 'vitest'
import type { TabInfo } from '../../../../shared/api/restoran'
import { expectRefusal, rows } from '../../../testing/checks'
import { deposit, lines, payments, payUnits, tables, tabs, tabWith, useRestaurant } from '../../../testing/restaurant'
import { releaseEmptyTab } from '../masaService'

useRestaurant()

test('a name has one open tab at a time', async () => {
  const tab = await tabs.open({ table_no: ' Garden ' })
  await tabs.open({ table_no: '2' })
  await expectRefusal(tabs.open({ table_no: 'Garden' }), 'restoran.err_table_occupied')
  await expectRefusal(tabs.open({ table_no: ' ' }), 'restoran.err_table_name_empty')
  await expectRefusal(tabs.move(tab.id, 'Garden '), 'restoran.err_same_table')
  await expectRefusal(tabs.move(tab.id, ' 2'), 'restoran.err_table_occupied')
  await tabs.move(tab.id, '3')
  await tabs.open({ table_no: 'Garden' })
  expect((await tabs.list()).map(open => open.table_no)).toEqual(['3', '2', 'Garden'])
})

test('a tab stands at the table that was meant, however its name was typed', async () => {
  await tables.import(['Bahçe 1', 'Bahce 1', 'İskele'])
  const tab = await tabs.open({ table_no: 'BAHÇE 1' })
  expect(tab.table_no).toBe('Bahçe 1')
  expect(await tabs.move(tab.id, 'bahce 1')).toMatchObject({ table_no: 'Bahce 1' })
  expect(await tabs.move(tab.id, 'ıskele')).toMatchObject({ table_no: 'İskele' })
  await expectRefusal(tabs.open({ table_no: 'iskele' }), 'restoran.err_table_occupied')

  expect(await tabs.move(tab.id, 'ayşe hanım')).toMatchObject({ table_no: 'ayşe hanım' })
  await expectRefusal(tabs.open({ table_no: 'Ayşe Hanım' }), 'restoran.err_table_occupied')
  expect(await tabs.move(tab.id, 'Ayşe Hanım')).toMatchObject({ table_no: 'Ayşe Hanım' })
})

test('note and guest count change apart from each other', async () => {
  const { id } = await tabWith('1')
  await tabs.setInfo(id, { guest_count: 4 })
  expect(await tabs.setInfo(id, { notes: ' Birthday ' })).toMatchObject({ notes: 'Birthday', guest_count: 4 })
  expect(await tabs.setInfo(id, { guest_count: '' })).toMatchObject({ notes: 'Birthday', guest_count: null })
  for (const guest_count of [0, 100, 2.5, '3']) {
    const refused = tabs.setInfo(id, { guest_count } as TabInfo)
    await expectRefusal(refused, 'restoran.err_guest_count_invalid', { min: 1, max: 99 })
  }
})

test('a merge moves the live lines as they are, and ends the source', async () => {
  const source = await tabWith('1', 10_00, 20_00)
  const target = await tabWith('2', 30_00)
  const { sent_at } = await lines.sendToKitchen(source.id)
  await lines.remove(2, 'Spilt')
  await expectRefusal(tabs.merge(source.id, source.id), 'restoran.err_merge_same')

  const merged = await tabs.merge(source.id, target.id)

  expect(merged).toMatchObject({ total_kurus: 40_00, items: [{ sent_at }, { sent_at: null }] })
  expect(await tabs.get(source.id)).toMatchObject({ status: 'cancelled', merged_into_tab_id: target.id, items: [] })
  expect(rows('SELECT open_tab_id, delete_reason FROM open_tab_items WHERE is_deleted')).toEqual([[source.id, 'Spilt']])
  await expectRefusal(tabs.merge(target.id, source.id), 'restoran.err_tab_not_open')
})

test.each([
  ['payments', (tabId: number) => payUnits(tabId, 1, 1)],
  ['deposits', (tabId: number) => deposit(tabId, 1_00)],
] as const)('a tab with %s is neither merged nor cancelled', async (money, pay) => {
  const tab = await tabWith('1', 10_00, 20_00)
  const other = await tabWith('2')
  await pay(tab.id)
  await expectRefusal(tabs.merge(tab.id, other.id), `restoran.err_merge_has_${money}`)
  await expectRefusal(tabs.merge(other.id, tab.id), `restoran.err_merge_has_${money}`)
  await expectRefusal(tabs.cancel(tab.id), `restoran.err_cancel_has_${money}`)
})

test('a cancelled tab keeps its lines, frozen', async () => {
  const tab = await tabWith('1', 10_00)
  await payments.cancelDeposit((await deposit(tab.id, 1_00)).payment_id)
  await tabs.cancel(tab.id, ' Left ')
  expect(await tabs.get(tab.id)).toMatchObject({ status: 'cancelled', cancel_reason: 'Left', total_kurus: 10_00 })
  await expectRefusal(lines.remove(1), 'restoran.err_tab_not_open')
})

test('leaving discards only an untouched tab; a waiter also releases one with guests', async () => {
  const [withLine, withGuests, emptied] = [await tabWith('1', 10_00), await tabWith('2'), await tabWith('3', 10_00)]
  await tabs.setInfo(withGuests.id, { guest_count: 1 })
  await lines.remove(emptied.items[0]!.id)
  const discarded = async (id: number) => (await tabs.discardEmpty(id)).discarded
  expect(await Promise.all([withLine.id, withGuests.id, emptied.id, 99].map(discarded))).toEqual([
    false,
    false,
    true,
    false,
  ])

  const release = async (id: number) => releaseEmptyTab(id)
  await expectRefusal(release(withLine.id), 'restoran.err_release_not_empty')
  await expectRefusal(release(emptied.id), 'restoran.err_tab_not_found')
  await release(withGuests.id)
  expect(rows('SELECT status, is_deleted, cancel_reason FROM open_tabs')).toEqual([
    ['open', 0, null],
    ['cancelled', 1, 'Waiter: empty table'],
    ['open', 1, null],
  ])
  expect(await tabs.get(emptied.id)).toBeNull()
  expect(await tabs.open({ table_no: '3' })).toMatchObject({ status: 'open' })
})

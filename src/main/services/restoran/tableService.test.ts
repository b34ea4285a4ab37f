/*
 * Runs the table operations on a restaurant set up by useRestaurant and checks the resulting
 * names, orders and refusal keys. The tests write ids out, so they rely on starting with no tables
 * and on ids that count from 1.
 */
import { expect, test } from 'vitest'
import { expectRefusal, rows } from '../../testing/checks'
import { tables, tabs, tabWith, useRestaurant } from '../../testing/restaurant'

useRestaurant()

const names = async () => (await tables.list()).map(table => table.name)
const numbers = (count: number) => Array.from({ length: count }, (_, index) => String(index + 1))

test.each([
  [
    ['Bar', 'bar', ' BAR ', '', 7, 'x'.repeat(31), ' Terrace'],
    ['Bar', 'Terrace'],
  ],
  [[7], numbers(12)],
  [numbers(70), numbers(60)],
])('the list is filled once, with the usable names: %#', async (entries, kept) => {
  expect((await tables.import(entries)).imported).toBe(true)
  expect((await tables.import(['Garden'])).imported).toBe(false)
  expect(await names()).toEqual(kept)
})

test('live names differ in more than their letter case, and there are at most 60', async () => {
  // This makes 59 tables. Deleting one leaves 58, so two more fit before Garden meets the limit of
  // 60.
  await tables.import(['İstanbul', ...numbers(58)])
  await expectRefusal(tables.create('ISTANBUL'), 'restoran.table_name_exists')
  await expectRefusal(tables.create('x'.repeat(31)), 'restoran.table_err_name_too_long')
  await expectRefusal(tables.rename(2, ' '), 'restoran.table_err_name_required')
  await tables.delete(1)
  expect(await tables.create(' ISTANBUL ')).toEqual({ id: 60, name: 'ISTANBUL', sort_order: 60 })
  await tables.create('x'.repeat(30))
  await expectRefusal(tables.create('Garden'), 'restoran.table_err_limit', { max: 60 })
})

test('a renamed table takes its open tab along, but not onto the name of another', async () => {
  await tables.import(['a1'])
  await tabs.cancel((await tabWith('a1')).id)
  await tabWith('a1')
  await tabWith('Garden')
  // Garden is no table here, only the name on an open tab, so the refusal comes from the tab check
  // and not from the check of table names.
  await expectRefusal(tables.rename(1, 'Garden'), 'restoran.table_err_name_in_use')
  // The unchanged name is accepted and changes nothing; the next call differs in case only, which
  // a table may do to its own name. The cancelled tab keeps a1.
  await tables.rename(1, 'a1')
  await tables.rename(1, 'A1')
  expect(rows('SELECT table_no FROM open_tabs').flat()).toEqual(['a1', 'A1', 'Garden'])
})

test('an occupied table stays, and so does the last one', async () => {
  await tables.import(['1', '2'])
  await tables.delete(2)
  await expectRefusal(tables.delete(1), 'restoran.table_err_last')
  await tabWith('1')
  await expectRefusal(tables.delete(1), 'restoran.table_err_has_open_tab')
  await expectRefusal(tables.delete(2), 'restoran.table_err_not_found')
})

test('a new order names every live table once', async () => {
  await tables.import(['A', 'B', 'C'])
  await tables.delete(3)
  // In turn: an id missing, one doubled, a deleted one in place of a live one, and one too many.
  for (const ids of [[1], [1, 1], [1, 3], [1, 2, 3]])
    await expectRefusal(tables.reorder(ids), 'restoran.table_err_ids_invalid')
  await tables.reorder([2, 1])
  expect(await names()).toEqual(['B', 'A'])
})

import { expect, test } from 'vitest'
import type { DiscountInput, OpenTabDetail } from '../../../../shared/api/restoran'
import { expectRefusal } from '../../../testing/checks'
import { discounts, lines, payUnits, tabWith, useRestaurant } from '../../../testing/restaurant'

useRestaurant()

/** Units, type, value and kuruş of each line. */
const termsOf = ({ items }: OpenTabDetail) =>
  items.map(item => [item.quantity_milliunit / 1000, item.discount_type, item.discount_value, item.discount_kurus])

test.each([
  ['percent', 12_50, [1, 'percent', 12_50, 1_54]],
  ['percent', 100_00, [1, 'percent', 100_00, 12_34]],
  ['amount', 99_00, [1, 'amount', 12_34, 12_34]],
  ['amount', 0, [1, null, null, 0]],
] as const)('%s %i replaces the comp on a line of 12.34', async (type, value, terms) => {
  await tabWith('1', 12_34)
  await discounts.compLine(1)
  expect(termsOf(await discounts.setOnLine(1, { type, value }))).toEqual([terms])
})

test.each([
  [{ type: 'percent', value: 100_01 }, 'restoran.err_discount_percent_range'],
  [{ type: 'percent', value: -1 }, 'restoran.err_discount_percent_range'],
  [{ type: 'percent', value: 12.5 }, 'restoran.err_discount_invalid'],
  [{ type: 'amount', value: -1 }, 'restoran.err_discount_invalid'],
  [{ type: 'comp', value: 1 }, 'restoran.err_discount_invalid'],
  [{ type: 'amount', value: 1, note: 'x'.repeat(501) }, 'restoran.err_reason_too_long'],
] as const)('the discount %j is refused', async (input, key) => {
  await tabWith('1', 12_34)
  await expectRefusal(discounts.setOnLine(1, input as DiscountInput), key, { max: 500 })
})

test("a tab's discount is spread over its unpaid lines to the kuruş, and passes over comps", async () => {
  const tab = await tabWith('1', 10_00, 20_00, 30_00, 5_00, 7_00)
  await discounts.compLine(4)
  await discounts.setOnLine(5, { type: 'amount', value: 2_00 })
  await payUnits(tab.id, 5, 1)
  const kurusOf = ({ items }: OpenTabDetail) => items.map(item => item.discount_kurus)

  const spread = await discounts.setOnTab(tab.id, { type: 'amount', value: 1_00 })
  expect(kurusOf(spread)).toEqual([17, 33, 50, 5_00, 2_00])
  expect(spread).toMatchObject({ discount_total_kurus: 8_00, comp_total_kurus: 5_00, remaining_kurus: 59_00 })
  const percent = await discounts.setOnTab(tab.id, { type: 'percent', value: 10_00 })
  expect(kurusOf(percent)).toEqual([1_00, 2_00, 3_00, 5_00, 2_00])
  expect(kurusOf(await discounts.compTab(tab.id))).toEqual([10_00, 20_00, 30_00, 5_00, 2_00])
  await expectRefusal(discounts.setOnTab(tab.id, { type: 'amount', value: 1 }), 'restoran.err_tab_no_discountable')
  expect(kurusOf(await discounts.clearTab(tab.id))).toEqual([0, 0, 0, 0, 2_00])
})

test('a comp of a part is a line of its own, and the rest keeps its share of the discount', async () => {
  await tabWith('1', { price_kurus: 10_00, units: 3 })
  await discounts.setOnLine(1, { type: 'amount', value: 3_00, note: 'Regular' })
  await expectRefusal(discounts.compLine(1, { quantity_milliunit: 3_001 }), 'restoran.err_split_qty_exceeds')

  const tab = await discounts.compLine(1, { quantity_milliunit: 1_000 })

  expect(termsOf(tab)).toEqual([
    [2, 'amount', 2_00, 2_00],
    [1, 'comp', null, 10_00],
  ])
  expect(tab.items.map(item => item.discount_note)).toEqual(['Regular', null])
  expect(await discounts.compLine(2, { quantity_milliunit: 500 })).toEqual(tab)
})

test.each([
  [
    'percent',
    3,
    [
      [2, 'percent', 10_00, 20_00],
      [1, 'percent', 10_00, 10_00],
    ],
  ],
  [
    'amount',
    3,
    [
      [2, 'amount', 10_00, 10_00],
      [1, null, null, 0],
    ],
  ],
  [
    'comp',
    3,
    [
      [2, 'comp', null, 200_00],
      [1, 'comp', null, 100_00],
    ],
  ],
  ['amount', 1, [[1, 'amount', 5_00, 5_00]]],
  ['comp', 1, [[1, 'comp', null, 100_00]]],
] as const)('a sent line of 2 with %s, changed to %i', async (type, units, terms) => {
  const tab = await tabWith('1', { price_kurus: 100_00, units: 2 })
  await (type === 'comp' ? discounts.compLine(1) : discounts.setOnLine(1, { type, value: 10_00 }))
  await lines.sendToKitchen(tab.id)
  const changed = await lines.setQuantity(1, units * 1000)
  expect([termsOf(changed), changed.unsent_count]).toEqual([terms, terms.length - 1])
})

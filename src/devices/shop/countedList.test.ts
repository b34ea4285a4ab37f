import fc from 'fast-check'
import { expect, it } from 'vitest'
import type { ShopProduct } from '../../shared/api/lan/shop'
import { calculateDocumentAmounts } from '../../shared/lineAmounts'
import { applyPriceChanges, type CountedList, cartTotal, withOneMore, without, withQuantity } from './countedList'
import { parsePrice } from './parsePrice'

const product = (id: number, price_kurus = 100, vat_rate = 0) => ({ id, price_kurus, vat_rate }) as ShopProduct
const scan = (list: CountedList, ...ids: number[]) => ids.reduce((list, id) => withOneMore(list, product(id), 3), list)
const counts = (list: CountedList) => list.map(line => `${line.quantity}×${line.product.id}`).join(' ')

it('keeps one line for each product, in the order of the first scans and within the limit', () => {
  const list = scan([], 7, 2, 7, 7, 7)
  expect(counts(list)).toBe('3×7 1×2')
  expect(counts(withQuantity(list, 7, 0))).toBe('1×2')
})

it('keeps what was scanned while a booking was under way', () => {
  const booked = scan([], 1, 1, 2, 2)
  expect(counts(without(withQuantity(scan(booked, 1, 3), 2, 1), booked))).toBe('1×1 1×3')
})

it('takes new prices and rates, also a rate of 0, for the named products only', () => {
  const list = [1, 2].map(id => ({ product: product(id, 100, 20), quantity: 1 }))
  expect(cartTotal(applyPriceChanges(list, { prices: { 1: 500 }, vat_rates: { 1: 0 } }))).toBe(620)
})

it('shows the total that the books arrive at', () => {
  const line = fc.tuple(fc.nat(100_000), fc.constantFrom(0, 1, 8.2, 20), fc.integer({ min: 1, max: 999 }))
  fc.assert(
    fc.property(fc.array(line), lines => {
      const list = lines.map(([price, rate, quantity], id) => ({ product: product(id, price, rate), quantity }))
      const booked = lines.map(([unit_price_kurus, vat_rate, pieces]) => ({
        unit_price_kurus,
        vat_rate,
        quantity_milliunit: pieces * 1000,
      }))
      expect(cartTotal(list)).toBe(calculateDocumentAmounts(booked).totalKurus)
    }),
    { examples: [[[[750, 8.2, 1]]]] },
  )
})

it.each(
  Object.entries({
    '45,50': 4550,
    '45.50': 4550,
    '1.234,56': 123456,
    '1,234.56': 123456,
    '1.234': 123,
    ' 1 2 ': 1200,
    '0': 0,
    '1,2,3': null,
    '-5': null,
    '': null,
    '0x10': null,
    '12.508690000000028': null,
  }),
)('reads the price %j as %j', (typed, kurus) => {
  expect(parsePrice(typed)).toBe(kurus)
})

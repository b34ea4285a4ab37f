import fc from 'fast-check'
import { expect, test } from 'vitest'
import { discountOn, distributeAmount, grossKurus, partialLineNetKurus, splitDiscount } from './tabLineMoney'

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)

test.each([
  ['amount', 1_00, 1_000, 9_67],
  ['amount', 1_00, 3_000, 29_00],
  ['percent', 12_50, 1_000, 8_75],
  ['comp', null, 1_000, 0],
  [null, null, 1_500, 15_00],
] as const)('of 3 units at 10.00 with %s %s, %i thousandths cost %i', (type, value, milliunit, netKurus) => {
  const line = { quantity_milliunit: 3_000, unit_price_kurus: 10_00, ...discountOn(30_00, type, value) }
  expect(partialLineNetKurus(line, milliunit)).toBe(netKurus)
})

test('a split keeps every kuruş of an amount that its two sides can carry', () => {
  const milliunit = fc.integer({ min: 1, max: 3_000 })
  fc.assert(
    fc.property(milliunit, milliunit, fc.nat(9), fc.nat(60), (taken, left, unit_price_kurus, value) => {
      const whole = { quantity_milliunit: taken + left, unit_price_kurus }
      const line = { ...whole, ...discountOn(grossKurus(whole), 'amount', value) }
      const sides = Object.values(splitDiscount(line, taken))
      const grosses = sides.map(side => grossKurus({ ...line, ...side }))
      expect(sides.every((side, index) => side.discount_kurus <= grosses[index]!)).toBe(true)
      expect(sum(sides.map(side => side.discount_kurus))).toBe(Math.min(line.discount_kurus, sum(grosses)))
    }),
    { numRuns: 1_000 },
  )
})

test('a spread amount adds up exactly and overfills no line, however large the lines are', () => {
  const kurus = fc.oneof(fc.nat(5), fc.integer({ min: 0, max: 9e12 }))
  fc.assert(
    fc.property(fc.array(kurus, { maxLength: 8 }), kurus, (grosses, totalKurus) => {
      const shares = distributeAmount(grosses, totalKurus)
      expect(sum(shares)).toBe(Math.min(totalKurus, sum(grosses)))
      expect(shares.every((share, index) => share >= 0 && share <= grosses[index]!)).toBe(true)
    }),
    { numRuns: 1_000 },
  )
})

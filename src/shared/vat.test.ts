/*
 * Checks VAT added to a net amount, VAT contained in a gross one, and which rates count at all.
 */
import { expect, test } from 'vitest'
import { calculateVatAmount, extractVatFromGross, normalizeVatRate } from './vat'

test.each([
  // 8.2 % of 750 is exactly 61.5, which binary fractions miss.
  [750, 8.2, 62],
  [1005, 18, 181],
  [-1005, 18, -181],
  [1005, '18', 181],
  [1005, 120, 0],
  [1005, 'abc', 0],
  [1005, null, 0],
  [9_007_199_254_740_991, 100, 9_007_199_254_740_991],
])('VAT on %d kuruş at %s %% is %d', (netKurus, rate, vatKurus) => {
  expect(calculateVatAmount(netKurus, rate)).toBe(vatKurus)
})

// The share is rate / (100 + rate): 12,000 × 10 / 110 is 1,090.9, so 1,091.
test.each([
  [12_000, 10, 1091],
  [12_000, 0, 0],
  [200, 100, 100],
  [1, 20, 0],
])('%d kuruş at %d %% contain %d kuruş of VAT', (grossKurus, rate, vatKurus) => {
  expect(extractVatFromGross(grossKurus, rate)).toBe(vatKurus)
})

// Number(true) would be 1, but only numbers and strings are converted, so true gives 0.
test('a stored rate keeps its decimals; whatever is no percentage counts as 0', () => {
  expect(['8.5', 100, 0, 100.1, -1, '', undefined, Number.NaN, true].map(normalizeVatRate)).toEqual([
    8.5, 100, 0, 0, 0, 0, 0, 0, 0,
  ])
})

/*
 * Checks where kuruş are rounded: on each line total, and on each line's VAT before a document is
 * summed.
 */
import { expect, test } from 'vitest'
import { calculateDocumentAmounts, calculateLineTotal } from './lineAmounts'

test.each([
  [2_500, 1_999, 4_998],
  [1, 499, 0],
  [1, 500, 1],
  // The product of these two has more digits than a number holds.
  [1_001, 4_000_000_000_000_499, 4_004_000_000_000_499],
])('%i thousandths at %i come to %i', (quantityMilliunit, priceKurus, totalKurus) => {
  // 2,500 × 1,999 ÷ 1,000 is 4,997.5, which rounds up to 4,998.
  expect(calculateLineTotal(quantityMilliunit, priceKurus)).toBe(totalKurus)
})

test('VAT is rounded on each line, not on their sum', () => {
  const line = { quantity_milliunit: 1_000, unit_price_kurus: 5, vat_rate: 10 }
  // Ten percent of 5 is 0.5, rounded to 1 on each line; taken on the sum of 10, VAT would be 1.
  expect(calculateDocumentAmounts([line, line])).toEqual({ subtotalKurus: 10, vatTotalKurus: 2, totalKurus: 12 })
})

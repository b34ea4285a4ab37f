/*
 * Holds the counting of nights and the rounding of commissions to their edge cases.
 */
import { expect, it } from 'vitest'
import { agencyShare, calcNights } from './travelAmounts'

// Times are cut off before counting: 23:30 to 01:00 two dates later is only 25.5 hours, yet two
// nights.
it.each([
  ['2026-07-10', '2026-07-10', 1],
  ['2026-07-10', '2026-07-11', 1],
  ['2028-02-27', '2028-03-01', 3],
  ['2026-07-10T23:30', '2026-07-12 01:00', 2],
  ['2026-07-10', '', Number.NaN],
])('counts from %s to %s as %d nights', (checkIn, checkOut, nights) => {
  expect(calcNights(checkIn, checkOut)).toBe(nights)
})

// 3 at 5,000 basis points is 1.5, which rounds up to 2 and leaves a net of 1.
it.each([
  [12_345, 1_250, 1_543],
  [3, 5_000, 2],
  [1, 5_000, 1],
  [900_00, 10_000, 900_00],
  // …516.9009, which floating point takes for …516.
  [Number.MAX_SAFE_INTEGER, 9_999, 9_006_298_534_815_517],
])('takes a commission from %d at %d basis points', (grossKurus, rate, commissionKurus) => {
  expect(agencyShare(grossKurus, rate)).toEqual({ commissionKurus, netKurus: grossKurus - commissionKurus })
})

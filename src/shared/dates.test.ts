/*
 * Checks the day helpers on fixed inputs: which texts pass as a date, which local day a moment
 * falls on, and how days are added.
 */
import { expect, test, vi } from 'vitest'
import { addDays, isValidCalendarDate, todayLocal } from './dates'

test('only a day that exists, written year first, is a calendar date', () => {
  const accepted = ['2024-02-29', '2000-02-29', '2026-12-31', '2026-07-01T10:00:00Z', '2026-07-01 10:00']
  // 1900 divides by 100 but not by 400, so it has no 29 February, while 2000 has one.
  const refused = [
    ...['2026-02-29', '1900-02-29', '2026-04-31', '2026-13-01', '2026-00-10', '2026-01-00'],
    ...['2026-7-01', '2026-07-1', '01.07.2026', '2026-07-01x', '', 20260701, null],
  ]
  expect(accepted.filter(value => !isValidCalendarDate(value))).toEqual([])
  expect(refused.filter(isValidCalendarDate)).toEqual([])
})

test('today is the day on the wall, not the day in Greenwich', () => {
  vi.stubEnv('TZ', 'Europe/Istanbul')
  // Istanbul is three hours ahead of UTC, so 20:59Z is still 23:59 there and 21:00Z is already
  // midnight.
  expect(todayLocal(new Date('2026-01-04T20:59:00Z'))).toBe('2026-01-04')
  expect(todayLocal(new Date('2026-01-04T21:00:00Z'))).toBe('2026-01-05')
  vi.unstubAllEnvs()
})

test('adding days crosses months, leap days and clock changes', () => {
  expect(addDays('2024-02-28', 1)).toBe('2024-02-29')
  expect(addDays('2026-01-01', -1)).toBe('2025-12-31')
  expect(addDays('2026-03-28', 2)).toBe('2026-03-30')
})

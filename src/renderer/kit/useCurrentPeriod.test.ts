// @vitest-environment happy-dom
import { act, cleanup, fireEvent, renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { todayStr } from '../utils/dates'
import { useCurrentPeriod } from './useCurrentPeriod'

afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

test('the day of a report stays while somebody works past midnight, and is the new one in the morning', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 40) })
  const comeBackAfter = (minutes: number) => {
    vi.setSystemTime(Date.now() + minutes * 60_000)
    act(() => void fireEvent.mouseMove(window))
  }
  const { result } = renderHook(() => useCurrentPeriod(todayStr))
  comeBackAfter(30)
  expect(result.current[0]).toBe('2026-12-31')
  comeBackAfter(8 * 60)
  expect(result.current[0]).toBe('2027-01-01')
  act(() => result.current[1]('2026-12-15'))
  comeBackAfter(24 * 60)
  expect(result.current[0]).toBe('2026-12-15')
})

// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { usePolledRequest } from './usePolledRequest'

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const nextTurn = () => act(() => vi.advanceTimersByTimeAsync(1_000))

async function startPolling() {
  const request = vi.fn(async () => ['soup'])
  const hook = renderHook(isBusy => usePolledRequest(request, [], 'common.save_error', { everyMs: 1_000, isBusy }), {
    initialProps: false,
  })
  await act(async () => {})
  return { request, ...hook }
}

test('a turn shows news only, and keeps a failure to itself', async () => {
  const { request, result } = await startPolling()
  const first = result.current.data
  await nextTurn()
  request.mockRejectedValueOnce(new Error('The core is busy.'))
  await nextTurn()
  expect(result.current.data).toBe(first)
  expect(result.current.error).toBe('')

  request.mockResolvedValue(['soup', 'tea'])
  await nextTurn()
  expect(result.current.data).toEqual(['soup', 'tea'])
})

test('no turn is taken while the screen is busy, hidden or gone', async () => {
  const { request, rerender, unmount } = await startPolling()
  rerender(true)
  await nextTurn()
  rerender(false)
  vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true)
  await nextTurn()
  unmount()
  await nextTurn()
  expect(request).toHaveBeenCalledOnce()
})

test('a slow turn is not doubled, and does not undo what an action answered meanwhile', async () => {
  const { request, result } = await startPolling()
  let answer = (_lines: string[]) => {}
  request.mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  await nextTurn()
  await nextTurn()
  expect([request.mock.calls.length, result.current.isLoading]).toEqual([2, false])

  act(() => result.current.setData(['soup', 'kebab']))
  await act(async () => answer(['soup']))
  expect(result.current.data).toEqual(['soup', 'kebab'])
})

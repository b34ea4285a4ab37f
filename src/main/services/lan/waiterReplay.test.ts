/*
 * Pins down when a stored answer is given again and when the work runs anew, with fake timers to
 * let a minute pass at once.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createReplayCache, createReplayGuard } from './waiterReplay'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('keeps a success for exactly a minute, however often it is read', () => {
  const cache = createReplayCache()
  cache.set('made', { status: 201 })
  cache.set('refused', { status: 409 })
  // An entry expires only when older than 60,000 ms, so it still counts at exactly that age; the
  // read doesn't renew it.
  vi.advanceTimersByTime(60_000)
  expect([cache.get('made'), cache.get('refused')]).toEqual([{ status: 201 }, null])
  vi.advanceTimersByTime(1)
  expect(cache.get('made')).toBeNull()
})

it('makes room by dropping the oldest entry', () => {
  const cache = createReplayCache()
  // Keys 0 to 500 make 501 entries, one above the limit, so only `0` goes.
  for (let key = 0; key <= 500; key++) cache.set(`${key}`, { status: 200 })
  expect([cache.get('0'), cache.get('1')]).toEqual([null, { status: 200 }])
})

// Lengths of 7 and 65 lie just outside the allowed 8 to 64. `null` is refused, as only `undefined`
// counts as no id.
it.each([null, 12345678, 'seven77', 'with.a.dot', 'x'.repeat(65)])('refuses the request id %j unrun', request_id => {
  const work = vi.fn()
  expect(() => createReplayGuard({ invalidId: 'BAD_ID' })('/a', { request_id }, work)).toThrow('BAD_ID')
  expect(work).not.toHaveBeenCalled()
})

it('runs a request again only without an id, on another path, or after a failure', () => {
  const withReplay = createReplayGuard({ invalidId: 'BAD_ID' })
  let runs = 0
  const run = (path: string, body = {}) => withReplay(path, body, () => ({ status: 200, body: [++runs] })).body
  const request_id = 'abcd-123'
  // The work throws before anything is stored, so the next call under this id still runs and
  // counts 1.
  expect(() => withReplay('/a', { request_id }, () => expect.unreachable())).toThrow()
  const answers = [run('/a', { request_id }), run('/a', { request_id, other: 1 }), run('/b', { request_id })]
  expect([...answers, run('/a'), run('/a')].flat()).toEqual([1, 1, 2, 3, 4])
})

// @vitest-environment happy-dom
import { renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { CashListRow } from '../../shared/api/kasa'
import { api } from '../api'
import { useCashRows } from './useCashRows'

vi.mock('../api', () => ({ api: { kasa: { list: vi.fn() } } }))

const rows = (newestId: number, count: number) =>
  Array.from({ length: count }, (_, i) => ({ id: newestId - i, transaction_date: '2026-03-10' }) as CashListRow)

test('the newest rows show while the rest is on its way, and stay complete when they are read again', async () => {
  const list = vi.mocked(api.kasa.list)
  let answerRest = (_: CashListRow[]) => {}
  const waitForRest = () => new Promise<CashListRow[]>(resolve => (answerRest = resolve))
  list.mockResolvedValueOnce(rows(2_500, 2_000)).mockImplementationOnce(waitForRest)
  const { result } = renderHook(() => useCashRows({}))
  await waitFor(() => expect(result.current.data).toHaveLength(2_000))
  expect(result.current.isLoading).toBe(true)
  expect(list.mock.lastCall?.[1]).toMatchObject({ after: { id: 501, transaction_date: '2026-03-10' } })
  answerRest(rows(500, 500))
  await waitFor(() => expect(result.current.isLoading).toBe(false))
  expect(result.current.data?.map(row => row.id)).toEqual(rows(2_500, 2_500).map(row => row.id))

  list.mockResolvedValueOnce(rows(2_501, 2_000)).mockImplementationOnce(waitForRest)
  result.current.reload()
  await waitFor(() => expect(list).toHaveBeenCalledTimes(4))
  expect(result.current.data).toHaveLength(2_500)
  answerRest(rows(501, 501))
  await waitFor(() => expect(result.current.data).toHaveLength(2_501))
})

test('a list that is left stops asking', async () => {
  const list = vi.mocked(api.kasa.list).mockReset().mockResolvedValueOnce(rows(5_000, 2_000))
  const { unmount } = renderHook(() => useCashRows({}))
  unmount()
  await new Promise(resolve => setTimeout(resolve))
  expect(list).toHaveBeenCalledOnce()
})

// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { RentHistoryPreview } from '../../../../shared/api/emlak'
import type { CashAccount } from '../../../../shared/api/kasa'
import { api } from '../../../api'
import { useRentHistoryImport } from './useRentHistoryImport'

// Vitest lifts this above the imports, so the hook and the test get the same fake api and the
// answers set here reach the hook.
vi.mock('../../../api', () => import('../../../testing/fakeApi'))

test('a second try uses the cash account that the failed one made', async () => {
  const { selectImportFile, previewImport, commitImport } = vi.mocked(api.emlak.imports.rentHistory)
  selectImportFile.mockResolvedValue({ success: true, token: 'file' })
  previewImport.mockResolvedValue({ canCommit: true } as RentHistoryPreview)
  // Used up by the first commit; later calls fall through to the success set on the next line.
  commitImport.mockRejectedValueOnce(new Error('Locked.'))
  commitImport.mockResolvedValue({ success: true, created: 1, skipped: 0, errorCount: 0 })
  // With no account listed, start settles on the marker for a new one, so the first commit has to
  // create it.
  vi.mocked(api.kasa.accounts.list).mockResolvedValue([])
  vi.mocked(api.kasa.accounts.create).mockResolvedValue({ id: 5 } as CashAccount)
  const onImported = vi.fn()
  const { result } = renderHook(() => useRentHistoryImport(onImported))

  await act(() => result.current.start())
  await act(() => result.current.commit())
  expect(result.current.action.error).toBe('Locked.')
  // Read from result.current again, because commit closes over the session of its own render; the
  // earlier function would still hold the marker and create a second account.
  await act(() => result.current.commit())
  expect(api.kasa.accounts.create).toHaveBeenCalledOnce()
  expect(commitImport).toHaveBeenLastCalledWith('file', { cash_account_id: 5 })
  expect([result.current.session, onImported.mock.calls.length]).toEqual([null, 1])
})

// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { Raporlar } from './Raporlar'

// Loaded beforehand, so that a busy computer doesn't exhaust the patience of the tests.
import '../cari/CariRaporu'
import { chooseTab, press } from '../testing/user'
import '../kasa/rapor/KasaRaporu'

vi.mock('../api', () => import('../testing/fakeApi'))

beforeEach(() => {
  setLanguage('en')
  vi.mocked(api.kasa.accounts.list).mockResolvedValue([])
})
afterEach(cleanup)

test('opens with income and expense; a tab that is left forgets what was typed, and a new language renames all', async () => {
  render(<Raporlar />)
  await screen.findByText('Daily Income / Expense Report')
  chooseTab('Accounts')
  const search = () => screen.findByRole<HTMLInputElement>('searchbox')
  fireEvent.change(await search(), { target: { value: 'Ada' } })
  chooseTab('Income / Expense')
  await screen.findByText('Daily Income / Expense Report')
  chooseTab('Accounts')
  expect((await search()).value).toBe('')

  act(() => setLanguage('tr'))
  expect(screen.getByRole('tablist').textContent).toMatch(/^Gelir \/ GiderCariVade TakibiYıl SonuStokAlışSatış/)
})

test('an export folder that does not open is noted in the console only', async () => {
  const failure = new Error('no file manager')
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(api.rapor.openExportFolder).mockRejectedValue(failure)
  render(<Raporlar />)
  press('Exported Files')
  await waitFor(() => expect(log).toHaveBeenCalledWith('[raporlar]', failure))
  expect(screen.queryByRole('alert')).toBeNull()
})

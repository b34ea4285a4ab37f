// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SearchResult } from '../../../shared/api/rapor/search'
import { api } from '../../api'
import { setLanguage } from '../../i18n'
import { Dialog } from '../../kit/Dialog'
import { GlobalSearch } from './GlobalSearch'

vi.mock('../../api', () => import('../../testing/fakeApi'))

const RESULTS: SearchResult[] = [
  { type: 'check', id: 1, title: 'Cheque', subtitle: '', navigateTo: 'cek' },
  { type: 'product', id: 1, title: 'Tea', subtitle: '', navigateTo: 'stok' },
  { type: 'product', id: 2, title: 'Teapot', subtitle: '', navigateTo: 'stok' },
]
const onNavigate = vi.fn()
const onCloseBelow = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  setLanguage('en')
  vi.mocked(api.rapor.search).mockResolvedValue(RESULTS)
  render(
    <>
      <Dialog label="Below" onClose={onCloseBelow}>
        <input aria-label="Note" />
      </Dialog>
      <GlobalSearch onNavigate={onNavigate} />
    </>,
  )
  key('k', { ctrlKey: true })
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  vi.resetAllMocks()
})

const key = (key: string, held = {}) => fireEvent.keyDown(document.activeElement!, { key, ...held })
const typeText = (value: string) => fireEvent.change(screen.getByRole('combobox'), { target: { value } })
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const status = () => screen.getByRole('status').textContent
const active = () => screen.getByRole('option', { selected: true }).textContent

test('asks once after a pause; the arrows go round the groups in their order, and Enter leads to the page', async () => {
  for (const text of [' t ', 'te', 'tea ']) {
    typeText(text)
    await wait(200)
  }
  expect(status()).toBe('Searching…')
  await wait(50)
  expect(vi.mocked(api.rapor.search).mock.calls).toEqual([['tea']])
  expect([status(), active()]).toEqual(['', 'Tea'])
  const visited = ['ArrowUp', 'ArrowDown', 'ArrowDown', 'ArrowDown'].map(arrow => {
    key(arrow)
    return active()
  })
  expect(visited).toEqual(['Cheque', 'Tea', 'Teapot', 'Cheque'])

  onNavigate.mockImplementation(() => expect(document.activeElement).toBe(screen.getByLabelText('Note')))
  key('Enter')
  expect(onNavigate.mock.calls).toEqual([['cek']])
})

test('an answer that was overtaken is dropped, and a failure is not taken for an empty result', async () => {
  let answerLate!: (results: SearchResult[]) => void
  const slow = new Promise<SearchResult[]>(resolve => (answerLate = resolve))
  vi.mocked(api.rapor.search).mockReturnValueOnce(slow).mockRejectedValueOnce(new Error()).mockResolvedValue([])
  for (const text of ['te', 'tea']) {
    typeText(text)
    await wait(250)
  }
  answerLate(RESULTS)
  await wait(0)
  expect([status(), screen.queryByRole('option')]).toEqual(['An error occurred while searching.', null])
  typeText('teas')
  await wait(250)
  key('Enter')
  expect(status()).toBe('No results found.')
  expect(onNavigate).not.toHaveBeenCalled()
})

test('Escape closes the search alone; the shortcut opens it afresh and closes it too', async () => {
  typeText('tea')
  await wait(250)
  key('Escape')
  expect(onCloseBelow).not.toHaveBeenCalled()
  key('K', { ctrlKey: true, shiftKey: true })
  expect(screen.queryByRole('combobox')).toBeNull()

  key('K', { metaKey: true })
  expect([status(), screen.queryByRole('option')]).toEqual(['Type at least 2 characters to search.', null])
  key('k', { ctrlKey: true })
  expect(document.activeElement).toBe(screen.getByLabelText('Note'))
})

// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ListPage } from '../../shared/api/contract'
import type { CashListRow } from '../../shared/api/kasa'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { press, pressInDialog, type } from '../testing/user'
import { Kasa } from './Kasa'

vi.mock('../api', () => import('../testing/fakeApi'))

const row = (id: number, changes: Partial<CashListRow> = {}) =>
  ({
    id,
    transaction_type: 'expense',
    amount_kurus: 5000,
    transaction_date: '2025-03-07',
    description: `Entry ${id}`,
    cash_account_id: 1,
    ...changes,
  }) as CashListRow

const pageOf = (rows: CashListRow[], total = rows.length): ListPage<CashListRow> => ({ rows, total })

beforeEach(() => {
  setLanguage('en')
  vi.clearAllMocks()
  const accounts = [{ id: 1, name: 'Main', account_type: 'kasa', is_default: 1, is_active: 1 }] as never
  vi.mocked(api.cari.listNames).mockResolvedValue([{ id: 12, name: 'Yıldız', is_active: 1 }] as never)
  vi.mocked(api.kasa.balance).mockResolvedValue({
    balanceKurus: -5000,
    openingKurus: 0,
    incomeKurus: 0,
    expenseKurus: 5000,
  })
  vi.mocked(api.kasa.accounts.list).mockResolvedValue(accounts)
  vi.mocked(api.kasa.accounts.listAll).mockResolvedValue(accounts)
  vi.mocked(api.kasa.list).mockResolvedValue(pageOf([row(3, { is_cancelled: 1 }), row(2), row(1)]))
})
afterEach(cleanup)

test('an income takes Ctrl+N, the amount and Enter', async () => {
  render(<Kasa />)
  await screen.findByText('Entry 1')
  fireEvent.keyDown(document.activeElement!, { key: 'n', ctrlKey: true })
  const amount = screen.getByLabelText(/Amount/) as HTMLInputElement
  expect(document.activeElement).toBe(amount)
  fireEvent.change(amount, { target: { value: '0.00' } })
  fireEvent.submit(amount.form!)
  await screen.findByText('Amount must be a valid number.')
  fireEvent.change(amount, { target: { value: '1,250.5' } })
  fireEvent.submit(amount.form!)
  fireEvent.submit(amount.form!)
  await screen.findByText('Entry 1')
  expect(api.kasa.create).toHaveBeenCalledOnce()
  expect(vi.mocked(api.kasa.create).mock.calls[0]![0]).toMatchObject({
    transaction_type: 'income',
    amount_kurus: 125050,
    cash_account_id: 1,
  })
})

test('an entry with an account is written together with its movement; a refusal keeps what was typed', async () => {
  vi.mocked(api.kasa.createLinked).mockRejectedValueOnce(new Error('Date cannot be empty.'))
  render(<Kasa />)
  press('New Entry')
  const amount = screen.getByLabelText(/Amount/) as HTMLInputElement
  fireEvent.change(amount, { target: { value: '40' } })
  const account = screen.getByRole('combobox', { name: 'Account (Optional)' })
  fireEvent.click(account)
  fireEvent.change(account, { target: { value: 'yıl' } })
  fireEvent.click(await screen.findByRole('option', { name: 'Yıldız' }))
  fireEvent.submit(amount.form!)
  await screen.findByText('Date cannot be empty.')
  expect(amount.value).toBe('40')
  fireEvent.submit(amount.form!)
  await screen.findByText('Entry 1')
  expect(vi.mocked(api.kasa.createLinked).mock.calls[1]![0]).toMatchObject({ amount_kurus: 4000, cari_account_id: 12 })
  expect(api.kasa.create).not.toHaveBeenCalled()
})

test("a change is asked about before it is written; a cheque's entry offers its description only", async () => {
  const check = row(1, { check_sourced: 1, payment_type: 'cek', category: 'airline_revenue', cash_account_id: 2 })
  vi.mocked(api.kasa.list).mockResolvedValue(pageOf([check]))
  render(<Kasa />)
  await screen.findByText('Entry 1')
  press('Edit')
  const description = screen.getByLabelText('Description') as HTMLInputElement
  const free = [...description.form!.querySelectorAll('input, select')].filter(field => !field.matches(':disabled'))
  expect(free).toEqual([description])
  expect(document.activeElement).toBe(description)

  fireEvent.change(description, { target: { value: 'October' } })
  press('Update')
  pressInDialog('Cancel')
  await waitFor(() => expect(description.disabled).toBe(false))
  expect(api.kasa.update).not.toHaveBeenCalled()
  press('Update')
  pressInDialog('Yes, Update')
  await waitFor(() => expect(api.kasa.update).toHaveBeenCalledOnce())
  const [id, change] = vi.mocked(api.kasa.update).mock.calls[0]!
  expect([id, change]).toMatchObject([1, { description: 'October', amount_kurus: 5000, cash_account_id: 2 }])
})

test('a refused bulk cancel cancels nothing, says why and keeps the ticks', async () => {
  vi.mocked(api.kasa.bulkCancel).mockRejectedValue(new Error('This cash transaction is linked to sale no. SAT-7.'))
  render(<Kasa />)
  await screen.findByText('Entry 1')
  fireEvent.click(screen.getByLabelText('Select all'))
  press('Bulk Cancel')
  expect(screen.getByRole('dialog').textContent).toContain('3 entries will be cancelled. Are you sure?')
  pressInDialog('Bulk Cancel')
  await screen.findByText('This cash transaction is linked to sale no. SAT-7.')
  expect(vi.mocked(api.kasa.bulkCancel).mock.calls).toEqual([[[3, 2, 1]]])
  expect(api.kasa.list).toHaveBeenCalledOnce()
  screen.getByRole('button', { name: 'Bulk Cancel' })
})

test('a cancel is asked about first, and the list is read again after it', async () => {
  vi.mocked(api.kasa.cancel).mockResolvedValue({ success: true })
  render(<Kasa />)
  const cancelFirst = () => fireEvent.click(screen.getAllByRole('button', { name: 'Cancel' })[0]!)
  await screen.findByText('Entry 2')
  cancelFirst()
  pressInDialog('Back')
  expect(api.kasa.cancel).not.toHaveBeenCalled()
  cancelFirst()
  pressInDialog('Cancel')
  await waitFor(() => expect(api.kasa.list).toHaveBeenCalledTimes(2))
  expect(api.kasa.balance).toHaveBeenCalledTimes(2)
  expect(api.kasa.cancel).toHaveBeenCalledExactlyOnceWith(2)
})

test('ticks stay from page to page until the list changes; another order and other filters begin on page 1', async () => {
  const all = Array.from({ length: 101 }, (_, i) => row(101 - i))
  vi.mocked(api.kasa.list).mockImplementation(async (_, { offset, limit, isOldestFirst }) => {
    const ordered = isOldestFirst ? all.toReversed() : all
    return pageOf(ordered.slice(offset, offset + limit), all.length)
  })
  vi.mocked(api.kasa.bulkCancel).mockImplementation(async ids => {
    for (const id of ids) all.splice(101 - id, 1)
    return { success: true, count: ids.length }
  })
  render(<Kasa />)
  await screen.findByText('Entry 101')
  press('Next')
  await screen.findByText('Entry 1')
  fireEvent.click(screen.getByLabelText('Select row'))
  press('Date')
  await screen.findByText('Entry 2')
  expect(screen.queryByText('Entry 101')).toBeNull()

  press('Date')
  await screen.findByText('Entry 101')
  press('Next')
  await screen.findByText('Entry 1')
  press('Bulk Cancel')
  pressInDialog('Bulk Cancel')
  // The second page went with its only row.
  await screen.findByText('Entry 101')
  expect(vi.mocked(api.kasa.bulkCancel).mock.calls).toEqual([[[1]]])

  // Ticked while the new rows are on their way.
  type('Payment Method', 'cek')
  fireEvent.click(screen.getAllByLabelText('Select row')[0]!)
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Bulk Cancel' })).toBeNull())
})

test('the filters ask the core, and an answer that comes too late is never shown', async () => {
  render(<Kasa />)
  await screen.findByText('Entry 1')
  let answerLate = (_: ListPage<CashListRow>) => {}
  vi.mocked(api.kasa.list).mockReturnValueOnce(new Promise(resolve => (answerLate = resolve)))
  vi.mocked(api.kasa.list).mockResolvedValueOnce(pageOf([row(8)]))
  type('Payment Method', 'cek')
  fireEvent.click(screen.getByLabelText('Show cancelled'))
  await screen.findByText('Entry 8')
  answerLate(pageOf([row(9)]))
  await new Promise(resolve => setTimeout(resolve))
  expect(screen.queryByText('Entry 9')).toBeNull()
  expect(
    vi
      .mocked(api.kasa.list)
      .mock.calls.slice(1)
      .map(([filters]) => filters),
  ).toEqual([{ payment_type: 'cek' }, { payment_type: 'cek', show_cancelled: true }])
})

// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CariAccountWithBalance, OpenCariItem, SettlementSide } from '../../shared/api/cari'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { isDisabled, press, pressInDialog, refusals, type } from '../testing/user'
import { todayStr } from '../utils/dates'
import { isAnythingHalfTyped } from '../windowEvents'
import { Cari } from './Cari'

vi.mock('../api', () => import('../testing/fakeApi'))

const account = { id: 4, name: 'Ege Tekstil', account_type: 'customer', is_active: 1, created_at: '2026-01-05' }
const balance = { netKurus: 800_00, amountKurus: 800_00, type: 'debt' as const }
const openItems = {
  receivable: [
    { id: 11, remaining_kurus: 300_00, transaction_date: '2026-01-05' },
    { id: 12, remaining_kurus: 500_00, transaction_date: '2026-02-05' },
  ],
  payable: [{ id: 21, remaining_kurus: 90_00, transaction_date: '2026-03-05' }],
} as Record<SettlementSide, OpenCariItem[]>

beforeEach(() => {
  setLanguage('en')
  vi.clearAllMocks()
  vi.mocked(api.cari.list).mockResolvedValue([{ ...account, balance } as CariAccountWithBalance])
  vi.mocked(api.cari.summary).mockResolvedValue({ account: account as CariAccountWithBalance, balance })
  vi.mocked(api.cari.listTransactions).mockResolvedValue([])
  vi.mocked(api.cari.listOpenItems).mockImplementation(async (_id, side) => openItems[side])
})
afterEach(cleanup)

async function openFromList(button: 'Detail' | 'Edit') {
  render(<Cari />)
  fireEvent.click(await screen.findByRole('button', { name: button }))
}

test('a collection closes the ticked items, once, and the form is ready for the next one', async () => {
  await openFromList('Detail')
  fireEvent.click(await screen.findByLabelText('Select #12'))
  type(/Amount/, '600')
  let finish = () => {}
  vi.mocked(api.cari.createTransaction).mockReturnValue(new Promise(resolve => (finish = resolve as () => void)))
  const form = screen.getByLabelText(/Amount/).closest('form')!
  fireEvent.submit(form)
  fireEvent.submit(form)
  finish()

  await screen.findByText('Transaction added successfully.')
  expect(api.cari.createTransaction).toHaveBeenCalledExactlyOnceWith({
    cari_account_id: 4,
    transaction_type: 'collection',
    amount_kurus: 600_00,
    description: null,
    transaction_date: todayStr(),
    due_date: null,
    allocations: [{ transaction_id: 12, amount_kurus: 500_00 }],
  })
  expect(screen.getByLabelText<HTMLInputElement>(/Amount/).value).toBe('')
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('Select #12').checked).toBe(false))
  expect(api.cari.summary).toHaveBeenCalledTimes(2)

  press('Add Transaction')
  expect(screen.getByRole('alert').textContent).toBe('Amount must be a valid number.')
  expect(screen.queryByText('Transaction added successfully.')).toBeNull()
})

test('the next amount can be typed while a movement is saved; a refusal brings back what was refused', async () => {
  await openFromList('Detail')
  const amount = await screen.findByLabelText<HTMLInputElement>(/Amount/)
  let finish = () => {}
  vi.mocked(api.cari.createTransaction).mockReturnValueOnce(new Promise(resolve => (finish = resolve as () => void)))
  type(/Amount/, '600')
  press('Add Transaction')
  expect([amount.value, amount.disabled]).toEqual(['', false])
  type(/Amount/, '25')
  finish()
  await screen.findByText('Transaction added successfully.')
  expect(amount.value).toBe('25')

  vi.mocked(api.cari.createTransaction).mockRejectedValueOnce(new Error('The disk is full.'))
  type('Description', 'Catalogue')
  press('Add Transaction')
  await screen.findByText('The disk is full.')
  expect([amount.value, screen.getByLabelText<HTMLInputElement>('Description').value]).toEqual(['25', 'Catalogue'])
  // Or the amount that is typed next would be added to it.
  expect(document.activeElement).toBe(screen.getByLabelText('Transaction Type'))
})

test('amounts typed faster than they are saved follow each other, and a refused one waits for what is typed', async () => {
  await openFromList('Detail')
  fireEvent.click(await screen.findByLabelText('Select #12'))
  const amount = screen.getByLabelText<HTMLInputElement>(/Amount/)
  const { createTransaction } = vi.mocked(api.cari)
  let finish = () => {}
  createTransaction
    .mockReturnValueOnce(new Promise(resolve => (finish = resolve as () => void)))
    .mockRejectedValueOnce(new Error('The disk is full.'))
  const add = () => act(async () => press('Add Transaction'))
  for (const text of ['600', '25', '30']) {
    type(/Amount/, text)
    await add()
  }
  type(/Amount/, '4')
  finish()
  await screen.findByText('The disk is full.')
  expect(amount.value).toBe('4')
  await add()
  expect([amount.value, refusals()]).toEqual(['25', ['The disk is full.']])
  // What was ticked belongs to the first one.
  expect(createTransaction.mock.calls.map(([entry]) => [entry.amount_kurus, entry.allocations?.length])).toEqual([
    [600_00, 1],
    [25_00, undefined],
    [30_00, undefined],
    [4_00, undefined],
  ])
})

test('a payment never takes up items that were ticked for a collection', async () => {
  await openFromList('Detail')
  fireEvent.click(await screen.findByLabelText('Select #11'))
  // The payable items are still on their way when the payment is added.
  vi.mocked(api.cari.listOpenItems).mockReturnValue(new Promise(() => {}))
  type('Transaction Type', 'payment')
  expect(screen.queryByLabelText('Select #11')).toBeNull()
  type(/Amount/, '100')
  press('Add Transaction')
  await waitFor(() => expect(api.cari.createTransaction).toHaveBeenCalledOnce())
  expect(vi.mocked(api.cari.createTransaction).mock.calls[0]![0]).not.toHaveProperty('allocations')
  // The form stands at "Collection" again, and the next amount would be one.
  expect(document.activeElement).toBe(screen.getByLabelText('Transaction Type'))
  // Nothing is typed, so the form may take the next day.
  await waitFor(() => expect(isAnythingHalfTyped()).toBe(false))
})

test('an amount that was typed but not added is asked about before the account closes', async () => {
  await openFromList('Detail')
  await screen.findByLabelText(/Amount/)
  type(/Amount/, '600')
  press('Back to List')
  pressInDialog('Cancel')
  expect(screen.getByLabelText<HTMLInputElement>(/Amount/).value).toBe('600')
})

test('a due date that does not exist is refused instead of being saved as none', async () => {
  await openFromList('Detail')
  await screen.findByLabelText(/Amount/)
  type(/Amount/, '600')
  type(/Due Date/, '02/31/2026')
  press('Add Transaction')
  await screen.findByText('Enter a valid date and year.')
  expect(api.cari.createTransaction).not.toHaveBeenCalled()
})

test('a year that lacks a digit is refused', async () => {
  await openFromList('Detail')
  await screen.findByLabelText(/Amount/)
  type(/Amount/, '600')
  type(/Due Date/, '0202-02-01')
  press('Add Transaction')
  await screen.findByText('Enter a valid date and year.')
  expect(api.cari.createTransaction).not.toHaveBeenCalled()
})

test('an account that could not be read cannot be saved over', async () => {
  vi.mocked(api.cari.get).mockResolvedValue(null)
  await openFromList('Edit')
  await screen.findByText(/saving is blocked/)
  expect(isDisabled('Save')).toBe(true)
})

test('a refused bulk delete says why and keeps the choice', async () => {
  vi.mocked(api.cari.bulkDelete).mockRejectedValue(new Error('"Ege Tekstil" cannot be deleted: balance is not zero.'))
  render(<Cari />)
  fireEvent.click(await screen.findByLabelText('Select row'))
  press('Bulk Delete')
  expect(api.cari.bulkDelete).not.toHaveBeenCalled()
  pressInDialog('Bulk Delete')
  await screen.findByText(/balance is not zero/)
  expect(api.cari.bulkDelete).toHaveBeenCalledExactlyOnceWith([4])
  expect(screen.getByLabelText<HTMLInputElement>('Select row').checked).toBe(true)
})

test('after a visit to an account the list shows what was searched for', async () => {
  render(<Cari />)
  type('Search account name...', 'ege')
  fireEvent.click(await screen.findByRole('button', { name: 'Detail' }))
  fireEvent.click(await screen.findByRole('button', { name: 'Back to List' }))
  expect(screen.getByLabelText<HTMLInputElement>('Search account name...').value).toBe('ege')
  expect(api.cari.list).toHaveBeenLastCalledWith({ search: 'ege', is_active: true })
})

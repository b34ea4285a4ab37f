// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Check } from '../../shared/api/cek'
import { api } from '../api'
import { setLanguage, t } from '../i18n'
import { press, pressInDialog, refusals, type } from '../testing/user'
import { todayStr } from '../utils/dates'
import { Cek } from './Cek'

vi.mock('../api', () => import('../testing/fakeApi'))

const check = (id: number, changes: Partial<Check> = {}) =>
  ({
    id,
    check_type: 'received',
    amount_kurus: 125050,
    check_no: `No ${id}`,
    issue_date: '2026-01-05',
    due_date: '2026-03-05',
    status: 'pending',
    source_type: 'manual',
    cari_account_id: null,
    ...changes,
  }) as Check

beforeEach(() => {
  setLanguage('en')
  vi.clearAllMocks()
  vi.mocked(api.cari.listNames).mockResolvedValue([{ id: 4, name: 'Ege', is_active: 1 }] as never)
  vi.mocked(api.cek.list).mockResolvedValue([check(1), check(2, { check_type: 'issued' })])
})
afterEach(cleanup)

test('pending cheques come first, with their sum; a confirmed change of status is sent and the list read again', async () => {
  render(<Cek />)
  await screen.findByText('$2,501.00')
  expect(api.cek.list).toHaveBeenLastCalledWith({ check_type: '', status: 'pending' })

  const row = within(screen.getByText('No 2').closest('tr')!)
  expect(row.getAllByRole('button').map(button => button.textContent)).toEqual(['Edit', 'Collect', 'Bounced', 'Cancel'])
  fireEvent.click(row.getByRole('button', { name: 'Collect' }))
  screen.getByText('This check\'s status will be updated to "Collected/Paid". Continue?')
  expect(api.cek.updateStatus).not.toHaveBeenCalled()
  pressInDialog('Yes')
  await waitFor(() => expect(api.cek.list).toHaveBeenCalledTimes(2))
  expect(api.cek.updateStatus).toHaveBeenCalledExactlyOnceWith(2, 'cleared')
})

test('settled cheques can only be edited or deleted, and have no pending sum', async () => {
  render(<Cek />)
  await screen.findByText('No 1')
  const settled = (['cleared', 'bounced', 'cancelled'] as const).map((status, index) => check(index + 3, { status }))
  vi.mocked(api.cek.list).mockResolvedValue([check(1), ...settled])
  type('Status', '')
  await screen.findByText('No 3')
  expect(screen.queryByText(/Pending Total/)).toBeNull()
  for (const { check_no } of settled) {
    const buttons = within(screen.getByText(check_no!).closest('tr')!).getAllByRole('button')
    expect(buttons.map(button => button.textContent)).toEqual(['Edit', 'Delete'])
  }

  vi.mocked(api.cek.delete).mockRejectedValue(new Error('The cash row is locked.'))
  fireEvent.click(within(screen.getByText('No 3').closest('tr')!).getByRole('button', { name: 'Delete' }))
  screen.getByText('The check for "$1,250.50" will be deleted. Are you sure?')
  pressInDialog('Yes, Delete')
  await screen.findByText('The cash row is locked.')
  expect(api.cek.delete).toHaveBeenCalledExactlyOnceWith(3)
})

test('a bounced cheque of a sale comes back as a debt only on an account; without one the sale stays unpaid', async () => {
  vi.mocked(api.removal.money).mockResolvedValue({ cashKurus: 0, dueKurus: 0, reopenedKurus: 0 })
  const ofSale = { related_sale_id: 9 }
  vi.mocked(api.cek.list).mockResolvedValue([check(1, ofSale), check(2, { ...ofSale, cari_account_id: 4 })])
  render(<Cek />)
  const warnings = []
  for (const name of ['No 1', 'No 2']) {
    const row = within((await screen.findByText(name)).closest('tr')!)
    fireEvent.click(row.getByRole('button', { name: 'Bounced' }))
    await waitFor(() => expect(screen.queryByText('Loading...')).toBeNull())
    warnings.push(screen.getByRole('dialog').querySelector('.warning')?.textContent)
    pressInDialog('Cancel')
  }
  expect(warnings).toEqual([t('cek.cancel_order_warning'), undefined])
  fireEvent.click(within(screen.getByText('No 1').closest('tr')!).getByRole('button', { name: 'Cancel' }))
  await waitFor(() => expect(api.removal.money).toHaveBeenLastCalledWith('checkCancelled', [1]))
})

test('a new cheque is checked before it is sent, in whole kuruş', async () => {
  render(<Cek />)
  press('Add New Check')
  type(/Amount/, '0')
  press('Save')
  expect(refusals()).toEqual(['Amount must be a valid number.', 'Due date is required.'])
  expect(api.cek.create).not.toHaveBeenCalled()

  type(/Amount/, '1,250.5')
  type(/Due Date/, '2027-01-31')
  type(/Check No/, ' 0048127 ')
  press('Save')
  await screen.findByText('No 1')
  expect(api.cek.create).toHaveBeenCalledExactlyOnceWith({
    check_type: 'received',
    amount_kurus: 125050,
    issue_date: todayStr(),
    due_date: '2027-01-31',
    check_no: '0048127',
    bank_name: null,
    drawer: null,
    cari_account_id: null,
    notes: null,
  })
})

test('an edited cheque keeps what the form may not touch: a locked or inactive account, an unread record', async () => {
  const stored = check(1, { source_type: 'sale', cari_account_id: 9, cari_account_name: 'Closed Ltd.' })
  vi.mocked(api.cek.get).mockResolvedValue(stored)
  render(<Cek />)
  const edit = async () => fireEvent.click((await screen.findAllByRole('button', { name: 'Edit' }))[0]!)
  await edit()
  const account = await screen.findByRole<HTMLInputElement>('combobox', { name: 'Account (Optional)' })
  expect([account.value, account.disabled]).toEqual(['Closed Ltd.', true])
  press('Save')
  await waitFor(() => expect(api.cek.update).toHaveBeenCalledOnce())
  expect(vi.mocked(api.cek.update).mock.calls[0]).toEqual([
    1,
    expect.objectContaining({ amount_kurus: 125050, due_date: '2026-03-05', cari_account_id: 9 }),
  ])

  vi.mocked(api.cek.get).mockResolvedValue(check(1, { status: 'bounced' }))
  await edit()
  await screen.findByText(/Delete the check and enter it again/)
  expect(screen.getByRole('combobox', { name: 'Account (Optional)' })).toHaveProperty('disabled', true)
  press('Cancel')

  vi.mocked(api.cek.get).mockResolvedValue(null)
  await edit()
  await screen.findByText(/saving is blocked/)
  expect(screen.getByRole('button', { name: 'Save' })).toHaveProperty('disabled', true)
})

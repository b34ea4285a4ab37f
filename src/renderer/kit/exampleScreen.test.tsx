// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CariAccountWithBalance } from '../../shared/api/cari'
import { api } from '../api'
import { setLanguage, useT } from '../i18n'
import { press, pressInDialog, refusals, type } from '../testing/user'
import { ACCOUNT_TYPE_LABELS } from '../utils/labels'
import { formatCurrency, parseAmountToKurusOrZero } from '../utils/money'
import { AddButton } from './AddButton'
import { amountError, requiredError } from './checks'
import { type Column, DataTable } from './DataTable'
import { Form } from './Form'
import { MoneyField, TextField } from './fields'
import { MessageLine } from './MessageLine'
import { SearchInput } from './SearchInput'
import { useAction } from './useAction'
import { useConfirm } from './useConfirm'
import { useDebouncedValue } from './useDebouncedValue'
import { useForm } from './useForm'
import { useRequest } from './useRequest'
import { useSelection } from './useSelection'

/** The screen that README.md shows; it must stay the same there. */

const COLUMNS: Column<CariAccountWithBalance>[] = [
  { key: 'name', header: 'common.name', cell: account => account.name, kind: 'grow', sortBy: account => account.name },
  { key: 'type', header: 'common.type', cell: account => ACCOUNT_TYPE_LABELS[account.account_type], kind: 'cut' },
  {
    key: 'balance',
    header: 'common.balance',
    cell: account => formatCurrency(account.balance.netKurus),
    kind: 'amount',
  },
]

function Accounts() {
  const [isAdding, setIsAdding] = useState(false)
  if (isAdding) return <AccountForm onClose={() => setIsAdding(false)} />
  return <AccountList onAdd={() => setIsAdding(true)} />
}

function AccountList({ onAdd }: { onAdd: () => void }) {
  const t = useT()
  const [search, setSearch] = useState('')
  const filters = { search: useDebouncedValue(search) }
  const accounts = useRequest(api.cari.list, [filters], 'cari.load_error')
  const action = useAction(accounts.reload, accounts)
  const selection = useSelection()
  const { confirm, dialog } = useConfirm()

  const remove = (account: CariAccountWithBalance) =>
    confirm({
      message: t('cari.delete_confirm'),
      confirmText: t('common.delete'),
      onConfirm: () => action.run(() => api.cari.delete(account.id), 'cari.delete_error'),
    })

  return (
    <>
      <div className="bar">
        <SearchInput placeholder={t('common.search')} value={search} onChange={setSearch} />
        <div className="push">
          <AddButton label={t('common.add')} onClick={onAdd} />
        </div>
      </div>
      <MessageLine error={action.error || accounts.error} message={action.message} />
      <DataTable
        height="fill"
        columns={COLUMNS}
        rows={accounts.data}
        isLoading={accounts.isLoading}
        filters={filters}
        selection={selection}
        bulkAction={{
          onClick: () => action.run(() => api.cari.bulkDelete([...selection.selected]), 'cari.delete_error'),
        }}
        actions={[{ label: 'common.delete', onClick: remove, isDanger: true }]}
      />
      {dialog}
    </>
  )
}

function AccountForm({ onClose }: { onClose: () => void }) {
  const t = useT()
  const form = useForm({
    initial: { name: '', opening_balance: '' },
    check: values => ({
      name: requiredError(values.name, t('cari.name_required')),
      opening_balance: amountError(values.opening_balance),
    }),
    save: values =>
      api.cari.create({ name: values.name, opening_balance_kurus: parseAmountToKurusOrZero(values.opening_balance) }),
    onSaved: onClose,
  })
  return (
    <Form form={form} title={t('menu.accounts')} onCancel={onClose}>
      <TextField {...form.field('name')} label={t('common.name')} required />
      <MoneyField {...form.field('opening_balance')} label={t('common.balance')} />
    </Form>
  )
}

vi.mock('../api', () => import('../testing/fakeApi'))

const account = (id: number, name: string, netKurus = 0) =>
  ({ id, name, account_type: 'customer', balance: { netKurus } }) as CariAccountWithBalance

beforeEach(() => {
  setLanguage('en')
  vi.clearAllMocks()
  vi.mocked(api.cari.list).mockResolvedValue([account(1, 'Yıldız', 125000), account(2, 'Ege')])
})
afterEach(cleanup)

test('the list loads, sorts, and reports until its next load why a row could not be deleted', async () => {
  render(<Accounts />)
  await screen.findByText('$1,250.00')
  const names = () =>
    screen
      .getAllByRole('row')
      .slice(1)
      .map(row => within(row).getAllByRole('cell')[1]!.textContent)
  expect(names()).toEqual(['Yıldız', 'Ege'])
  press('Name')
  press(/Name/)
  expect(names()).toEqual(['Ege', 'Yıldız'])

  vi.mocked(api.cari.delete).mockRejectedValue(new Error('Yıldız still has a balance.'))
  fireEvent.click(within(screen.getByText('Yıldız').closest('tr')!).getByRole('button', { name: 'Delete' }))
  pressInDialog('Delete')
  await screen.findByText('Yıldız still has a balance.')
  expect(api.cari.delete).toHaveBeenCalledExactlyOnceWith(1)
  vi.mocked(api.cari.list).mockReturnValue(new Promise(() => {}))
  type('Search', 'Ege')
  await waitFor(() => expect(screen.queryByRole('alert')).toBeNull())
})

test('after a row is deleted the keyboard goes on in the row that took its place', async () => {
  render(<Accounts />)
  const first = await screen.findByText('Yıldız')
  within(first.closest('tr')!).getByRole('button', { name: 'Delete' }).focus()
  fireEvent.click(document.activeElement!)
  vi.mocked(api.cari.delete).mockResolvedValue({ success: true })
  vi.mocked(api.cari.list).mockResolvedValue([account(2, 'Ege')])
  pressInDialog('Delete')
  await waitFor(() => expect(screen.queryByText('Yıldız')).toBeNull())
  expect(document.activeElement?.closest('tr')?.textContent).toContain('Ege')
  expect(document.activeElement?.textContent).toBe('Delete')
})

test('after a bulk delete the keyboard goes on from the table', async () => {
  render(<Accounts />)
  fireEvent.click((await screen.findAllByLabelText('Select row'))[0]!)
  screen.getByRole('button', { name: 'Bulk Delete' }).focus()
  vi.mocked(api.cari.list).mockResolvedValue([account(2, 'Ege')])
  press('Bulk Delete')
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('table').parentElement))
})

test('the form shows errors at their fields, saves once, and asks before typed values are thrown away', async () => {
  render(<Accounts />)
  press('Add')
  const name = screen.getByLabelText(/Name/)
  const amount = screen.getByLabelText(/Balance/)
  expect(document.activeElement).toBe(name)

  fireEvent.change(amount, { target: { value: '12abc' } })
  press('Save')
  expect(refusals()).toEqual(['Account name cannot be empty.', 'Amount must be a valid number.'])
  expect(document.activeElement).toBe(name)
  expect(api.app.setUnsavedForm).toHaveBeenLastCalledWith(true)

  press('Cancel')
  pressInDialog('Cancel')

  let finish = (_: unknown) => {}
  vi.mocked(api.cari.create).mockReturnValue(new Promise(resolve => (finish = resolve as typeof finish)))
  fireEvent.change(name, { target: { value: 'Öztürk' } })
  fireEvent.change(amount, { target: { value: '1,250.5' } })
  fireEvent.submit(name.closest('form')!)
  fireEvent.submit(name.closest('form')!)
  expect(api.cari.create).toHaveBeenCalledExactlyOnceWith({ name: 'Öztürk', opening_balance_kurus: 125050 })
  finish(account(3, 'Öztürk'))
  await waitFor(() => expect(screen.queryByLabelText(/Balance/)).toBeNull())
  expect(api.app.setUnsavedForm).toHaveBeenLastCalledWith(false)
})

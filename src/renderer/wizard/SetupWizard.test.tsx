// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CashAccount, CashTransaction } from '../../shared/api/kasa'
import type { ProductRecord } from '../../shared/api/stok'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { type } from '../testing/user'
import { setCurrencyOverride } from '../utils/money'
import { SetupWizard } from './SetupWizard'

vi.mock('../api', () => import('../testing/fakeApi'))

const { accounts } = api.kasa
const onComplete = vi.fn()

beforeEach(() => {
  vi.resetAllMocks()
  setLanguage('en')
  setCurrencyOverride(null)
  vi.mocked(accounts.list).mockResolvedValue([
    { id: 7, name: 'Ana Kasa', account_type: 'kasa', is_default: 1 } as CashAccount,
  ])
  render(<SetupWizard onComplete={onComplete} />)
})
afterEach(cleanup)

async function goTo(heading: string) {
  while (!screen.queryByRole('heading', { name: heading })) await press('Next')
}

async function press(button: string) {
  fireEvent.click(screen.getByRole('button', { name: button }))
  await waitFor(() => expect(screen.queryByText('Please wait...')).toBeNull())
}

test('a currency is stored when it differs from the language, and taken back when it no longer does', async () => {
  await goTo('Choose your currency')
  await press('Next')
  expect(api.app.currency.set).not.toHaveBeenCalled()

  await press('Back')
  type('Currency', 'eur')
  await press('Next')
  await press('Back')
  type('Currency', 'usd')
  await press('Next')
  expect(vi.mocked(api.app.currency.set).mock.calls).toEqual([[{ symbol: '€', code: 'EUR' }], [{ reset: true }]])
})

test('company details that were stored and then emptied are cleared in the core too', async () => {
  await goTo('Company details')
  await press('Next')
  expect(api.app.company.set).not.toHaveBeenCalled()

  await press('Back')
  type('Company name', ' Yıldız ')
  await press('Next')
  await press('Back')
  type('Company name', '')
  await press('Next')
  const blank = { name: '', address: '', phone: '', taxOffice: '', taxNumber: '' }
  expect(vi.mocked(api.app.company.set).mock.calls).toEqual([[{ ...blank, name: 'Yıldız' }], [blank]])
})

test('the cash step renames the account that exists and adds only what is still missing after a failure', async () => {
  await goTo('Your first cash account')
  type('Opening balance', '-5')
  await press('Next')
  screen.getByText('Opening balance must be a valid amount (zero or positive).')
  expect(accounts.list).not.toHaveBeenCalled()

  type('Opening balance', '1,250.50')
  fireEvent.click(screen.getByLabelText(/POS/))
  fireEvent.click(screen.getByLabelText(/bank account/))
  vi.mocked(accounts.create).mockImplementationOnce(async () => ({}) as CashAccount)
  vi.mocked(accounts.create).mockRejectedValueOnce(new Error('The disk is full.'))
  await press('Next')
  screen.getByText('The disk is full.')

  await press('Next')
  screen.getByRole('heading', { name: 'Sample data' })
  expect(vi.mocked(accounts.update).mock.calls).toEqual([
    [7, { name: 'Main Cash', account_type: 'kasa', opening_balance_kurus: 125050 }],
  ])
  expect(vi.mocked(accounts.create).mock.calls.map(([account]) => account.name)).toEqual(['POS', 'Bank', 'Bank'])
})

test('an unreadable account list creates no second default account', async () => {
  vi.mocked(accounts.list).mockRejectedValue(new Error('Request failed.'))
  await goTo('Your first cash account')
  await press('Next')
  screen.getByText('The cash account could not be created. You can try again or skip this step.')
  expect(accounts.create).not.toHaveBeenCalled()
})

test('samples come once, in the chosen language and the chosen account, and a refused one stops nothing', async () => {
  await press('Türkçe')
  while (!screen.queryByLabelText('Örnek veri ekle')) {
    fireEvent.click(screen.getByRole('button', { name: 'İleri' }))
    await waitFor(() => expect(screen.queryByText('Lütfen bekleyin...')).toBeNull())
  }
  vi.mocked(api.cari.create).mockRejectedValue(new Error('refused'))
  vi.mocked(api.stok.products.create).mockResolvedValue({} as ProductRecord)
  vi.mocked(api.kasa.create).mockResolvedValue({} as CashTransaction)
  fireEvent.click(screen.getByLabelText('Örnek veri ekle'))
  fireEvent.click(screen.getByRole('button', { name: 'İleri' }))
  await screen.findByRole('button', { name: 'Kullanmaya başla' })
  fireEvent.click(screen.getByRole('button', { name: 'Geri' }))
  fireEvent.click(screen.getByRole('button', { name: 'İleri' }))
  await screen.findByRole('button', { name: 'Kullanmaya başla' })

  expect(api.cari.create).toHaveBeenCalledTimes(3)
  expect(api.stok.products.create).toHaveBeenCalledTimes(5)
  const entries = vi.mocked(api.kasa.create).mock.calls.map(([entry]) => entry)
  expect(entries.map(entry => [entry.description, entry.amount_kurus, entry.cash_account_id]).slice(0, 3)).toEqual([
    ['Örnek gelir 1', 5000, 7],
    ['Örnek gider 1', 10000, 7],
    ['Örnek gelir 2', 15000, 7],
  ])
  expect(entries).toHaveLength(10)
})

test('a setup that cannot be finished offers another try and a way on', async () => {
  vi.mocked(api.app.setup.setCompleted).mockRejectedValue(new Error(''))
  await goTo('You are all set')
  await press('Get started')
  await press('Try again')
  expect(onComplete).not.toHaveBeenCalled()
  await press('Continue anyway')
  expect(onComplete).toHaveBeenCalledOnce()
})

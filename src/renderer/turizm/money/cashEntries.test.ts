// @vitest-environment happy-dom
import { cleanup, fireEvent, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../../api'
import { press, refusals } from '../../testing/user'
import { answer, fillIn, openTab, startOffice, TOTALS, TOUR } from '../testRecords'

vi.mock('../../api', () => import('../../testing/fakeApi'))

beforeEach(startOffice)
afterEach(cleanup)

test.each([
  ['commission', { category: 'commission', description: 'Commission', accrue_payable: true }],
  ['service', { category: 'hotel', description: 'Service fee', accrue_payable: true }],
  ['advance', { category: 'hotel', description: 'Advance / account payment', accrue_payable: false }],
])('an agency is paid for the reason %s, and its balance is read again', async (reason, entry) => {
  const agency = { id: 4, name: 'İpekyolu', balance: { type: 'none' } }
  answer(api.cari.list, [agency])
  answer(api.turizm.agencyCash, TOTALS)
  await openTab('Agencies')
  // Were the key not used up, it would press the button that takes the focus in the detail.
  expect(fireEvent.keyDown((await screen.findByText('İpekyolu')).closest('tr')!, { key: 'Enter' })).toBe(false)
  press('Add Expense')
  fillIn({ 'Payment Reason': 'service', Category: 'hotel', Amount: '500' })
  fillIn({ 'Payment Reason': reason })
  answer(api.cari.list, [{ ...agency, balance: { type: 'debt', amountKurus: 500_00 } }])
  press('Save')
  await screen.findByText(/They owe/)
  expect(vi.mocked(api.kasa.createLinked).mock.calls).toMatchObject([
    [{ ...entry, transaction_type: 'expense', cari_account_id: 4, amount_kurus: 500_00 }],
  ])
})

test('a collection from an agency goes to the tour chosen last, and a settled tour offers none', async () => {
  const { list, recordAgencyPayment } = api.turizm.tours
  const owing = (...rests: number[]) =>
    rests.map((agency_remaining_kurus, index) => ({ ...TOUR, id: index + 1, agency_remaining_kurus }))
  const collectButtons = () => screen.queryAllByRole('button', { name: 'Collect' })
  answer(api.cari.list, [{ id: 4, name: 'İpekyolu', balance: { type: 'none' } }])
  answer(api.turizm.agencyCash, TOTALS)
  answer(list, owing(800_00, 250_00))
  await openTab('Agencies')
  fireEvent.click(await screen.findByText('İpekyolu'))
  await screen.findByText('Agency Tours')

  fireEvent.click(collectButtons()[0]!)
  fillIn({ Amount: '800' })
  fireEvent.click(collectButtons()[1]!)
  expect(screen.getByLabelText(/^Amount/)).toHaveProperty('value', '')
  press('Full Remaining')
  answer(list, owing(800_00, 0))
  press('Confirm')
  await waitFor(() => expect(collectButtons()).toHaveLength(1))
  expect(vi.mocked(recordAgencyPayment).mock.calls).toMatchObject([[2, { amount_kurus: 250_00 }]])
})

test('an agency with a broken e-mail address is refused', async () => {
  answer(api.cari.list, [])
  await openTab('Agencies', 'Add Agency')
  fillIn({ 'Agency Name': 'Ege', Email: 'ege.com' })
  press('Save')
  expect(refusals()).toEqual([expect.stringMatching(/email/)])
  fillIn({ Email: 'info@ege.com' })
  press('Save')
  await screen.findByRole('button', { name: 'Add Agency' })
  expect(api.cari.create).toHaveBeenCalledWith(expect.objectContaining({ name: 'Ege', account_type: 'agency' }))
})

test('each provider’s total is that of its own incomes, from rows that are loaded once', async () => {
  const entries = [
    ['THY', 'income', 100],
    ['THY', 'expense', 20],
    ['thy', 'income', 3],
    ['other', 'income', 4],
    [null, 'income', 50],
  ]
  answer(
    api.turizm.airlineEntries,
    entries.map(([provider, transaction_type, amount], id) => ({
      id,
      provider,
      transaction_type,
      amount_kurus: Number(amount) * 100,
    })),
  )
  await openTab('Airline Revenue')
  await screen.findByText('$157.00')
  press('THY')
  expect(screen.getByText('THY Total Revenue').nextSibling?.textContent).toBe('$100.00')
  press('Other')
  screen.getByText('$7.00')
  expect(api.turizm.airlineEntries).toHaveBeenCalledTimes(1)

  press('Add Entry')
  fillIn({ Amount: '5', 'Provider Name': ' Anadolu ' })
  press('Save')
  await waitFor(() => expect(api.turizm.airlineEntries).toHaveBeenCalledTimes(2))
  expect(vi.mocked(api.kasa.create).mock.calls).toMatchObject([[{ category: 'airline_revenue', provider: 'Anadolu' }]])
})

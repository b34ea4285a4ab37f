// @vitest-environment happy-dom
import { cleanup, fireEvent, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../../api'
import { press, pressInDialog, refusals } from '../../testing/user'
import { todayStr } from '../../utils/dates'
import { answer, fillIn, openTab, startOffice, storeService, storeTour, TABS } from '../testRecords'

vi.mock('../../api', () => import('../../testing/fakeApi'))

beforeEach(startOffice)
afterEach(cleanup)

const { participants } = api.turizm
const PERSON = {
  id: 3,
  full_name: 'Ayşe',
  price_kurus: 900_00,
  paid_kurus: 300_00,
  remaining_kurus: 600_00,
  cari_account_id: null,
}

test('a rest needs an account; a second attempt of one dialog is the same request to the core', async () => {
  vi.mocked(participants.create).mockRejectedValueOnce(new Error('SQLITE_BUSY: database is locked'))
  await openTab('Tours', 'Detail', 'Add Participant')
  fillIn({ 'Full Name': 'Can' })
  press('Save')
  expect(refusals()).toEqual(['You must select an account for the remaining balance.'])

  press('Paid in Full')
  expect(refusals()).toEqual([])
  await screen.findByLabelText('Payment Method')
  press('Save')
  await screen.findByText('The participant could not be saved.')
  press('Save')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  const [first, second] = vi.mocked(participants.create).mock.calls.map(([data]) => data)
  expect(first).toMatchObject({
    tour_id: 7,
    price_kurus: 1000_00,
    request_id: expect.any(String),
    payment: { paid_kurus: 1000_00, cash_account_id: 1, payment_date: todayStr() },
  })
  expect(second).toEqual(first)
  expect(api.turizm.tours.summary).toHaveBeenCalledTimes(2)
})

test.each([
  ['-1', /^Amount must be/],
  ['299', /^The price cannot be lowered .*\$300\.00/],
  ['301', /^This participant has collections and no account/],
])('somebody who has paid without an account is refused the price %s', async (price, refusal) => {
  answer(participants.list, [PERSON])
  await openTab('Tours', 'Detail')
  await screen.findByText('Ayşe')
  fireEvent.click(screen.getAllByRole('button', { name: 'Edit' })[1]!)
  fillIn({ Price: price })
  press('Save')
  expect(refusals()).toEqual([expect.stringMatching(refusal)])
})

test('a payment without a date is left to the core, and the people replace the record’s own collection', async () => {
  storeService('hotel', { participant_count: 1 })
  answer(participants.list, [PERSON])
  await openTab(TABS.hotel, 'Detail', 'Add Payment', 'Full Remaining')
  expect(screen.queryByRole('button', { name: 'Confirm Payment' })).toBeNull()
  fillIn({ Date: '' })
  press('Save')
  await waitFor(() => expect(participants.list).toHaveBeenCalledTimes(2))
  expect(participants.list).toHaveBeenLastCalledWith({ hotel_reservation_id: 7 })
  expect(vi.mocked(participants.addPayment).mock.calls).toMatchObject([
    [3, { amount_kurus: 600_00, date: null, request_id: expect.any(String) }],
  ])
})

test('on an agency tour a participant has no price', async () => {
  storeTour({ agency_cari_account_id: 4 })
  await openTab('Tours', 'Detail', 'Add Participant')
  expect(screen.getByLabelText('Price')).toMatchObject({ value: '', readOnly: true })
  expect(screen.queryByText('Paid in Full')).toBeNull()
})

test('the first person of a paid record is asked about', async () => {
  storeService('hotel', { payment_status: 'odendi' })
  await openTab(TABS.hotel, 'Detail', 'Add Guest')
  screen.getByRole('dialog', { name: 'Add First Person' })
  pressInDialog('Continue')
  screen.getByRole('dialog', { name: 'New Participant' })
})

test("a service's first person takes over its open debt, so a mere name wipes out none", async () => {
  storeService('hotel', { remaining_kurus: 900_00, cari_account_id: 4, cari_name: 'Kemal' })
  await openTab(TABS.hotel, 'Detail', 'Add Guest')
  fillIn({ 'Full Name': 'Can' })
  press('Save')
  await waitFor(() => expect(participants.create).toHaveBeenCalledOnce())
  expect(vi.mocked(participants.create).mock.calls).toMatchObject([[{ price_kurus: 900_00, cari_account_id: 4 }]])
})

test('deleting one of several people names what his account owes', async () => {
  storeService('hotel', { participant_count: 2 })
  answer(participants.list, [
    { ...PERSON, cari_account_id: 4, paid_kurus: 0 },
    { ...PERSON, id: 4, full_name: 'Can' },
  ])
  await openTab(TABS.hotel, 'Detail')
  await screen.findByText('Can')
  fireEvent.click(screen.getAllByRole('button', { name: 'Delete' })[1]!)
  screen.getByText('Unpaid receivables deleted as well: $600.00.')
})

test.each([
  [{ manual_sold_pax: 20 }, 1, /entered manually earlier \(20\)/],
  [{ manual_sold_pax: 0 }, 1, /to zero/],
  [{ manual_sold_pax: 20 }, 2, null],
  [{ agency_cari_account_id: 4 }, 1, null],
])('deleting from a tour %o with %i people warns of %s', async (tour, count, warning) => {
  storeTour(tour)
  answer(participants.list, [PERSON, { ...PERSON, id: 4, full_name: 'Can' }].slice(0, count))
  await openTab('Tours', 'Detail')
  await screen.findByText('Ayşe')
  fireEvent.click(screen.getAllByRole('button', { name: 'Delete' })[1]!)
  expect(screen.queryByText(warning ?? /last participant/) !== null).toBe(warning !== null)
  pressInDialog('Delete')
  await waitFor(() => expect(participants.delete).toHaveBeenCalledWith(3))
})

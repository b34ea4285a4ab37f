// @vitest-environment happy-dom
import { cleanup, fireEvent, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../../api'
import { press, pressInDialog, refusals } from '../../testing/user'
import { todayStr } from '../../utils/dates'
import { answer, fillIn, openTab, startOffice, storeService, TABS } from '../testRecords'

vi.mock('../../api', () => import('../../testing/fakeApi'))

beforeEach(startOffice)
afterEach(cleanup)

const { hotel } = api.turizm
const INVALID = 'Amount must be a valid number.'
const STAY = { 'Hotel Name': ' Ege ', 'Check-in': '2026-03-01', 'Check-out': '2026-03-04' }
const RENTAL = { 'Vehicle D': 'Van', Start: '2026-03-01', End: '2026-03-01' }
const POLICY = { Insured: 'Selin', 'Insurance C': 'Güven', Start: '2026-03-02', End: '2026-03-01' }
const APPLICATION = { Applicant: 'Can', Country: 'Italy', 'Application D': '2026-03-01', 'Visa Fee': '900' }
const ADD = {
  hotel: 'New Reservation',
  vehicle: 'New Vehicle Rental',
  insurance: 'New Insurance Policy',
  visa: 'New Visa Application',
}

test('the list searches by the trimmed text, and a refused bulk delete keeps the ticks', async () => {
  vi.mocked(hotel.bulkDelete).mockRejectedValue(new Error('It has payments.'))
  await openTab(TABS.hotel)
  fireEvent.click(await screen.findByLabelText('Select row'))
  press('Bulk Delete')
  pressInDialog('Bulk Delete')
  await screen.findByText('It has payments.')
  expect(hotel.bulkDelete).toHaveBeenCalledWith([7])
  expect(screen.getByLabelText('Select row')).toHaveProperty('checked', true)

  answer(hotel.list, [])
  fillIn({ Search: ' pal ' })
  await screen.findByText('No records found.')
  expect(hotel.list).toHaveBeenLastCalledWith({ search: 'pal' })
  await waitFor(() => expect(refusals()).toEqual([]))
})

test.each([
  [
    'hotel',
    { ...STAY, 'Room Count': '2', Nightly: '1500', Deposit: '20' },
    '$9,000.00',
    { hotel_name: 'Ege', room_count: 2, pax: 1, price_per_night_kurus: 1500_00, paid_kurus: 20_00 },
  ],
  ['vehicle', { ...RENTAL, Daily: '80' }, '$80.00', { vehicle_desc: 'Van', plate: null, daily_rate_kurus: 80_00 }],
  ['insurance', { ...POLICY, Premium: '50', Commission: '5' }, '', { premium_kurus: 50_00, commission_kurus: 5_00 }],
  [
    'visa',
    { ...APPLICATION, 'Amount Received': '900' },
    '',
    { fee_kurus: 900_00, status: 'beklemede', payment: { paid_kurus: 900_00, payment_date: todayStr() } },
  ],
] as const)('a new %s is previewed and sent once', async (kind, typed, total, payload) => {
  await openTab(TABS[kind], ADD[kind])
  fillIn(typed)
  if (total) screen.getByDisplayValue(total)
  press('Save')
  press('Save')
  await screen.findByRole('table')
  expect(vi.mocked(api.turizm[kind].create).mock.calls).toMatchObject([[{ ...payload, cari_account_id: null }]])
})

test.each([
  ['hotel', { ...STAY, 'Check-out': '2026-03-01' }, ['Check-out date must be after check-in date.']],
  ['hotel', { ...STAY, 'Check-out': '' }, ['Check-in and check-out dates are required.']],
  [
    'hotel',
    { ...STAY, Pax: '0', 'Room Count': '1.5', Nightly: '-1' },
    [expect.any(String), expect.any(String), INVALID],
  ],
  ['vehicle', { ...RENTAL, End: '2026-02-28', Daily: '-1' }, ['End date cannot be before start date.', INVALID]],
  ['insurance', { ...POLICY, Premium: '-1', Commission: '-1', Deposit: 'x' }, [INVALID, INVALID, INVALID]],
  ['visa', { ...APPLICATION, 'Amount Received': '899' }, ['Select an account for the remaining fee.']],
  ['visa', { ...APPLICATION, 'Amount Received': '901' }, ['The upfront payment cannot exceed the visa fee.']],
  ['visa', { ...APPLICATION, 'Visa Fee': '-1', 'Amount Received': '5' }, ['The visa fee must be zero or positive.']],
] as const)('a %s of %o is refused', async (kind, typed, expected) => {
  await openTab(TABS[kind], ADD[kind])
  fillIn(typed)
  press('Save')
  expect(refusals()).toEqual(expected)
  expect(api.turizm[kind].create).not.toHaveBeenCalled()
})

test.each([
  [{}, {}, []],
  [{}, { 'Visa Fee': '901' }, ['Select an account for the remaining fee.']],
  [{}, { 'Visa Fee': '299' }, ['The fee cannot be lowered below the amount already collected ($300.00).']],
  [{ participant_count: 1 }, { 'Visa Fee': '299' }, []],
])('a stored walk-in visa %o changed by %o', async (stored, typed, expected) => {
  storeService('visa', stored)
  await openTab(TABS.visa, 'Edit')
  await screen.findByDisplayValue('Italy')
  expect(screen.queryByRole('option', { name: 'Delivered' })).toBeNull()
  fillIn(typed)
  press('Save')
  expect(refusals()).toEqual(expected)
})

test.each([
  [{ cari_account_id: 4 }, true, /cannot be changed/],
  [{ cari_account_id: 4, paid_kurus: 0 }, false, /must be collected upfront/],
  [{}, false, /posted to it as collections/],
])('the account of a delivered visa %o is locked: %s', async (stored, isLocked, hint) => {
  storeService('visa', { ...stored, status: 'teslim_edildi' })
  await openTab(TABS.visa, 'Edit')
  await screen.findByText(hint)
  expect(screen.getByLabelText('Account')).toHaveProperty('disabled', isLocked)
  fillIn({ Status: 'onaylandi' })
  screen.getByRole('option', { name: 'Delivered' })
})

test('guests lock the pax of their stay', async () => {
  storeService('hotel', { participant_count: 2 })
  await openTab(TABS.hotel, 'Edit')
  expect(await screen.findByLabelText('Pax Count')).toHaveProperty('readOnly', true)
})

test('a collection that the first guest closed stays closed when the last one goes', async () => {
  await openTab(TABS.hotel, 'Detail', 'Confirm Payment', 'Add Guest')
  fillIn({ 'Full Name': 'Can' })
  storeService('hotel', { participant_count: 1 })
  answer(api.turizm.participants.list, [{ id: 3, full_name: 'Can', price_kurus: 0, paid_kurus: 0, remaining_kurus: 0 }])
  press('Save')
  await screen.findByText('Can')
  await screen.findByText('Add Movement')

  storeService('hotel')
  answer(api.turizm.participants.list, [])
  fireEvent.click(screen.getAllByRole('button', { name: 'Delete' })[1]!)
  pressInDialog('Delete')
  await screen.findByRole('button', { name: 'Confirm Payment' })
  expect(screen.queryByLabelText(/^Amount Collected/)).toBeNull()
})

test('an edit keeps an account and a tour that are no longer offered, and a refusal keeps what was typed', async () => {
  storeService('hotel', { cari_account_id: 9, cari_name: 'Gone', tour_id: 3, tour_name: 'Old' })
  vi.mocked(hotel.update).mockRejectedValue(new Error('Too low.'))
  await openTab(TABS.hotel, 'Edit')
  await screen.findByDisplayValue('Gone')
  screen.getByDisplayValue('Old')
  fillIn({ Nightly: '10' })
  press('Save')
  await screen.findByText('Too low.')
  expect(hotel.update).toHaveBeenCalledWith(7, expect.objectContaining({ cari_account_id: 9, tour_id: 3 }))
  screen.getByDisplayValue('10')
})

test('a record that is gone can neither be saved over nor shown', async () => {
  answer(hotel.get, null)
  answer(hotel.summary, null)
  await openTab(TABS.hotel, 'Edit')
  await screen.findByText('Could not load reservation details.')
  expect(screen.getByRole('button', { name: 'Save' })).toHaveProperty('disabled', true)
  press('Cancel')
  fireEvent.click(await screen.findByRole('button', { name: 'Detail' }))
  await screen.findByText('Could not load reservation details.')
  press('Back to List')
  await screen.findByText('Ege Palas')
})

test('a same-day rental is listed as one day', async () => {
  await openTab(TABS.vehicle)
  await screen.findByText('1 day')
})

test.each([
  ['hotel', true, {}],
  ['vehicle', true, {}],
  ['insurance', true, {}],
  ['visa', false, { cash_account_id: 1 }],
] as const)('the rest of a %s is collected once, and no more than it', async (kind, hasCommission, account) => {
  await openTab(TABS[kind], 'Detail')
  await screen.findByText('Confirm Payment')
  expect(screen.queryByText('Add Commission') !== null).toBe(hasCommission)
  press('Confirm Payment')
  await screen.findByText('Total Amount: $900.00 · Collected: $300.00 · Remaining: $600.00')
  fillIn({ 'Amount Collected': '600.01', Date: '' })
  press('Confirm')
  expect(refusals()).toEqual(['The amount cannot exceed the remaining balance.', 'Payment date is required.'])

  fillIn({ Date: '2026-03-05' })
  press('Full Remaining')
  storeService(kind, { remaining_kurus: 0 })
  press('Confirm')
  press('Confirm')
  await screen.findByText('Add Movement')
  await waitFor(() => expect(screen.queryByText('Confirm Payment')).toBeNull())
  expect(vi.mocked(api.turizm[kind].confirmPayment).mock.calls).toEqual([
    [7, { amount_kurus: 600_00, transaction_date: '2026-03-05', payment_type: null, ...account }],
  ])
})

test.each([
  ['vehicle', 'Add Commission', { vehicle_rental_id: 7, category: 'commission' }],
  ['insurance', 'Add Commission', { insurance_id: 7, category: 'commission' }],
  ['visa', 'Add Movement', { visa_application_id: 7, category: null }],
] as const)('on a %s, "%s" links its entry to the record', async (kind, button, link) => {
  await openTab(TABS[kind], 'Detail', button)
  fillIn({ Amount: '12' })
  press('Save')
  await screen.findByRole('button', { name: button })
  expect(vi.mocked(api.kasa.create).mock.calls).toMatchObject([
    [{ ...link, transaction_type: 'income', amount_kurus: 12_00 }],
  ])
})

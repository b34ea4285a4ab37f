// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../../api'
import { chooseTab, press, refusals } from '../../testing/user'
import { answer, fillIn, openTab, startOffice, storeTour, TOUR } from '../testRecords'

vi.mock('../../api', () => import('../../testing/fakeApi'))

beforeEach(startOffice)
afterEach(cleanup)

const { tours } = api.turizm

test('the list marks tours that are full or nearly so', async () => {
  const seats = [
    [10, 8],
    [10, 9],
    [9, 8],
    [10, 12],
  ]
  answer(
    tours.list,
    seats.map(([capacity, sold_pax], id) => ({ ...TOUR, id, capacity, sold_pax })),
  )
  await openTab('Tours')
  const cells = await screen.findAllByText(/persons/)
  expect(cells.map(cell => [cell.textContent, cell.closest('div')!.className])).toEqual([
    ['8 / 10 persons', ''],
    ['9 / 10 persons', 'alert'],
    ['8 / 9 persons', ''],
    ['12 / 10 persons (Full)', 'out'],
  ])
})

test('a new event takes its type from the tab and leads back to the list; the open tab drops a form', async () => {
  await openTab('Other Events', 'New Event')
  expect(tours.list).toHaveBeenLastCalledWith({ types: ['ozel_gezi', 'diger'] })
  fillIn({ Name: 'Boat', Capacity: '0', Sold: '1.5', Price: '-1' })
  press('Save')
  expect(refusals()).toHaveLength(3)
  fillIn({ Capacity: '', Sold: '', Price: '' })
  press('Save')
  fireEvent.click(await screen.findByRole('button', { name: 'New Event' }))
  expect(vi.mocked(tours.create).mock.calls).toMatchObject([[{ type: 'ozel_gezi', capacity: null, sold_pax: 0 }]])

  fillIn({ Name: 'Dropped' })
  chooseTab('Other Events')
  await screen.findByText('Kapadokya')
})

test('an agency brings the typed count back and is owed a commission; the edit ends in the detail', async () => {
  storeTour({ sold_pax: 1, manual_sold_pax: 10 })
  answer(api.turizm.participants.list, [{ id: 1 }])
  await openTab('Tours', 'Edit')
  expect(await screen.findByLabelText('Sold Seats')).toMatchObject({ value: '1', readOnly: true })
  fillIn({ Agency: 'ipek' })
  fireEvent.click(await screen.findByRole('option', { name: 'İpekyolu' }))
  fillIn({ 'Agency commission': '101' })
  press('Save')
  expect(refusals()).toEqual(['The commission rate must be between 0% and 100%.'])

  fillIn({ 'Agency commission': '12,5' })
  screen.getByText('Commission 1,250.00 · Net receivable from agency 8,750.00')
  press('Save')
  await screen.findByText('Download Voucher PDF')
  expect(vi.mocked(tours.update).mock.calls).toMatchObject([
    [7, { sold_pax: 10, agency_cari_account_id: 4, agency_commission_bp: 1250 }],
  ])
})

test('the question names the money of every tour that goes', async () => {
  answer(tours.list, [TOUR, { ...TOUR, id: 8 }])
  vi.mocked(api.removal.money).mockImplementation(async (_, ids) => {
    return { cashKurus: ids.length * 100_00, dueKurus: 0, reopenedKurus: 0 }
  })
  await openTab('Tours')
  fireEvent.click(await screen.findByLabelText('Select all'))
  press('Bulk Delete')
  await screen.findByText(/\$200\.00/)
})

test('the first participant is asked about the income that he cancels', async () => {
  const income = { category: 'turizm_tur', transaction_type: 'income', amount_kurus: 250_00 }
  const transactions = [
    { ...income, id: 1 },
    { ...income, id: 2, is_cancelled: 1 },
  ]
  storeTour({}, { transactions })
  await openTab('Tours', 'Detail', 'Add Participant')
  screen.getByText(/^The automatic income of this tour \(\$250\.00\)/)
})

test('a tour that could not be read is not saved over', async () => {
  vi.mocked(tours.get).mockRejectedValue(new Error(''))
  await openTab('Tours', 'Edit')
  await screen.findByText('Could not load tour details.')
  expect(screen.getByRole('button', { name: 'Save' })).toHaveProperty('disabled', true)
})

// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CustomerRequest, PropertyRecord } from '../../../shared/api/emlak'
import { api } from '../../api'
import { setLanguage } from '../../i18n'
import { chooseTab, isDisabled, press, pressInDialog, type } from '../../testing/user'
import { Emlak } from '../Emlak'
import { RequestForm } from './RequestForm'
import { RequestList } from './RequestList'

// Replaces the api for the components too, so the answers set on requests and properties below are
// the ones the screens receive.
vi.mock('../../api', () => import('../../testing/fakeApi'))

const { requests, properties } = api.emlak
/**
 * Cast because only the fields these tests depend on are filled in.
 */
const REQUEST = { id: 3, customer_name: 'Ayşe', request_type: 'kiralik', status: 'aktif' } as CustomerRequest
const FLAT = { id: 7, title: 'Flat', status: 'kiralik', transaction_status: 'portfoy' } as PropertyRecord

// Buttons, tabs and messages are looked up by their English texts, so the language must be set
// before each render.
beforeEach(() => setLanguage('en'))
afterEach(() => {
  cleanup()
  // Takes away the answers a test has set, so each test has to set up the calls it depends on.
  vi.resetAllMocks()
})

test('the chosen property is let to the customer, and then fulfils the request', async () => {
  vi.mocked(api.cari.listNames).mockResolvedValue([])
  vi.mocked(requests.list).mockResolvedValue([REQUEST])
  vi.mocked(requests.get).mockResolvedValue(REQUEST)
  vi.mocked(properties.list).mockResolvedValue([FLAT])
  vi.mocked(properties.get).mockResolvedValue(FLAT)
  vi.mocked(properties.update).mockResolvedValue({ ...FLAT, transaction_status: 'kiralandi' })
  render(<Emlak />)
  screen.getByRole('tab', { name: 'Customer Requests' }).click()
  // Each button appears only after the step before it has loaded, so the loop waits for one before
  // pressing it.
  for (const name of ['Link to Property', 'Choose', 'Save']) {
    await screen.findByRole('button', { name })
    press(name)
  }
  // Request 3 is linked to property 7. This call follows the asynchronous save of the property,
  // hence the wait.
  await waitFor(() => expect(requests.linkToProperty).toHaveBeenCalledWith(3, 7))
  const tenant = { transaction_status: 'kiralandi', tenant_name: 'Ayşe' }
  expect(properties.update).toHaveBeenCalledWith(7, expect.objectContaining(tenant))
})

test('a save that ends after its form was left changes nothing on the screen', async () => {
  let finish = (_saved: PropertyRecord) => {}
  vi.mocked(properties.list).mockResolvedValue([FLAT])
  // The save stays pending until finish is called. A promise runs its executor at once, so finish
  // is the real resolver as soon as this line is done.
  vi.mocked(properties.create).mockReturnValue(new Promise(resolve => (finish = resolve)))
  render(<Emlak />)
  press('Add New Property')
  type(/^Title/, 'Flat')
  press('Save')
  chooseTab('Customer Requests')
  pressInDialog('Yes, Leave')
  press('New Request')
  type(/^Customer/, 'Ayşe')
  // Ends the old save while the request form is open; act lets the resulting updates settle before
  // the next line looks at the screen.
  await act(async () => finish(FLAT))
  // Throws if the typed name is gone, so the lookup itself is the assertion.
  screen.getByDisplayValue('Ayşe')
})

test('the choice of a property stays while a search hides its request', async () => {
  // Any search text empties the list, while get still answers; the panel can stay only because its
  // request is read by itself.
  vi.mocked(requests.list).mockImplementation(async ({ search } = {}) => (search ? [] : [REQUEST]))
  vi.mocked(requests.get).mockResolvedValue(REQUEST)
  vi.mocked(properties.list).mockResolvedValue([FLAT])
  render(<RequestList onLinkProperty={() => {}} onOpenProperty={() => {}} />)
  await screen.findByRole('button', { name: 'Link to Property' })
  press('Link to Property')
  const choose = await screen.findByRole('button', { name: 'Choose' })
  fireEvent.change(screen.getByPlaceholderText('Search name, phone or area'), { target: { value: 'Ali' } })
  // Waiting for the empty text makes sure the delayed search has reached the list.
  await screen.findByText('No requests yet.')
  // Checks the very element found earlier, so a panel that was closed and built anew would fail
  // too.
  expect(choose.isConnected).toBe(true)
})

test('a request that could not be read cannot be saved over', async () => {
  vi.mocked(requests.get).mockRejectedValue(new Error('No answer.'))
  render(<RequestForm id={3} onDone={() => {}} />)
  await screen.findByText('No answer.')
  expect(isDisabled('Save')).toBe(true)
})

test('a negative budget is refused at its field, and a fulfilled request is saved without a status', async () => {
  vi.mocked(requests.get).mockResolvedValue({ ...REQUEST, status: 'karsilandi' })
  render(<RequestForm id={3} onDone={() => {}} />)
  await screen.findByText('Edit Request')
  type('Budget (min)', '-5')
  press('Save')
  // The refused field gets the focus, which shows that the check stopped the save there.
  expect(document.activeElement).toHaveProperty('name', 'budget_min_str')
  type('Budget (min)', '5')
  press('Save')
  await waitFor(() => expect(requests.update).toHaveBeenCalledOnce())
  const [, fields] = vi.mocked(requests.update).mock.calls[0]!
  // An amount of 5 is saved as 500 kuruş. The key itself is tested, because a status sent as
  // undefined would still be present in the object.
  expect([fields.budget_min_kurus, 'status' in fields]).toEqual([5_00, false])
})

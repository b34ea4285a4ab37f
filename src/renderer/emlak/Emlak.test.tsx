// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PropertyRecord, RentMonthReport, UnpaidRent } from '../../shared/api/emlak'
import type { CashAccount } from '../../shared/api/kasa'
import { api } from '../api'
import { setLanguage } from '../i18n'
import { isDisabled, press, pressInDialog, type } from '../testing/user'
import { PropertyDetail } from './detail/PropertyDetail'
import { commissionPayer } from './form/commissionPayer'
import { commissionFromRate } from './form/commissionState'
import { PropertyForm } from './form/PropertyForm'
import { toPropertyFields, toPropertyFormValues, withConsequences } from './form/propertyFormState'
import { leaseEndState } from './leaseEnd'
import { PropertyList } from './PropertyList'
import { RentTracking } from './rent/RentTracking'
import { groupRents } from './rent/rentGroups'

vi.mock('../api', () => import('../testing/fakeApi'))

const { properties, rents } = api.emlak
const FLAT = {
  id: 1,
  title: 'Flat',
  property_type: 'daire',
  status: 'kiralik',
  transaction_status: 'kiralandi',
  tenant_name: 'İsmail',
  tenant_cari_account_id: null,
  rent_amount_kurus: 900_00,
  commission_paid_kurus: 0,
  photos: [],
} as unknown as PropertyRecord
const NEVER = new Promise<never>(() => {})

beforeEach(() => {
  setLanguage('en')
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-15T12:00') })
  vi.mocked(api.cari.listNames).mockResolvedValue([])
  vi.mocked(properties.get).mockResolvedValue(FLAT)
  vi.mocked(properties.update).mockResolvedValue(FLAT)
  vi.mocked(rents.exitUnpaid).mockResolvedValue({ count: 3, total_kurus: 2700_00, months: [], has_cari: false })
})
afterEach(() => {
  cleanup()
  vi.resetAllMocks()
  vi.useRealTimers()
})

async function openForm() {
  const onSaved = vi.fn()
  render(<PropertyForm propertyId={1} onSaved={onSaved} onCancel={() => {}} />)
  await screen.findByText('Edit Property')
  return () => waitFor(() => expect(onSaved).toHaveBeenCalledWith(1))
}
const sent = () => vi.mocked(properties.update).mock.calls[0]![1]

test.each([
  ['2.3', '1,005.00', '', '23.12'],
  ['2,5', '', '1,000.00', '25.00'],
  ['2', '900', '1,000.00', '18.00'],
  ['', '900', '', null],
  ['-1', '900', '', null],
  ['2', '', '', null],
])('a rate of %j on a sale at %j, listed at %j, gives %j', (commission_rate, sale_price_str, price_kurus_str, text) => {
  const values = { commission_rate, sale_price_str, price_kurus_str }
  expect(commissionFromRate({ ...values, transaction_status: 'satildi' })).toBe(text)
  expect(commissionFromRate({ ...values, transaction_status: 'kiralandi' })).toBeNull()
})

test.each<[stored: Partial<PropertyRecord>, edit: object, payer: [string, number, 'fixed' | 'free']]>([
  [{ is_commission_payer_fixed: true }, { commission_cari_account_id: '5' }, ['4', 100, 'fixed']],
  [{ is_commission_payer_fixed: true }, { tenant_name: 'Can' }, ['4', 100, 'free']],
  [{ is_commission_payer_fixed: true }, { tenant_name: 'Can', commission_cari_account_id: '5' }, ['5', 0, 'free']],
  [{ is_commission_payer_fixed: true }, { tenant_name: ' ismail' }, ['4', 100, 'fixed']],
  [{}, { commission_cari_account_id: '6' }, ['6', 70, 'free']],
  [{}, { commission_cari_account_id: '6', tenant_name: 'Can' }, ['6', 0, 'free']],
  [{}, { commission_cari_account_id: '' }, ['', 0, 'free']],
])('with %o stored and %o typed, the commission is paid by %j', (stored, edit, [id, collectedKurus, fixed]) => {
  const last_commission = { cari_account_id: 6, total_kurus: 70, paid_kurus: 70 }
  const flat = { ...FLAT, commission_cari_account_id: 4, commission_paid_kurus: 100, last_commission, ...stored }
  const payer = commissionPayer({ ...toPropertyFormValues(flat), ...edit }, flat, [])
  expect(payer).toEqual({ id, collectedKurus, isFixed: fixed === 'fixed' })
})

test.each([
  ['4', '5'],
  ['6', undefined],
])('another buyer takes the commission of account %s over: %s', (commission_cari_account_id, next) => {
  const sale = { ...toPropertyFormValues(), buyer_cari_account_id: '4', commission_cari_account_id }
  expect(withConsequences(sale, { buyer_cari_account_id: '5' }).commission_cari_account_id).toBe(next)
})

test('a buyer sells the property today, and nothing of another state is sent', () => {
  const listed = {
    ...toPropertyFormValues(),
    status: 'satilik' as const,
    price_kurus_str: '1000',
    commission_rate: '2',
  }
  expect(withConsequences(listed, { buyer_cari_account_id: '7' })).toEqual({
    buyer_cari_account_id: '7',
    transaction_status: 'satildi',
    sale_date: '2026-03-15',
    commission_str: '20.00',
  })
  const fields = toPropertyFields(
    { ...toPropertyFormValues(FLAT), transaction_status: 'portfoy', commission_str: '5' },
    0,
  )
  expect(fields).toMatchObject({ tenant_name: null, rent_amount_kurus: 0 })
  expect(fields).not.toHaveProperty('commission_kurus')
})

test('a renewed lease’s end is typed with its year, and the next tenant’s dates are not of the former one’s year', async () => {
  const lease = { lease_start_date: '2021-11-01', lease_end_date: '2025-11-01' }
  vi.mocked(properties.get).mockResolvedValue({ ...FLAT, ...lease })
  await openForm()
  const read = (label: string, text: string) => {
    const field = screen.getByLabelText<HTMLInputElement>(label)
    fireEvent.change(field, { target: { value: text } })
    fireEvent.blur(field)
    return field.value
  }
  expect(read('Contract End Date', '11/1')).toBe('11/1')
  expect(read('Contract End Date', '11/1/26')).toBe('11/01/2026')
  type('Tenant Name', 'Can')
  expect(read('Contract End Date', '3/14')).toBe('03/14/2027')
  expect([read('Contract Start Date', '1/1'), read('Contract End Date', '12/31')]).toEqual(['01/01/2026', '12/31/2026'])
})

test('“Collected now” follows the commission until it is typed in, and is not sent once hidden', async () => {
  const saved = await openForm()
  const collectedNow = () => screen.getByLabelText<HTMLInputElement>('Collected now').value
  type(/^Commission collection/, 'cash')
  for (const typed of ['1', '15', '1500']) type('Commission amount', typed)
  expect(collectedNow()).toBe('1,500.00')
  type('Collected now', '1200')
  type('Commission amount', '1000')
  press('Save')
  expect([collectedNow(), screen.getByRole('alert').textContent]).toEqual([
    '1200',
    'The collection cannot exceed the remaining commission.',
  ])
  type('Commission amount', '')
  press('Save')
  await saved()
  expect(sent()).not.toHaveProperty('commission_payment')
})

test('a commission is collected into the cash account that was chosen for it', async () => {
  const accounts = [
    { id: 1, name: 'Till', is_default: 1 },
    { id: 2, name: 'Bank' },
  ] as CashAccount[]
  vi.mocked(api.kasa.accounts.list).mockResolvedValue(accounts)
  const saved = await openForm()
  type('Commission amount', '1500')
  type(/^Commission collection/, 'cash')
  await screen.findByRole('option', { name: 'Bank' })
  type('Cash Account', '2')
  press('Save')
  await saved()
  const commission_payment = { paid_kurus: 1500_00, payment_type: 'cash', cash_account_id: 2 }
  expect(sent()).toMatchObject({ commission_payment })
})

test('a change of tenant asks about unpaid months, and the form is busy from the first click', async () => {
  const saved = await openForm()
  type('Tenant Name', 'Kemal')
  press('Save')
  expect(isDisabled('Save')).toBe(true)
  await screen.findByText(/3 unpaid month\(s\) of past rent \(total \$2,700.00\)/)
  pressInDialog('Cancel')
  await waitFor(() => expect(isDisabled('Save')).toBe(false))
  expect(properties.update).not.toHaveBeenCalled()

  type('Tenant Name', 'ISMAIL')
  type('Floor', '-2')
  press('Save')
  await saved()
  expect(rents.exitUnpaid).toHaveBeenCalledOnce()
  expect(sent()).toMatchObject({ tenant_name: 'ISMAIL', floor: -2 })
})

test('new contract dates ask about the unpaid months that they leave out', async () => {
  const dues = ['2026-01', '2026-02', '2026-03'].map(rent_period => ({ rent_period, remaining_kurus: 900_00 }))
  vi.mocked(rents.listDues).mockResolvedValue(dues as never)
  await openForm()
  type('Contract Start Date', '2026-03-01')
  press('Save')
  await screen.findByText(/^2 unpaid month\(s\) of rent \(total \$1,800.00\) lie outside the new contract dates/)
  pressInDialog('Cancel')
  await waitFor(() => expect(isDisabled('Save')).toBe(false))

  type('Contract Start Date', '2025-01-01')
  type('Contract End Date', '2026-02-28')
  press('Save')
  await screen.findByText(/^1 unpaid month/)
})

test('a negative price or rent is refused at its field', async () => {
  await openForm()
  type(/^List Price/, '-1')
  type(/^Monthly Rent/, '-1')
  press('Save')
  expect(screen.getAllByText('Amount must be a valid number.')).toHaveLength(2)
})

test('a property that is gone or unreadable says so and cannot be saved over', async () => {
  vi.mocked(properties.get).mockRejectedValue(new Error('Disk error'))
  await openForm()
  expect([screen.getByRole('alert').textContent, isDisabled('Save')]).toEqual(['Disk error', true])
  cleanup()

  const onBack = vi.fn()
  vi.mocked(properties.summary).mockResolvedValue(null)
  render(<PropertyDetail propertyId={1} onBack={onBack} onEdit={() => {}} onDeleted={() => {}} />)
  await screen.findByText('Property not found.')
  press('Back to List')
  expect(onBack).toHaveBeenCalled()
})

test('a collected commission is read again', async () => {
  const commission = { totalKurus: 100_00, paidKurus: 0, remainingKurus: 100_00, cariName: null }
  const summary = { property: FLAT, commission, tenantHistory: [], transactions: [], incomeKurus: 0, expenseKurus: 0 }
  vi.mocked(properties.summary).mockResolvedValue(summary as never)
  vi.mocked(api.kasa.accounts.list).mockResolvedValue([])
  render(<PropertyDetail propertyId={1} onBack={() => {}} onEdit={() => {}} onDeleted={() => {}} />)
  fireEvent.click(await screen.findByRole('button', { name: 'Collect Commission' }))
  type(/^Amount/, '40')
  press('Confirm')
  await waitFor(() => expect(properties.summary).toHaveBeenCalledTimes(2))
})

test('the question names the money of every property that goes, or why they cannot', async () => {
  vi.mocked(properties.list).mockResolvedValue([FLAT, { ...FLAT, id: 2, title: 'Shop' }])
  vi.mocked(api.removal.money).mockImplementation(async (_, ids) => {
    const money = { cashKurus: 0, dueKurus: ids.length * 100_00, reopenedKurus: 0 }
    return ids[0] === 2 ? { ...money, refusal: 'Rents were collected.' } : money
  })
  render(<PropertyList onAdd={() => {}} onSelect={() => {}} onEdit={() => {}} />)
  await screen.findByText('Shop')
  fireEvent.click(screen.getByLabelText('Select all'))
  press('Bulk Delete')
  await screen.findByText(/^Unpaid receivables deleted as well: \$200\.00\./)
  pressInDialog('Cancel')
  const shop = within(screen.getByText('Shop').closest('tr')!)
  fireEvent.click(shop.getByRole('button', { name: 'Delete' }))
  await screen.findByText('Rents were collected.')
})

test('rents are collected for the month whose rows are shown, and for no other', async () => {
  vi.mocked(rents.listUnpaid).mockResolvedValue([
    { ...FLAT, period_total_kurus: 900_00, paid_kurus: 400_00, remaining_kurus: 500_00 },
  ])
  vi.mocked(rents.monthReport).mockImplementation(async month =>
    month === '2026-04' ? NEVER : ({ month, propertyCount: 0 } as RentMonthReport),
  )
  render(<RentTracking onSelectProperty={() => {}} />)
  await screen.findByText('Flat')
  type('Month:', '2026-04')
  press('Collect Rent')
  expect([screen.queryByRole('dialog'), isDisabled('Partial Payment')]).toEqual([null, true])

  type('Month:', '2026-02')
  type('Month:', '')
  await waitFor(() => expect(isDisabled('Partial Payment')).toBe(false))
  press('Collect Rent')
  within(screen.getByRole('dialog')).getByText('Record $500.00 rent received for "Flat"?')
  pressInDialog('Yes, Record')
  const month = { payment_date: '2026-03-15', rent_period: '2026-02' }
  expect(rents.recordPayment).toHaveBeenCalledExactlyOnceWith(1, month)

  await waitFor(() => expect(isDisabled('Partial Payment')).toBe(false))
  press('Partial Payment')
  type(/^Amount/, '150')
  press('Confirm')
  await waitFor(() => expect(rents.recordPayment).toHaveBeenLastCalledWith(1, { ...month, pay_kurus: 150_00 }))
  await waitFor(() => expect(rents.listUnpaid).toHaveBeenCalledTimes(5))
})

test('the focus goes on from a collected rent to the next one', async () => {
  const figures = { period_total_kurus: 900_00, paid_kurus: 0, remaining_kurus: 900_00 }
  const unpaid = [1, 28].map(day => ({ ...FLAT, ...figures, id: day, rent_day: day }))
  vi.mocked(rents.listUnpaid).mockResolvedValueOnce(unpaid).mockResolvedValue(unpaid.slice(1))
  vi.mocked(rents.monthReport).mockResolvedValue({ month: '2026-03', propertyCount: 0 } as RentMonthReport)
  render(<RentTracking onSelectProperty={() => {}} />)
  const [collected, next] = await screen.findAllByRole('button', { name: 'Collect Rent' })
  collected!.focus()
  fireEvent.click(collected!)
  pressInDialog('Yes, Record')
  await waitFor(() => expect(document.activeElement).toBe(next))
})

test('only the current month is grouped by rent day', () => {
  const unpaid = [null, 14, 15, 16].map(rent_day => ({ rent_day }) as UnpaidRent)
  const daysIn = (month: string) =>
    groupRents(unpaid, { month, today: '2026-03-15' }).map(group => group.rents.map(rent => rent.rent_day))
  expect(daysIn('2026-03')).toEqual([[null, 14], [15], [16]])
  expect(daysIn('2026-04')).toEqual([[null, 14, 15, 16]])
})

test.each([
  ['2026-03-14', { state: 'expired', days: -1 }],
  ['2026-03-15', { state: 'soon', days: 0 }],
  ['2026-04-14', { state: 'soon', days: 30 }],
  ['2026-04-15', null],
  ['soon', null],
])('a lease that ends on %s is %j', (end, state) => {
  expect(leaseEndState(end)).toEqual(state)
})

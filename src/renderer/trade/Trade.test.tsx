// @vitest-environment happy-dom
import { cleanup, createEvent, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SaleDetail, SaleListRow } from '../../shared/api/trade'
import { catchStrayScans } from '../../shared/strayScans'
import { api } from '../api'
import { setLanguage, t } from '../i18n'
import { press, pressInDialog, refusals, type } from '../testing/user'
import { todayStr } from '../utils/dates'
import { summarizeProductNames } from './orderLabels'
import { Alis, Satis } from './Trade'

vi.mock('../api', () => import('../testing/fakeApi'))

const TEA = { id: 1, name: 'Tea', unit: 'kg', sku: 'T', barcode: '869', vat_rate: 8.25 }
const CUP = { id: 2, name: 'Cup', unit: 'adet', sku: 'C', barcode: '8690000000028', vat_rate: null }
const SERIAL_NUMBER = '356938035643809'
const sale = (changes: Partial<SaleDetail & SaleListRow> = {}) =>
  ({
    id: 7,
    sale_no: 'SAT-000007',
    sale_date: '2026-03-07T10:00',
    payment_type: 'cash',
    total_kurus: 110_00,
    vat_total_kurus: 10_00,
    is_cancelled: 0,
    from_tab: 0,
    cari_account_id: null,
    items: [
      {
        id: 1,
        product_id: 9,
        product_name: 'Old soap',
        unit: 'koli',
        quantity_milliunit: 1_000_000,
        unit_price_kurus: 10,
        line_total_kurus: 100_00,
        vat_rate: 10,
        vat_amount_kurus: 10_00,
      },
    ],
    ...changes,
  }) as SaleDetail & SaleListRow

beforeEach(() => {
  setLanguage('en')
  vi.resetAllMocks()
  vi.mocked(api.satis.list).mockResolvedValue({ rows: [sale()], total: 1 })
  vi.mocked(api.alis.list).mockResolvedValue({ rows: [], total: 0 })
  vi.mocked(api.cari.listNames).mockResolvedValue([])
  vi.mocked(api.app.vat.isEnabled).mockResolvedValue(true)
  vi.mocked(api.app.vat.getDefaultRate).mockResolvedValue(20)
  vi.mocked(api.stok.products.listChoices).mockResolvedValue([
    { ...TEA, sale_price_kurus: 100_00, purchase_price_kurus: 60_00 },
    { ...CUP, sale_price_kurus: null, purchase_price_kurus: null },
  ])
  vi.mocked(api.kasa.accounts.list).mockResolvedValue([
    { id: 1, name: 'Till', account_type: 'kasa', is_default: 1 },
    { id: 2, name: 'Terminal', account_type: 'pos', is_default: 0 },
  ] as never)
})
afterEach(cleanup)

async function openNewSale(): Promise<void> {
  render(<Satis />)
  press('New Sale')
  await screen.findByText('Grand Total:')
}

async function openRow(button: string, stored: SaleDetail | null): Promise<void> {
  vi.mocked(api.satis.get).mockResolvedValue(stored)
  render(<Satis />)
  fireEvent.click(await screen.findByRole('button', { name: button }))
}

function scan(code: string): void {
  fireEvent.change(screen.getByLabelText(/^Scan/), { target: { value: code } })
  fireEvent.keyDown(screen.getByLabelText(/^Scan/), { key: 'Enter' })
}

/** The keys of a scanner, with times of their own: this machine may be busy. */
function scanInto(field: HTMLElement, code: string): void {
  field.focus()
  const pressKey = (key: string, timeStamp: number) =>
    fireEvent(field, Object.defineProperty(createEvent.keyDown(field, { key }), 'timeStamp', { value: timeStamp }))
  const start = performance.now()
  for (const [index, digit] of [...code].entries()) {
    pressKey(digit, start + index)
    fireEvent.change(field, { target: { value: code.slice(0, index + 1) } })
  }
  pressKey('Enter', start + code.length)
}

const cell = (label: string | RegExp, line: number) =>
  within(screen.getAllByRole('row')[line + 1]!).getAllByLabelText<HTMLInputElement>(label)[0]!
const typeInLine = (label: string | RegExp, line: number, value: string) =>
  fireEvent.change(cell(label, line), { target: { value } })

function expectRefusal(message: string, field: Element): void {
  press('Save')
  expect(screen.getByRole('alert').textContent).toBe(message)
  expect(document.activeElement).toBe(field)
}

test.each([
  [null, '-'],
  ['Flour::2000::kg', 'Flour — 2 kg'],
  ['A::B;;C::1500::adet;;::x::::1000::kg', 'A::B;;C 1.5 pcs, ::x:: 1 kg'],
  ['A::1000::kg;;B::1000::;;C::1::kg;;D::1::kg', 'A 1 kg, B 1 +2 items'],
])('the products %s read "%s"', (productNames, summary) => {
  expect(summarizeProductNames(productNames)).toBe(summary)
})

test('scans fill the lines, the card finds its terminal, and a double click saves once', async () => {
  await openNewSale()
  expect(document.activeElement).toBe(screen.getByLabelText(/^Scan/))
  scan(' 869 ')
  typeInLine('Quantity', 0, '999')
  scan('T')
  expect(cell('Quantity', 0).value).toBe('1000')
  scan('c')
  screen.getByText('No product found with barcode "c".')
  scan('C')
  typeInLine(/^Unit Price/, 1, '0')
  screen.getByText('$108,250.00')

  type(/^Payment Method/, 'cek')
  type(/^Drawer/, 'Ali')
  type(/^Payment Method/, 'transfer')
  screen.getByText(t('satis.no_bank_account_notice'))
  type(/^Payment Method/, 'card')
  press('Add Product')
  press('Save')
  press('Save')
  await screen.findByText('SAT-000007')
  expect(api.satis.create).toHaveBeenCalledExactlyOnceWith({
    sale_date: todayStr(),
    payment_type: 'card',
    cash_account_id: 2,
    cari_account_id: null,
    description: null,
    check_no: null,
    check_drawer: null,
    check_bank: null,
    check_due_date: null,
    items: [
      { product_id: 1, quantity_milliunit: 1_000_000, unit_price_kurus: 100_00, vat_rate: 8.25 },
      { product_id: 2, quantity_milliunit: 1_000, unit_price_kurus: 0, vat_rate: 20 },
    ],
  })
})

test('an article that is scanned wherever the focus is comes in, and the lines stay as they were typed', async () => {
  catchStrayScans()
  await openNewSale()
  scan('T')
  typeInLine('Quantity', 0, '2.5')
  const description = screen.getByLabelText<HTMLInputElement>(/^Description/)
  const fields = [cell('Quantity', 0), cell('Product', 0), screen.getByLabelText(/^Date/), description]
  for (const field of fields) scanInto(field, CUP.barcode)
  const texts = () => [0, 1].map(line => `${cell('Product', line).value} ${cell('Quantity', line).value}`)
  expect([...texts(), description.value]).toEqual(['Tea 2.5', 'Cup 4', ''])
  scanInto(description, SERIAL_NUMBER)
  expect(description.value).toBe(SERIAL_NUMBER)
  // A quick hand on the number pad is no scanner.
  const date = screen.getByLabelText<HTMLInputElement>(/^Date/)
  scanInto(date, '12312025')
  expect(date.value).toBe('12/31/2025')

  // The next scan must not land in the neighbour's product.
  fireEvent.click(screen.getAllByRole('button', { name: 'Delete' })[0]!)
  expect(document.activeElement).toBe(screen.getByLabelText(/^Scan/))
  expect(api.satis.create).not.toHaveBeenCalled()
})

test('the first refusal is told and its field takes the focus', async () => {
  await openNewSale()
  type(/^Payment Method/, 'cari')
  expectRefusal('Account selection is required.', screen.getByRole('combobox', { name: 'Accounts' }))
  type(/^Payment Method/, 'cek')
  expectRefusal('Check drawer (name) is required.', screen.getByLabelText(/^Drawer/))
  type(/^Drawer/, 'Ali')
  expectRefusal('Check due date is required.', screen.getByLabelText(/^Due Date/))
  type(/^Payment Method/, 'cash')
  expectRefusal('Product selection is required.', cell('Product', 0))

  scan('T')
  typeInLine('VAT Rate', 0, '150')
  expectRefusal(t('errCore.stok_vat_range'), cell('VAT Rate', 0))
  press('10%')
  for (const price of ['', 'abc']) {
    typeInLine(/^Unit Price/, 0, price)
    expectRefusal('Amount must be a valid number.', cell(/^Unit Price/, 0))
  }
  press('Add Product')
  typeInLine('Quantity', 1, '1')
  typeInLine(/^Unit Price/, 1, '50')
  expectRefusal('Product selection is required.', cell('Product', 1))
  expect(api.satis.create).not.toHaveBeenCalled()
})

test('the form waits for the VAT settings and cannot be saved without them', async () => {
  let fail = (_: Error) => {}
  vi.mocked(api.app.vat.getDefaultRate).mockReturnValue(new Promise((_, reject) => (fail = reject)))
  render(<Satis />)
  press('New Sale')
  await new Promise(resolve => setTimeout(resolve))
  expect(screen.queryByLabelText(/^Scan/)).toBeNull()

  fail(new Error(''))
  await screen.findByText(t('common.vat_load_error'))
  scan('T')
  fireEvent.submit(document.querySelector('form')!)
  expect(api.satis.create).not.toHaveBeenCalled()
})

test('articles that a scanner read in vain are still named after the next scans', async () => {
  await openNewSale()
  for (const code of ['8699999999999', 'T', '8699999999982', CUP.barcode, 'c', 'T']) scan(code)
  expect(refusals()).toEqual([t('common.barcode_not_found', { code: '8699999999982, 8699999999999' })])
  press('Close')
  expect(refusals()).toEqual([])
})

test('a product list that failed is told, also to a scan', async () => {
  vi.mocked(api.stok.products.listChoices).mockRejectedValue(new Error(''))
  await openNewSale()
  scan('T')
  expect(refusals()).toEqual(Array(2).fill(t('stok.load_error')))
})

test('a purchase takes the purchase price, the default account and, while VAT is not tracked, no VAT', async () => {
  vi.mocked(api.app.vat.isEnabled).mockResolvedValue(false)
  render(<Alis />)
  press('New Purchase')
  await screen.findByText('Grand Total:')
  type(/^Payment Method/, 'card')
  typeInLine('Product', 0, 'Tea')
  typeInLine('Quantity', 0, '2,5')
  press('Save')
  await waitFor(() => expect(api.alis.create).toHaveBeenCalled())
  expect(vi.mocked(api.alis.create).mock.lastCall![0]).toMatchObject({
    purchase_date: todayStr(),
    cash_account_id: 1,
    items: [{ product_id: 1, quantity_milliunit: 2_500, unit_price_kurus: 60_00, vat_rate: 0 }],
  })
})

test('an edit keeps what is no longer offered, its VAT, and a settled cheque without a drawer', async () => {
  vi.mocked(api.app.vat.isEnabled).mockResolvedValue(false)
  const cheque = { payment_type: 'cek', check_status: 'cleared', check_due_date: '2026-04-01' } as const
  await openRow('Edit', sale({ ...cheque, cari_account_id: 4, cari_account_name: 'Closed Ltd' }))
  await screen.findByText(t('components.order_edit_check_locked'))
  expect(screen.getByDisplayValue<HTMLInputElement>('Closed Ltd').disabled).toBe(true)
  expect(['Product', 'Quantity', 'VAT Rate'].map(label => cell(label, 0).value)).toEqual(['Old soap', '1000', '10'])
  screen.getByText(t('unit.koli'))

  vi.mocked(api.satis.update).mockRejectedValue(new Error('Not enough stock.'))
  press('Update')
  pressInDialog('Yes, Update')
  await screen.findByText('Not enough stock.')
  expect(vi.mocked(api.satis.update).mock.lastCall).toMatchObject([
    7,
    {
      sale_date: '2026-03-07',
      cari_account_id: 4,
      check_drawer: null,
      check_due_date: '2026-04-01',
      items: [{ product_id: 9, quantity_milliunit: 1_000_000, unit_price_kurus: 10, vat_rate: 10 }],
    },
  ])
})

test('the sale of a tab cannot be edited and warns before it is cancelled', async () => {
  vi.mocked(api.satis.list).mockResolvedValue({ rows: [sale({ from_tab: 1 })], total: 1 })
  vi.mocked(api.satis.cancel).mockResolvedValue({ success: true })
  render(<Satis />)
  const edit = await screen.findByRole<HTMLButtonElement>('button', { name: 'Edit' })
  expect([edit.disabled, edit.title]).toEqual([true, t('satis.restoran_edit_disabled_hint')])
  press('Cancel')
  screen.getByText(t('satis.restoran_cancel_warning'))
  pressInDialog('Cancel')
  await screen.findByText('Record cancelled.')
  expect(api.satis.cancel).toHaveBeenCalledExactlyOnceWith(7)
})

test('the detail shows amounts with the VAT that their prices included', async () => {
  await openRow('Detail', sale({ vat_inclusive: true }))
  expect((await screen.findByText('VAT included:')).textContent).toBe('VAT included: $10.00')
  expect(screen.getAllByText('$110.00')).toHaveLength(2)
})

test('a sale cancelled in its detail shows so', async () => {
  vi.mocked(api.satis.cancel).mockResolvedValue({ success: true })
  await openRow('Detail', sale())
  await screen.findByText('Back to List')
  vi.mocked(api.satis.get).mockResolvedValue(sale({ is_cancelled: 1 }))
  press('Cancel')
  pressInDialog('Cancel')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Cancel' })).toBeNull())
})

test('a detail without a record leads back to the list', async () => {
  await openRow('Detail', null)
  await screen.findByText('Could not load sale details.')
  press('Back to List')
  await screen.findByText('SAT-000007')
})

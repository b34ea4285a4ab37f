// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { ProductRecord, StockMovement } from '../../shared/api/stok'
import { api } from '../api'
import { setLanguage, t } from '../i18n'
import { press, pressInDialog, refusals, type } from '../testing/user'
import { daysFrom, formatDate, todayStr } from '../utils/dates'
import { Stok } from './Stok'

vi.mock('../api', () => import('../testing/fakeApi'))

const TEA = {
  id: 7,
  name: 'Tea',
  sku: 'T-1',
  barcode: '869',
  unit: 'tin',
  category: null,
  purchase_price_kurus: 0,
  sale_price_kurus: 123_450,
  vat_rate: 8.5,
  critical_stock_milliunit: 1_500_000,
  notes: 'Loose',
  is_active: 1,
  current_stock_milliunit: 5000,
  unit_locked: true,
} as ProductRecord

const movement = (id: number, changes: Partial<StockMovement> = {}) =>
  ({
    id,
    movement_type: 'in',
    quantity_milliunit: 1000,
    unit: 'kg',
    movement_date: '2026-01-05',
    source_type: null,
    is_cancelled: 0,
    ...changes,
  }) as StockMovement

const { products, movements } = vi.mocked(api.stok, { deep: true })

beforeEach(() => {
  setLanguage('en')
  vi.resetAllMocks()
  products.list.mockResolvedValue([TEA])
  for (const request of [products.get, products.create, products.update]) request.mockResolvedValue(TEA)
  movements.list.mockResolvedValue([])
  vi.mocked(api.stok.summary).mockResolvedValue({
    product: TEA,
    currentStockMilliunit: 5000,
    criticalStockMilliunit: 1_500_000,
    isCritical: true,
  })
  vi.mocked(api.app.vat.isEnabled).mockResolvedValue(true)
  vi.mocked(api.app.vat.getDefaultRate).mockResolvedValue(20)
})
afterEach(cleanup)

async function open(button: 'Add New Product' | 'Edit' | 'Detail') {
  render(<Stok />)
  await screen.findByText('Tea')
  press(button)
  await screen.findByRole('button', { name: button === 'Detail' ? 'Back to List' : 'Save' })
}

describe('list', () => {
  const choose = (item: string) => {
    press('Excel')
    fireEvent.click(screen.getByRole('menuitem', { name: item }))
  }

  test('exports what its filters show, and the movements of a period that it remembers', async () => {
    vi.mocked(api.stok.exportList).mockResolvedValue({ fileName: 'list.xlsx' } as never)
    vi.mocked(api.stok.exportMovements).mockResolvedValue({ fileName: 'moves.xlsx' } as never)
    render(<Stok />)
    type('Status', 'inactive')
    fireEvent.click(screen.getByLabelText('Critical stock only'))
    choose('Export Products')
    await screen.findByText('Excel file created: list.xlsx')
    expect(api.stok.exportList).toHaveBeenCalledWith({ is_active: false, critical_only: true })

    choose('Export Stock Movements…')
    const end = daysFrom(todayStr(), -7)
    type('End Date', end)
    pressInDialog('Cancel')
    choose('Export Stock Movements…')
    expect(screen.getByLabelText('End Date')).toHaveProperty('value', formatDate(end))
    type('End Date', formatDate(end).slice(0, 5))
    pressInDialog('Export')
    await screen.findByText('Excel file created: moves.xlsx')
    expect(api.stok.exportMovements).toHaveBeenCalledExactlyOnceWith({ date_to: end })
  })

  test('an import says why a row is skipped, and the list is read again after it', async () => {
    const duplicates = [{ row: 3, name: 'Fig', reason: 'Same barcode' }]
    vi.mocked(api.stok.selectImportFile).mockResolvedValue({ success: true, token: 'abc' })
    const leftOut = { rows: { samples: [], totals: [], blank: [] }, columns: [] }
    vi.mocked(api.stok.previewImport).mockResolvedValue({
      totalRows: 2,
      validCount: 1,
      errors: [],
      duplicates,
      leftOut,
    })
    vi.mocked(api.stok.commitImport).mockResolvedValue({ created: 1, skipped: 1, errorCount: 0 } as never)
    render(<Stok />)
    choose('Import')
    await screen.findByText(/Products to skip: Row 3: Fig \(Same barcode\)$/)
    pressInDialog('Import')
    await screen.findByText('Import completed. Added: 1, Skipped: 1, Errors: 0')
    expect(products.list).toHaveBeenCalledTimes(2)

    const known = { totalRows: 1, validCount: 0, errors: [], duplicates, leftOut: { ...leftOut, columns: ['Shelf'] } }
    vi.mocked(api.stok.previewImport).mockResolvedValue(known)
    choose('Import')
    expect((await screen.findByText(/Products to skip: Row 3/)).textContent).not.toContain('Shelf')
  })
})

describe('form', () => {
  test('a scanner goes on to the next field; all faults show at once; a new product returns to the list', async () => {
    await open('Add New Product')
    const isSubmitted = fireEvent.keyDown(screen.getByLabelText('Barcode'), { key: 'Enter' })
    expect([isSubmitted, document.activeElement]).toEqual([false, screen.getByLabelText(/^Unit/)])

    type(/^Sale Price/, '-1')
    type(/^VAT Rate/, '100,5')
    type('Opening Stock', '9786050000009')
    press('Save')
    expect(refusals()).toEqual([
      'Product name cannot be empty.',
      'Sale price cannot be negative.',
      'VAT rate must be between 0 and 100.',
      'Quantity must be a valid number.',
    ])

    products.proposeBarcode.mockResolvedValue('2000000000015')
    press('Generate')
    await screen.findByDisplayValue('2000000000015')
    type(/^Product Name/, ' Fig ')
    type(/^Sale Price/, '0')
    type(/^VAT Rate/, '')
    type('Opening Stock', '2,5')
    press('Save')
    await screen.findByText('Tea')
    expect(products.create).toHaveBeenCalledExactlyOnceWith({
      name: 'Fig',
      sku: null,
      barcode: '2000000000015',
      unit: 'adet',
      category: null,
      purchase_price_kurus: null,
      sale_price_kurus: 0,
      vat_rate: null,
      critical_stock_milliunit: 0,
      opening_stock_milliunit: 2500,
      notes: null,
    })
  })

  test('a stored product keeps its own unit, its level and, without VAT, its rate', async () => {
    vi.mocked(api.app.vat.isEnabled).mockResolvedValue(false)
    await open('Edit')
    expect(screen.getByLabelText(/^Unit/)).toMatchObject({ value: 'tin', disabled: true })
    screen.getByDisplayValue('1500')
    press('Save')
    await screen.findByText('Back to List')
    const sent = products.update.mock.calls[0]![1]
    expect(sent).toMatchObject({ unit: 'tin', sale_price_kurus: 123_450, critical_stock_milliunit: 1_500_000 })
    expect(sent).not.toHaveProperty('vat_rate')
  })

  test('the way to the movements asks about what was typed', async () => {
    await open('Edit')
    type('Notes', 'Packed')
    press('Add Stock Movement')
    pressInDialog('Yes, Leave')
    await screen.findByText('Back to List')
  })

  test.each([
    ['stok.load_error_item', () => products.get.mockResolvedValue(null)],
    ['stok.load_error_item', () => products.get.mockRejectedValue(new Error('SQLITE_BUSY'))],
    ['common.vat_load_error', () => vi.mocked(api.app.vat.getDefaultRate).mockRejectedValue(new Error('Locked'))],
  ] as const)('nothing can be saved after %s', async (text, fail) => {
    fail()
    await open('Edit')
    screen.getByText(t(text))
    expect(screen.getByRole('button', { name: 'Save' })).toHaveProperty('disabled', true)
  })
})

describe('detail', () => {
  const rows = () => [...document.querySelectorAll('tbody tr')].map(row => row.textContent)

  test('an adjustment may be negative, nothing else may; a refusal takes the last good news away', async () => {
    await open('Detail')
    press('Add Stock Adjustment')
    type('Quantity (tin) (+/-)', '-2')
    press('Add Stock Movement')
    await screen.findByText('Movement added successfully.')
    expect(api.stok.summary).toHaveBeenCalledTimes(2)
    expect(document.activeElement).toBe(screen.getAllByLabelText('Movement Type')[0])

    type('Quantity (tin)', '-2')
    press('Add Stock Movement')
    screen.getByText('Quantity must be greater than zero.')
    expect(screen.queryByText('Movement added successfully.')).toBeNull()
    expect(movements.create).toHaveBeenCalledExactlyOnceWith({
      product_id: 7,
      movement_type: 'adjustment',
      quantity_milliunit: -2000,
      description: null,
      movement_date: todayStr(),
    })
  })

  test('movements are counted over all pages, and only those entered by hand can be cancelled', async () => {
    movements.list.mockResolvedValue([
      ...Array.from({ length: 120 }, (_, i) => movement(i + 1)),
      movement(121, { movement_date: '2026-02-01T10:00', movement_type: 'out', source_type: 'satis' }),
      movement(122, { movement_date: '2026-02-01', movement_type: 'adjustment', quantity_milliunit: 1500 }),
      movement(123, { movement_date: '2026-02-01', is_cancelled: 1 }),
    ])
    await open('Detail')
    await screen.findByText('122 records')
    expect(rows()).toHaveLength(100)

    type('Start date', '2026-02-01')
    type('End date', '2026-02-01')
    screen.getByText('2 records (total 123)')
    expect(rows()).toEqual([
      expect.stringMatching(/Stock Out1 kg-Active$/),
      expect.stringMatching(/Adjustment\+1.5 kg-ActiveCancel$/),
    ])
    press('Cancel')
    fireEvent.click(screen.getAllByRole('button', { name: 'Cancel' }).at(-1)!)
    await screen.findByText('Movement cancelled.')
    expect(movements.cancel).toHaveBeenCalledExactlyOnceWith(122)
  })

  test.each([
    'errCore.stok_product_has_history',
    'errCore.stok_product_in_open_tab',
    'errCore.stok_product_in_menu',
  ] as const)('offers to deactivate after %s', async key => {
    products.delete.mockRejectedValue(new Error(t(key)))
    await open('Detail')
    press('Delete')
    pressInDialog('Yes, Delete')
    await screen.findByText(`${t(key)} Would you like to deactivate it instead?`)
    pressInDialog('Deactivate')
    await waitFor(() => expect(products.update).toHaveBeenCalledExactlyOnceWith(7, { is_active: false }))
  })

  test('any other refusal of the delete is shown without an offer', async () => {
    products.delete.mockRejectedValue(new Error('Product not found.'))
    await open('Detail')
    press('Delete')
    pressInDialog('Yes, Delete')
    await screen.findByText('Product not found.')
    expect(screen.queryByRole('dialog')).toBeNull()
  })

  test.each([
    ['a product that is gone', () => vi.mocked(api.stok.summary).mockResolvedValue(null)],
    ['movements that cannot be read', () => movements.list.mockRejectedValue(new Error('SQLITE_BUSY'))],
  ])('says so for %s, and leads back', async (_, fail) => {
    fail()
    await open('Detail')
    await screen.findByText('Could not load product details.')
    expect(screen.queryByText('No stock movements for this product yet.')).toBeNull()
    press('Back to List')
    await screen.findByText('Add New Product')
  })
})

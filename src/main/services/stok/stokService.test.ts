import { describe, expect, it } from 'vitest'
import { getDatabase } from '../../database/db'
import { setLanguage, t } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { todayLocal } from '../../utils/dateUtils'
import { generateEan13Barcode } from './barcodeService'
import {
  bulkDeleteProducts,
  bulkUpdatePrices,
  cancelStockMovement,
  createProduct,
  createStockMovement,
  getCriticalStockCount,
  getCriticalStockProducts,
  getProductById,
  getProductStock,
  listProducts,
  listStockMovements,
  softDeleteProduct,
  updateProduct,
} from './stokService'

useTestDatabase()
setLanguage('en')

const move = (product_id: number, movement_type: 'in' | 'out' | 'adjustment' | 'fire', quantity_milliunit: number) => ({
  product_id,
  movement_type,
  quantity_milliunit,
  movement_date: '2026-01-05',
})

describe('product cards', () => {
  it('writes an opening movement with the card and locks the unit from then on', () => {
    const tea = createProduct({ name: 'Black\n tea', unit: ' kg ', opening_stock_milliunit: 5000 })
    expect(tea).toMatchObject({
      name: 'Black tea',
      unit: 'kg',
      current_stock_milliunit: 5000,
      unit_locked: true,
      is_active: 1,
    })
    expect(listStockMovements(tea.id)).toMatchObject([
      { movement_type: 'opening', quantity_milliunit: 5000, description: 'Opening stock', movement_date: todayLocal() },
    ])
    expect(updateProduct(tea.id, { unit: ' kg ' }).unit).toBe('kg')
    expect(() => updateProduct(tea.id, { unit: 'KG' })).toThrow('its unit cannot be changed')

    const cup = createProduct({ name: 'Cup', unit: 'adet', opening_stock_milliunit: 0 })
    expect(cup.unit_locked).toBe(false)
    expect(updateProduct(cup.id, { unit: 'koli' }).unit).toBe('koli')
  })

  it('refuses quantities that cannot be counted exactly; an opening stock that is no number is none', () => {
    const barcode = 8_690_000_000_012 * 1000
    for (const quantity of [{ opening_stock_milliunit: barcode }, { critical_stock_milliunit: 0.5 }]) {
      expect(() => createProduct({ name: 'Tea', unit: 'kg', ...quantity })).toThrow('Quantity must be a valid number.')
    }
    const tea = createProduct({ name: 'Tea', unit: 'kg', opening_stock_milliunit: Number.NaN })
    expect(tea.unit_locked).toBe(false)
    const lessTea = { product_id: tea.id, movement_type: 'adjustment', movement_date: '2026-03-07' } as const
    expect(() => createStockMovement({ ...lessTea, quantity_milliunit: -barcode })).toThrow('a valid number.')
    expect(() => createStockMovement({ ...lessTea, quantity_milliunit: 0 })).toThrow(t('errCore.stok_adjustment_zero'))
  })

  it('keeps what an update leaves out, and tells an empty price from a free product', () => {
    const { id } = createProduct({ name: 'Tea', unit: 'kg', sku: 'T1', sale_price_kurus: 1500, vat_rate: 10 })
    expect(updateProduct(id, { sku: '', vat_rate: 0 })).toMatchObject({
      sku: null,
      sale_price_kurus: 1500,
      vat_rate: 0,
    })
    expect(updateProduct(id, { sale_price_kurus: 0 }).sale_price_kurus).toBe(0)
    expect(updateProduct(id, { sale_price_kurus: null, vat_rate: null })).toMatchObject({
      sale_price_kurus: null,
      vat_rate: null,
    })
    expect(updateProduct(id, { is_active: false }).is_active).toBe(0)
  })

  it.each([
    [{ name: ' ', unit: 'kg' }, 'Product name cannot be empty.'],
    [{ name: 'Tea', unit: '' }, 'Unit cannot be empty.'],
    [{ name: 'Tea', unit: 'kg', sale_price_kurus: -1 }, 'Sale price must be a valid amount.'],
    [{ name: 'Tea', unit: 'kg', vat_rate: 101 }, 'VAT rate must be between 0 and 100.'],
    [{ name: 'Tea', unit: 'kg', barcode: ' 869 ' }, 'already assigned to the product "Coffee"'],
  ])('refuses %j', (data, message) => {
    createProduct({ name: 'Coffee', unit: 'kg', barcode: '869' })
    expect(() => createProduct(data)).toThrow(message)
    expect(listProducts()).toHaveLength(1)
  })

  it('deletes only cards without history, all or none, and frees their barcode', () => {
    const [used, free] = [
      createProduct({ name: 'Used', unit: 'kg', opening_stock_milliunit: 1 }),
      createProduct({ name: 'Free', unit: 'kg', barcode: '1' }),
    ]
    expect(() => bulkDeleteProducts([free.id, used.id])).toThrow('You can deactivate it instead.')
    expect(listProducts()).toHaveLength(2)
    softDeleteProduct(free.id)
    expect(getProductById(free.id)).toBeNull()
    expect(createProduct({ name: 'Next', unit: 'kg', barcode: '1' }).barcode).toBe('1')
  })

  it('changes all prices of a batch or none', () => {
    const { id } = createProduct({ name: 'Tea', unit: 'kg', sale_price_kurus: 100 })
    expect(() => bulkUpdatePrices([{ id, sale_price_kurus: 200 }, { id: 999 }])).toThrow('Product not found.')
    expect(getProductById(id)?.sale_price_kurus).toBe(100)
    expect(bulkUpdatePrices([{ id, sale_price_kurus: 200 }, { id }])).toEqual({ success: true, count: 2 })
    expect(getProductById(id)?.sale_price_kurus).toBe(200)
  })

  it('finds names folded, wildcards literally and barcodes whole', () => {
    createProduct({ name: 'İNCİR 100%', unit: 'kg', barcode: '8691' })
    createProduct({ name: 'Incir reçeli', unit: 'kg', sku: 'RC_1' })
    const names = (search: string) => listProducts({ search }).map(product => product.name)
    expect(names('ıncır')).toEqual(['Incir reçeli', 'İNCİR 100%'])
    expect(names('0%')).toEqual(['İNCİR 100%'])
    expect(names('c_1')).toEqual(['Incir reçeli'])
    expect(names(' 8691 ')).toEqual(['İNCİR 100%'])
    expect(names('869')).toEqual([])
  })
})

describe('the stock ledger', () => {
  it('adds up movements by their direction and never lets stock fall below zero unasked', () => {
    const { id } = createProduct({ name: 'Tea', unit: 'kg', opening_stock_milliunit: 3000 })
    expect(() => createStockMovement(move(id, 'out', 3001))).toThrow('Not enough stock.')
    createStockMovement(move(id, 'out', 1000))
    createStockMovement(move(id, 'fire', 500))
    createStockMovement(move(id, 'adjustment', -250))
    expect(getProductStock(id)).toBe(1250)
    createStockMovement(move(id, 'out', 1251), { allowNegativeStock: true })
    expect(getProductStock(id)).toBe(-1)
    expect(() => createStockMovement(move(id, 'adjustment', -1), { allowNegativeStock: true })).toThrow('Not enough')
    createStockMovement(move(id, 'adjustment', 1))
    expect(getProductStock(id)).toBe(0)
  })

  it('takes a movement back once, and never what a document owns', () => {
    const { id } = createProduct({ name: 'Tea', unit: 'kg' })
    const delivery = createStockMovement(move(id, 'in', 10_000))
    const sale = createStockMovement({ ...move(id, 'out', 6000), source_type: 'satis' })
    expect(() => cancelStockMovement(delivery.id)).toThrow('would make stock negative')
    expect(() => cancelStockMovement(sale.id)).toThrow('cannot be cancelled manually')
    cancelStockMovement(sale.id, { allowSourced: true })
    cancelStockMovement(delivery.id)
    expect(() => cancelStockMovement(delivery.id)).toThrow('already cancelled')
    expect(getProductStock(id)).toBe(0)
  })

  it('counts a card at its critical level as critical, the newest first', () => {
    const ids = ['A', 'B', 'C'].map(name => createProduct({ name, unit: 'kg', critical_stock_milliunit: 10 }).id)
    createStockMovement(move(ids[1]!, 'in', 11))
    createStockMovement(move(ids[2]!, 'in', 10))
    expect(getCriticalStockProducts(1).map(product => product.name)).toEqual(['C'])
    expect(getCriticalStockCount()).toBe(2)
    expect(listProducts({ critical_only: true })).toHaveLength(2)
  })
})

it('proposes the next in-store barcode with its check digit', () => {
  expect(generateEan13Barcode()).toBe('2000000000015')
  createProduct({ name: 'Tea', unit: 'kg', barcode: '2000000000411' })
  expect(generateEan13Barcode()).toBe('2000000000428')
  getDatabase().prepare('UPDATE products SET is_deleted = 1').run()
  expect(generateEan13Barcode()).toBe('2000000000015')
})

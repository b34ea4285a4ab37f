import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import type { NewProduct } from '../../../../shared/api/stok'
import { getDatabase } from '../../../database/db'
import { setLanguage } from '../../../i18n'
import { rows } from '../../../testing/checks'
import { type Device, startLanServer } from '../../../testing/lanServer'
import { page, useRestaurant } from '../../../testing/restaurant'
import { todayLocal } from '../../../utils/dateUtils'
import { keptWrites } from '../../../wholeBooks/disk'
import { isDeliSaleSql } from '../../restoran/deliSales'
import { setShopSettings } from '../settings'

useRestaurant()

let till: Device
const get = async (path: string) => (await till.get(`/api/shop${path}`)).body
const post = (path: string, body?: object) => till.post(`/api/shop${path}`, body)
const pieces = (product_id: unknown, quantity: unknown = 1) => ({ product_id, quantity })
const sell = async (more: object = {}) =>
  (await post('/sales', { items: [pieces(1)], payment_type: 'cash', ...more })).body
const card = (name: string, more: Partial<NewProduct> = {}) =>
  page.stok.products.create({ name, unit: 'adet', sale_price_kurus: 10_00, ...more })

beforeEach(async () => {
  // The till knows only today, so midnight must not fall into a test.
  vi.setSystemTime(new Date(2026, 2, 6, 12))
  onTestFinished(() => void vi.useRealTimers())
  till = (await startLanServer()).device()
  await till.signIn('shop')
  await page.app.vat.setEnabled(true)
  await card('Olives', { barcode: '86/90', sale_price_kurus: 7_50, vat_rate: 8.2, opening_stock_milliunit: 2000 })
  await page.cari.create({ name: 'Işık', account_type: 'customer' })
  await page.cari.create({ name: 'Işık Supplies', account_type: 'supplier' })
  await page.cari.create({ name: 'Işıl', account_type: 'customer', is_active: false })
})

it('books a sale with its stock and its money, adding up the lines of one product', async () => {
  expect(await sell({ items: [pieces(1, 600), pieces('1', '500')], cari_account_id: 1, description: 'x' })).toEqual({
    sale_id: 1,
    sale_no: 'SAT-000001',
    total_kurus: 8926_50,
    payment_type: 'cash',
    negative_stock: ['Olives'],
  })
  await sell({ payment_type: 'cari', cari_account_id: '1' })
  expect(rows('SELECT quantity_milliunit FROM sale_items')).toEqual([[1100_000], [1000]])
  expect(rows('SELECT amount_kurus, description, related_cari_account_id FROM cash_transactions')).toEqual([
    [8926_50, 'Deli sale', null],
  ])
  expect(rows('SELECT cari_account_id, transaction_type, amount_kurus FROM cari_transactions')).toEqual([
    [1, 'debt', 8_12],
  ])
  expect(await page.stok.stock(1)).toBe(-1099_000)
})

it("pays into the till's account while that is active", async () => {
  const own = await page.kasa.accounts.create({ name: 'Deli' })
  const pos = await page.kasa.accounts.create({ name: 'POS', account_type: 'pos' })
  setShopSettings({ cash_account_id: own.id })
  await sell({ payment_type: 'card' })
  await page.kasa.accounts.deactivate(own.id)
  await sell({ payment_type: 'card', cash_account_id: 1 })
  expect(rows('SELECT cash_account_id FROM cash_transactions').flat()).toEqual([own.id, pos.id])
})

it('offers active piece products and customers only', async () => {
  await card('Olives, loose', { unit: 'kg', barcode: 'loose' })
  await page.stok.products.update((await card('Old olives', { barcode: 'old' })).id, { is_active: false })
  const olives = {
    id: 1,
    name: 'Olives',
    barcode: '86/90',
    unit: 'adet',
    price_kurus: 7_50,
    vat_rate: 8.2,
    stock_milliunit: 2000,
  }
  expect([await get('/products'), await get('/products?search=+OLIV')]).toEqual([
    { products: [olives] },
    { products: [olives] },
  ])
  expect(await get('/barcode/86%2F90')).toEqual({ product: olives })
  const codes = ['loose', 'old', '%20', '%E0', 'x'.repeat(41), 'x'.repeat(61)]
  expect(await Promise.all(codes.map(async code => (await get(`/barcode/${code}`)).error))).toEqual([
    'SHOP_UNIT_UNSUPPORTED',
    'SHOP_PRODUCT_NOT_FOUND',
    'SHOP_PRODUCT_NOT_FOUND',
    'SHOP_BAD_REQUEST',
    'SHOP_BAD_REQUEST',
    'not_found',
  ])
  expect(await get(`/cari?search=${encodeURIComponent('ışı')}`)).toEqual({ accounts: [{ id: 1, name: 'Işık' }] })
  await card('Black olives')
  expect((await get('/products?search=oliv')).products).toMatchObject([{ name: 'Olives' }, { name: 'Black olives' }])
})

it('refuses with a code and writes nothing', async () => {
  await card('Loose', { unit: 'kg' })
  await card('Free', { sale_price_kurus: 0 })
  await page.stok.products.update((await card('Old', { barcode: 'old' })).id, { is_active: false })
  await page.restoran.menu.items.create({ name: 'Service', price_kurus: 1 })
  const sale = (more: object) => ['/sales', { items: [pieces(1)], payment_type: 'cash', ...more }] as const
  const goods = (line: object) => ['/stock-in', { items: [pieces(1), line] }] as const
  const product = (more: object) => ['/products', { name: 'New', price_kurus: 1, ...more }] as const
  const current = { prices: { 1: 7_50 }, vat_rates: { 1: 8.2 } }
  const cases: [request: readonly [string, object], status: number, code: string, details?: object][] = [
    [sale({ items: [] }), 400, 'BAD_REQUEST'],
    [sale({ items: Array(101).fill(pieces(1)) }), 400, 'BAD_REQUEST'],
    [sale({ items: [null] }), 400, 'BAD_REQUEST'],
    [sale({ items: [pieces(true)] }), 400, 'BAD_REQUEST'],
    [sale({ items: [pieces(1, [5])] }), 400, 'QUANTITY_INVALID'],
    [sale({ items: [pieces(1, 1000)] }), 400, 'QUANTITY_INVALID'],
    [sale({ payment_type: 'cek' }), 400, 'PAYMENT_INVALID'],
    [sale({ payment_type: 'cari' }), 400, 'CARI_REQUIRED'],
    [sale({ payment_type: 'cari', cari_account_id: 2 }), 404, 'CARI_NOT_FOUND'],
    [sale({ payment_type: 'cari', cari_account_id: 3 }), 404, 'CARI_NOT_FOUND'],
    [sale({ items: [pieces(2)] }), 409, 'UNIT_UNSUPPORTED'],
    [sale({ items: [pieces(3)] }), 409, 'PRICE_MISSING', { product_name: 'Free' }],
    [sale({ items: [pieces(4)] }), 404, 'PRODUCT_NOT_FOUND'],
    [sale({ expected_vat: null }), 400, 'BAD_REQUEST'],
    [sale({ expected_prices: {} }), 409, 'PRICE_CHANGED', current],
    [sale({ expected_prices: { 1: '750' } }), 409, 'PRICE_CHANGED', current],
    [sale({ expected_prices: { 1: 750 }, expected_vat: { 1: 8 } }), 409, 'PRICE_CHANGED', current],
    [sale({ request_id: 7 }), 400, 'REQUEST_ID_INVALID'],
    [['/sales/0/cancel', {}], 400, 'BAD_REQUEST'],
    [goods(pieces(1, 100_000)), 400, 'QUANTITY_INVALID'],
    [goods(pieces(2)), 409, 'UNIT_UNSUPPORTED'],
    [goods(pieces(5)), 404, 'PRODUCT_NOT_FOUND'],
    [product({ name: 'x'.repeat(81) }), 400, 'NAME_INVALID'],
    [product({ price_kurus: 100_000_001 }), 400, 'PRICE_INVALID'],
    [product({ price_kurus: null }), 400, 'PRICE_INVALID'],
    [product({ barcode: ' old ' }), 409, 'BARCODE_CLASH', { product_name: 'Old' }],
  ]
  const writes = keptWrites()
  for (const [request, status, code, details] of cases) {
    const answer = await post(...request)
    expect([request, answer.status, answer.body]).toEqual([request, status, { error: `SHOP_${code}`, ...details }])
  }
  expect(keptWrites()).toBe(writes)
})

it('answers a repeated sale again, but not with another payment or once it is cancelled', async () => {
  const first = await sell({ request_id: 'sold-twice' })
  expect(await sell({ request_id: 'sold-twice' })).toEqual(first)
  expect(await sell({ request_id: 'sold-twice', payment_type: 'card' })).toEqual({ error: 'SHOP_REQUEST_MISMATCH' })
  await page.satis.cancel(1)
  expect(await sell({ request_id: 'sold-twice' })).toEqual({ error: 'SHOP_REQUEST_MISMATCH' })
  expect(rows('SELECT id FROM sales')).toEqual([[1]])
})

it('refuses a body of lists within lists as a bad request', async () => {
  const body = `{"request_id":"too-deep","items":${'['.repeat(16_000)}${']'.repeat(16_000)}}`
  const answer = await till.send('POST', '/api/shop/sales', body, { 'content-type': 'application/json' })
  expect(answer).toMatchObject({ status: 400, body: { error: 'bad_request' } })
})

it("cancels only today's deli sales, in whichever language they were made", async () => {
  const items = [{ product_id: 1, quantity_milliunit: 1000, unit_price_kurus: 1 }]
  await page.satis.create({ sale_date: todayLocal(), payment_type: 'cash', items })
  await page.satis.create({ sale_date: '2020-01-01', payment_type: 'cash', items, description: 'Deli sale' })
  setLanguage('tr')
  await sell()
  await sell()
  setLanguage('en')
  const answers = []
  for (const id of [1, 2, 3, 3]) answers.push((await post(`/sales/${id}/cancel`)).body.error ?? 'done')
  expect(answers).toEqual(['SHOP_SALE_NOT_FOUND', 'SHOP_SALE_NOT_CANCELLABLE', 'done', 'SHOP_SALE_NOT_CANCELLABLE'])
  expect(await get('/info')).toMatchObject({
    today: { count: 1, total_kurus: 8_12 },
    recent: [
      { id: 4, cancelled: false, cancellable: true },
      { id: 3, cancelled: true, cancellable: false },
      { id: 2, cancelled: false, cancellable: false },
    ],
  })
})

it('finds the latest deli sales without reading all other sales', () => {
  const query = `SELECT * FROM sales sale WHERE is_deleted = 0 AND ${isDeliSaleSql()} ORDER BY id DESC LIMIT 10`
  expect(JSON.stringify(getDatabase().prepare(`EXPLAIN QUERY PLAN ${query}`).all())).toContain('idx_sales_deli')
})

it('takes goods in line by line, also for a product just defined and since made inactive', async () => {
  const { product } = (await post('/products', { name: ' Tahini ', barcode: ' ', price_kurus: 0, unit: 'kg' })).body
  expect(product).toMatchObject({ id: 2, name: 'Tahini', barcode: null, unit: 'adet', price_kurus: 0 })
  await page.stok.products.update(2, { is_active: false })
  const answer = await post('/stock-in', { items: [pieces(2, 99_999), pieces(2)], note: ` ${'n'.repeat(150)}` })
  expect(answer.body).toEqual({
    count: 2,
    items: [99_999, 1].map(quantity => ({ name: 'Tahini', quantity, stock_milliunit: 100_000_000 })),
  })
  expect(
    rows('SELECT DISTINCT movement_type, source_type, description FROM stock_movements WHERE product_id = 2'),
  ).toEqual([['in', null, `Deli goods in: ${'n'.repeat(100)}`]])
})

import type { Done } from '../../../../shared/api/contract'
import {
  MAX_QUANTITY,
  PAYMENT_TYPES,
  type ShopAccount,
  type ShopInfo,
  type ShopSaleResult,
} from '../../../../shared/api/lan/shop'
import { isPlainObject } from '../../../../shared/api/rules'
import type { Sale } from '../../../../shared/api/trade'
import { statement } from '../../../database/db'
import { todayLocal } from '../../../utils/dateUtils'
import { positiveWholeNumber, trimmedText } from '../../../utils/fields'
import { getCariAccountById, listActiveCustomers } from '../../cari/cariService'
import { getCashAccountById } from '../../kasa/cashAccountService'
import { deliSaleNote, isDeliSaleSql } from '../../restoran/deliSales'
import { getCurrency } from '../../settings/currencySettings'
import { getVatEnabled, resolveLineVatRate } from '../../settings/vatSettings'
import { getProductStock } from '../../stok/stokService'
import * as sales from '../../trade/satisService'
import type { JsonBody } from '../server/routes'
import { getShopSettings } from '../settings'
import { parseId, readLine, refuse, requireLines } from './checks'
import { requirePieceProduct } from './products'

const CARI_LIMIT = 30
const RECENT_LIMIT = 10

type PricedLine = ReturnType<typeof pricedLine>

export function listCari(search: unknown): ShopAccount[] {
  return listActiveCustomers(trimmedText(search), CARI_LIMIT)
}

/** The goods are in the customer's hand, so they are sold whatever the stock says. */
export function createSale(body: JsonBody): ShopSaleResult {
  const items = requireLines(body.items)
  const payment_type = PAYMENT_TYPES.find(type => type === body.payment_type) ?? refuse('SHOP_PAYMENT_INVALID')
  const piecesOf = addUpPieces(items)
  const cari_account_id = payment_type === 'cari' ? requireCustomer(body.cari_account_id) : null
  const lines = [...piecesOf].map(([productId, pieces]) => pricedLine(productId, pieces))
  assertPricesAsShown(lines, body)
  const sale = sales.createSale(
    {
      sale_date: todayLocal(),
      payment_type,
      cari_account_id,
      cash_account_id: tillCashAccountId(),
      description: deliSaleNote(),
      items: lines.map(({ name, ...line }) => line),
    },
    { allowNegativeStock: true },
  )
  return {
    sale_id: sale.id,
    sale_no: sale.sale_no,
    total_kurus: sale.total_kurus,
    payment_type: sale.payment_type,
    negative_stock: lines.filter(line => getProductStock(line.product_id) < 0).map(line => line.name),
  }
}

/** For an answer that is given again: the sale may have been cancelled since, here or at the desk. */
export function assertStillSold({ sale_id }: ShopSaleResult): void {
  if (sales.getSaleById(sale_id)?.is_cancelled !== 0) refuse('SHOP_REQUEST_MISMATCH')
}

export function cancelSale(id: unknown): Done {
  const sale = statement<Sale>(`SELECT * FROM ${deliSales()} AND id = ?`).get(parseId(id))
  if (!sale) refuse('SHOP_SALE_NOT_FOUND')
  if (!isCancellable(sale)) refuse('SHOP_SALE_NOT_CANCELLABLE')
  return sales.cancelSale(sale.id)
}

export function getInfo(): ShopInfo {
  const today = statement<ShopInfo['today']>(`
    SELECT COUNT(*) AS count, COALESCE(SUM(total_kurus), 0) AS total_kurus
    FROM ${deliSales()} AND is_cancelled = 0 AND sale_date = ?`).get(todayLocal())!
  const recent = statement<Sale>(`SELECT * FROM ${deliSales()} ORDER BY id DESC LIMIT ${RECENT_LIMIT}`).all()
  return {
    currency: getCurrency().symbol,
    vat_enabled: getVatEnabled(),
    today,
    recent: recent.map(sale => ({
      id: sale.id,
      sale_no: sale.sale_no,
      total_kurus: sale.total_kurus,
      payment_type: sale.payment_type,
      cancelled: Boolean(sale.is_cancelled),
      cancellable: isCancellable(sale),
      created_at: sale.created_at,
    })),
  }
}

function deliSales(): string {
  return `sales sale WHERE is_deleted = 0 AND ${isDeliSaleSql()}`
}

function isCancellable(sale: Sale): boolean {
  return !sale.is_cancelled && sale.sale_date === todayLocal()
}

/** By product, in the order of their first lines. */
function addUpPieces(items: unknown[]): Map<number, number> {
  const piecesOf = new Map<number, number>()
  for (const item of items) {
    const { productId, pieces } = readLine(item, MAX_QUANTITY)
    piecesOf.set(productId, (piecesOf.get(productId) ?? 0) + pieces)
  }
  return piecesOf
}

function requireCustomer(id: unknown): number {
  const account = getCariAccountById(positiveWholeNumber(id) ?? refuse('SHOP_CARI_REQUIRED'))
  const mayBuy = account?.is_active && ['customer', 'both'].includes(account.account_type)
  return mayBuy ? account.id : refuse('SHOP_CARI_NOT_FOUND')
}

function pricedLine(product_id: number, pieces: number) {
  const { name, sale_price_kurus, vat_rate } = requirePieceProduct(product_id)
  if (!sale_price_kurus || sale_price_kurus < 0) refuse('SHOP_PRICE_MISSING', { product_name: name })
  return {
    name,
    product_id,
    quantity_milliunit: pieces * 1000,
    unit_price_kurus: sale_price_kurus,
    vat_rate: resolveLineVatRate(vat_rate),
  }
}

/** The customer was told a total, and the desk may have changed a price or a rate since the scan. */
function assertPricesAsShown(lines: PricedLine[], body: JsonBody): void {
  const [prices, rates] = [body.expected_prices, body.expected_vat].map(shown =>
    shown === undefined || isPlainObject(shown) ? (shown as JsonBody | undefined) : refuse('SHOP_BAD_REQUEST'),
  )
  const changed = lines.filter(
    ({ product_id, unit_price_kurus, vat_rate }) =>
      (prices && prices[product_id] !== unit_price_kurus) || (rates && rates[product_id] !== vat_rate),
  )
  if (changed.length === 0) return
  refuse('SHOP_PRICE_CHANGED', {
    prices: Object.fromEntries(changed.map(line => [line.product_id, line.unit_price_kurus])),
    vat_rates: Object.fromEntries(changed.map(line => [line.product_id, line.vat_rate])),
  })
}

/** Without a usable one, the cash book decides where the money goes. */
function tillCashAccountId(): number | null {
  const id = getShopSettings().cash_account_id
  return id && getCashAccountById(id)?.is_active ? id : null
}

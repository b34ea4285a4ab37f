import { MAX_NOTE_LENGTH, type ShopProduct, type ShopStockInResult } from '../../../../shared/api/lan/shop'
import type { Product } from '../../../../shared/api/stok'
import { beginningFirst } from '../../../../shared/textFold'
import { inTransaction } from '../../../database/db'
import { t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { trimmedText } from '../../../utils/fields'
import { lineVatRateResolver, resolveLineVatRate } from '../../settings/vatSettings'
import * as stock from '../../stok/stokService'
import type { JsonBody } from '../server/routes'
import { readLine, refuse, requireLines } from './checks'

const PIECE = 'adet'
const SEARCH_LIMIT = 500
const MAX_STOCK_IN_QUANTITY = 99_999
const MAX_NAME_LENGTH = 80
const MAX_BARCODE_LENGTH = 40
const MAX_PRICE_KURUS = 100_000_000

type Card = Omit<Product, 'current_stock_milliunit'>

export function searchProducts(search: unknown): ShopProduct[] {
  const rateOf = lineVatRateResolver()
  const text = trimmedText(search)
  const found = stock.listProducts({ search: text, is_active: true }, { unit: PIECE, limit: SEARCH_LIMIT })
  return beginningFirst(found, text).map(product => shopProduct(product, product.current_stock_milliunit, rateOf))
}

export function findByBarcode(code: unknown): ShopProduct | null {
  const card = stock.listBarcodeHolders(normalizeBarcode(code)).find(card => card.is_active && !card.is_service)
  return card ? shopProduct(assertPieces(card), stock.getProductStock(card.id)) : null
}

export function createProduct(body: JsonBody): ShopProduct {
  const name = trimmedText(body.name)
  if (!name || name.length > MAX_NAME_LENGTH) refuse('SHOP_NAME_INVALID')
  const priceKurus = body.price_kurus
  if (typeof priceKurus !== 'number' || !Number.isInteger(priceKurus)) refuse('SHOP_PRICE_INVALID')
  if (priceKurus < 0 || priceKurus > MAX_PRICE_KURUS) refuse('SHOP_PRICE_INVALID')
  const barcode = normalizeBarcode(body.barcode)
  const [holder] = stock.listBarcodeHolders(barcode)
  if (holder) refuse('SHOP_BARCODE_CLASH', { product_name: holder.name })
  const product = stock.createProduct({ name, barcode, unit: PIECE, sale_price_kurus: priceKurus })
  return shopProduct(product, product.current_stock_milliunit)
}

/** Goods may also arrive for a product that is not on sale at the moment. */
export function stockIn(body: JsonBody): ShopStockInResult {
  const lines = requireLines(body.items).map(line => {
    const { productId, pieces } = readLine(line, MAX_STOCK_IN_QUANTITY)
    return { card: requirePieceProduct(productId, { mayBeInactive: true }), pieces }
  })
  const note = trimmedText(body.note).slice(0, MAX_NOTE_LENGTH)
  const movement = {
    movement_type: 'in',
    movement_date: todayLocal(),
    description: t('restoran.shop_stockin_note') + (note && `: ${note}`),
  } as const
  inTransaction(() => {
    for (const { card, pieces } of lines) {
      stock.createStockMovement({ ...movement, product_id: card.id, quantity_milliunit: pieces * 1000 })
    }
  })
  return {
    count: lines.length,
    items: lines.map(({ card, pieces }) => ({
      name: card.name,
      quantity: pieces,
      stock_milliunit: stock.getProductStock(card.id),
    })),
  }
}

export function requirePieceProduct(id: number, { mayBeInactive = false } = {}): Card {
  const card = stock.findProduct(id)
  if (!card || card.is_service || !(card.is_active || mayBeInactive)) refuse('SHOP_PRODUCT_NOT_FOUND')
  return assertPieces(card)
}

function assertPieces(card: Card): Card {
  return (card.unit || PIECE) === PIECE ? card : refuse('SHOP_UNIT_UNSUPPORTED')
}

function normalizeBarcode(value: unknown): string {
  const barcode = trimmedText(value)
  return barcode.length <= MAX_BARCODE_LENGTH ? barcode : refuse('SHOP_BAD_REQUEST')
}

function shopProduct(card: Card, stock_milliunit: number, rateOf = resolveLineVatRate): ShopProduct {
  const { id, name, barcode, sale_price_kurus, vat_rate } = card
  return {
    id,
    name,
    barcode: barcode || null,
    unit: PIECE,
    price_kurus: sale_price_kurus ?? 0,
    vat_rate: rateOf(vat_rate),
    stock_milliunit,
  }
}

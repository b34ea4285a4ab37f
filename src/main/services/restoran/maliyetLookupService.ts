import type { PriceLookupRow } from '../../../shared/api/restoran'
import { MAX_QUERY_LENGTH } from '../../../shared/costRules'
import { statement } from '../../database/db'
import { beginsWith, contains, likeParam } from '../../database/likeEscape'

const MAX_RESULTS = 20

const LAST_LINE_ID = `
  SELECT line.id FROM purchase_items line WHERE line.product_id = product.id AND line.is_deleted = 0
  ORDER BY line.id DESC LIMIT 1`

const LAST_PURCHASE_PRICE = `
  SELECT line.unit_price_kurus FROM purchase_items line JOIN purchases purchase ON purchase.id = line.purchase_id
  WHERE line.product_id = ? AND line.is_deleted = 0 AND purchase.is_deleted = 0 AND purchase.is_cancelled = 0
  ORDER BY purchase.purchase_date DESC, line.id DESC LIMIT 1`

const STOCK_PRODUCTS = `
  SELECT id, name, unit, purchase_price_kurus, sale_price_kurus FROM products product
  WHERE is_deleted = 0 AND is_service = 0`
const BY_NAME = `tr_lower(name), id LIMIT ${MAX_RESULTS}`

type Product = Omit<PriceLookupRow, 'last_purchase_price_kurus'>

/** Prices to copy into an ingredient by hand. Without a text, what was bought last comes first. */
export function searchProducts(query?: string | null): PriceLookupRow[] {
  const text = (query ?? '').trim().slice(0, MAX_QUERY_LENGTH)
  const products = text
    ? statement<Product>(`
        ${STOCK_PRODUCTS} AND ${contains('name', 'text')}
        ORDER BY ${beginsWith('name', 'text')} DESC, ${BY_NAME}`).all({ text: likeParam(text) })
    : statement<Product>(`${STOCK_PRODUCTS} ORDER BY (${LAST_LINE_ID}) DESC NULLS LAST, ${BY_NAME}`).all()
  const lastPurchase = statement<{ unit_price_kurus: number }>(LAST_PURCHASE_PRICE)
  return products.map(product => ({
    ...product,
    last_purchase_price_kurus: lastPurchase.get(product.id)?.unit_price_kurus ?? null,
  }))
}

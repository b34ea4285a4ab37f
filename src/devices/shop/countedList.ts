import type { RefusalDetails } from '../../shared/api/lan/protocol'
import type { ShopProduct } from '../../shared/api/lan/shop'
import { sumOf } from '../../shared/arithmetic'
import { calculateVatAmount } from '../../shared/vat'

/** The cart and the list of incoming goods: one line for each product, in the order in which they came. */

export interface Line {
  product: ShopProduct
  quantity: number
}

export type CountedList = readonly Line[]

export function withOneMore(list: CountedList, product: ShopProduct, maxQuantity: number): CountedList {
  const quantity = quantityOf(list, product.id)
  if (quantity === 0) return [...list, { product, quantity: 1 }]
  return withQuantity(list, product.id, Math.min(maxQuantity, quantity + 1))
}

/** Below 1 the line goes. */
export function withQuantity(list: CountedList, productId: number, quantity: number): CountedList {
  return list.map(line => (line.product.id === productId ? { ...line, quantity } : line)).filter(hasPieces)
}

/** What was scanned while `booked` was under way stays. */
export function without(list: CountedList, booked: CountedList): CountedList {
  return list
    .map(({ product, quantity }) => ({ product, quantity: quantity - quantityOf(booked, product.id) }))
    .filter(hasPieces)
}

export function applyPriceChanges(list: CountedList, { prices, vat_rates }: RefusalDetails): CountedList {
  return list.map(({ product, quantity }) => ({
    quantity,
    product: {
      ...product,
      price_kurus: prices?.[product.id] ?? product.price_kurus,
      vat_rate: vat_rates?.[product.id] ?? product.vat_rate,
    },
  }))
}

export function unitGross(product: ShopProduct): number {
  return lineGross({ product, quantity: 1 })
}

export function lineGross({ product, quantity }: Line): number {
  const netKurus = quantity * product.price_kurus
  return netKurus + calculateVatAmount(netKurus, product.vat_rate)
}

export function cartTotal(list: CountedList): number {
  return sumOf(list, lineGross)
}

function quantityOf(list: CountedList, productId: number): number {
  return list.find(line => line.product.id === productId)?.quantity ?? 0
}

function hasPieces(line: Line): boolean {
  return line.quantity > 0
}

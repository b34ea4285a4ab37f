import type { ProductChoice } from '../../../shared/api/stok'
import type { DocumentLine } from '../../../shared/api/trade'
import { normalizeVatRate } from '../../../shared/vat'
import type { VatSettings } from '../../kit/useVatSettings'
import { ONE_UNIT, parseQuantityToMilliunitOrZero, quantityInputText } from '../../utils/formatQuantity'
import { formatKurus, parseAmountToKurusOrZero } from '../../utils/money'
import { formatRate, parseRate } from '../../utils/parseNumber'
import type { OrderKind } from '../kinds'

/** A line as it is typed. */
export interface OrderLine {
  /** Stays with the line while others come and go. */
  key: number
  /** Empty for none. */
  product_id: string
  quantity: string
  unit_price: string
  vat_rate: string
}

/** What decides the price and the rate that a product brings into a line. */
export interface Pricing {
  priceField: OrderKind['priceField']
  vat: VatSettings
}

let lastKey = 0

export function emptyOrderLine(vatRate = 0): OrderLine {
  return { key: ++lastKey, product_id: '', quantity: '', unit_price: '', vat_rate: formatRate(vatRate) }
}

export function storedOrderLine(line: DocumentLine): OrderLine {
  return {
    ...emptyOrderLine(normalizeVatRate(line.vat_rate)),
    product_id: String(line.product_id),
    quantity: quantityInputText(line.quantity_milliunit),
    unit_price: formatKurus(line.unit_price_kurus),
  }
}

export function rateOf(product: ProductChoice | undefined, vat: VatSettings): number {
  return vat.isEnabled ? normalizeVatRate(product?.vat_rate ?? vat.defaultRate) : 0
}

export function withProduct(line: OrderLine, product: ProductChoice | undefined, pricing: Pricing): OrderLine {
  const priceKurus = product?.[pricing.priceField] ?? null
  return {
    ...line,
    product_id: String(product?.id ?? ''),
    unit_price: priceKurus === null ? '' : formatKurus(priceKurus),
    vat_rate: formatRate(rateOf(product, pricing.vat)),
  }
}

/** The line that a scan leaves: the product's own with one unit more, else the first free one, else a new one. */
export function scannedLine(lines: readonly OrderLine[], product: ProductChoice, pricing: Pricing): OrderLine {
  const own = lines.find(line => line.product_id === String(product.id))
  if (own) return { ...own, quantity: quantityInputText(parseQuantityToMilliunitOrZero(own.quantity) + ONE_UNIT) }
  const free = lines.find(line => !line.product_id) ?? emptyOrderLine()
  return withProduct({ ...free, quantity: quantityInputText(ONE_UNIT) }, product, pricing)
}

/** Puts the line in the place of the one with its key, or at the end. */
export function withLine(lines: readonly OrderLine[], changed: OrderLine): OrderLine[] {
  if (!lines.some(line => line.key === changed.key)) return [...lines, changed]
  return lines.map(line => (line.key === changed.key ? changed : line))
}

/** What is no number counts as 0. */
export function parseLine(line: OrderLine) {
  return {
    product_id: Number(line.product_id),
    quantity_milliunit: parseQuantityToMilliunitOrZero(line.quantity),
    unit_price_kurus: parseAmountToKurusOrZero(line.unit_price),
    vat_rate: normalizeVatRate(parseRate(line.vat_rate)),
  }
}

/** The name of a line's control in the form. */
export function lineField(line: OrderLine, field: Exclude<keyof OrderLine, 'key'>): string {
  return `${field}-${line.key}`
}

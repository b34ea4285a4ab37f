import type { RefusalDetails } from '../../../../shared/api/lan/protocol'
import type { ShopErrorCode } from '../../../../shared/api/lan/shop'
import { positiveWholeNumber } from '../../../utils/fields'
import { CodedRefusal } from '../refusal'
import type { JsonBody } from '../server/routes'

const MAX_LINES = 100

export function refuse(code: ShopErrorCode, details?: RefusalDetails): never {
  throw new CodedRefusal(code, code, details)
}

export function parseId(value: unknown): number {
  return positiveWholeNumber(value) ?? refuse('SHOP_BAD_REQUEST')
}

export function requireLines(items: unknown): unknown[] {
  return Array.isArray(items) && items.length > 0 && items.length <= MAX_LINES ? items : refuse('SHOP_BAD_REQUEST')
}

export function readLine(line: unknown, maxPieces: number): { productId: number; pieces: number } {
  const { product_id, quantity } = (line ?? {}) as JsonBody
  const productId = parseId(product_id)
  const pieces = positiveWholeNumber(quantity)
  return pieces && pieces <= maxPieces ? { productId, pieces } : refuse('SHOP_QUANTITY_INVALID')
}

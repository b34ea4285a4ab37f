/** The till counts whole pieces. Its prices are without VAT. */

export const MAX_QUANTITY = 999
export const MAX_NOTE_LENGTH = 100

export const PAYMENT_TYPES = ['cash', 'card', 'transfer', 'cari'] as const
export type ShopPaymentType = (typeof PAYMENT_TYPES)[number]

export const SHOP_ERROR_STATUS = {
  SHOP_BAD_REQUEST: 400,
  SHOP_REQUEST_ID_INVALID: 400,
  SHOP_QUANTITY_INVALID: 400,
  SHOP_PAYMENT_INVALID: 400,
  SHOP_CARI_REQUIRED: 400,
  SHOP_NAME_INVALID: 400,
  SHOP_PRICE_INVALID: 400,
  SHOP_PRODUCT_NOT_FOUND: 404,
  SHOP_CARI_NOT_FOUND: 404,
  SHOP_SALE_NOT_FOUND: 404,
  SHOP_PRICE_MISSING: 409,
  SHOP_PRICE_CHANGED: 409,
  SHOP_BARCODE_CLASH: 409,
  SHOP_UNIT_UNSUPPORTED: 409,
  SHOP_REQUEST_MISMATCH: 409,
  SHOP_SALE_NOT_CANCELLABLE: 409,
}
export type ShopErrorCode = keyof typeof SHOP_ERROR_STATUS

export interface ShopProduct {
  id: number
  name: string
  barcode: string | null
  unit: string
  /** 0 when none is set. */
  price_kurus: number
  vat_rate: number
  stock_milliunit: number
}

export interface ShopAccount {
  id: number
  name: string
}

export interface ShopSaleResult {
  sale_id: number
  sale_no: string
  total_kurus: number
  payment_type: string
  /** The names of the sold products whose stock is now below zero. */
  negative_stock: string[]
}

export interface ShopStockInResult {
  count: number
  items: { name: string; quantity: number; stock_milliunit: number }[]
}

export interface ShopInfo {
  currency: string
  vat_enabled: boolean
  today: { count: number; total_kurus: number }
  recent: ShopRecentSale[]
}

export interface ShopRecentSale {
  id: number
  sale_no: string
  total_kurus: number
  payment_type: string
  cancelled: boolean
  cancellable: boolean
  created_at: string
}

export interface ProductAnswer {
  product: ShopProduct
}

export interface ProductsAnswer {
  products: ShopProduct[]
}

export interface AccountsAnswer {
  accounts: ShopAccount[]
}

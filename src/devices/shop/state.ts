import type { WebTextKey } from '../../shared/api/lan/protocol'
import { MAX_QUANTITY, type ShopErrorCode, type ShopInfo, type ShopProduct } from '../../shared/api/lan/shop'
import { createCall } from '../common/call'
import { messageLine } from '../common/dom'
import { formatMoney } from '../common/format'
import { createRequestIds } from '../common/requestIds'
import { sheetMessage } from '../common/sheet'
import type { CountedList } from './countedList'

const ERROR_TEXTS: Record<ShopErrorCode, WebTextKey> = {
  SHOP_BAD_REQUEST: 'err_generic',
  SHOP_REQUEST_ID_INVALID: 'err_generic',
  SHOP_PRICE_CHANGED: 'shop_err_price_changed',
  SHOP_PRICE_MISSING: 'shop_err_price_missing',
  SHOP_BARCODE_CLASH: 'shop_err_barcode_clash',
  SHOP_PRODUCT_NOT_FOUND: 'shop_err_product_not_found',
  SHOP_QUANTITY_INVALID: 'shop_err_quantity',
  SHOP_PAYMENT_INVALID: 'shop_err_payment',
  SHOP_CARI_REQUIRED: 'shop_err_cari_required',
  SHOP_CARI_NOT_FOUND: 'shop_err_cari_not_found',
  SHOP_NAME_INVALID: 'shop_err_name',
  SHOP_PRICE_INVALID: 'shop_err_price',
  SHOP_SALE_NOT_FOUND: 'shop_err_sale_not_found',
  SHOP_SALE_NOT_CANCELLABLE: 'shop_err_not_cancellable',
  SHOP_UNIT_UNSUPPORTED: 'shop_err_unit',
  SHOP_REQUEST_MISMATCH: 'shop_err_request_mismatch',
}

/** The name of a list is also that of its view, and the key of the action that books it. */
export type ListName = 'sale' | 'stockin'
export type View = ListName | 'recent'

export const MAX_QUANTITIES: Record<ListName, number> = { sale: MAX_QUANTITY, stockin: Number.POSITIVE_INFINITY }

export const state = {
  view: 'sale' as View,
  info: { currency: '', vat_enabled: false, today: { count: 0, total_kurus: 0 }, recent: [] } as ShopInfo,
  lists: { sale: [], stockin: [] } as Record<ListName, CountedList>,
  allProducts: [] as ShopProduct[],
  /** Null while no name was searched. */
  results: null as ShopProduct[] | null,
  /** The barcode for which a product is being defined. */
  unknown: null as string | null,
  /** The product that has just been added, until its line is drawn. */
  flashId: null as number | null,
  /** A list is being booked. */
  isBusy: false,
  /** The scans that wait for an answer. */
  lookUpCount: 0,
  /** The articles whose scans got none. */
  missing: { sale: [], stockin: [] } as Record<ListName, string[]>,
  redraw() {},
}

export const message = messageLine()
export const requestIds = createRequestIds('s')
export const call = createCall({ requestIds, errorTexts: ERROR_TEXTS, showError })

export function showError(text: string): () => void {
  return (sheetMessage() ?? message).show(text)
}

export function changeList(name: ListName, list: CountedList): void {
  state.lists[name] = list
  if (list.length === 0) {
    state.missing[name] = []
    requestIds.releaseRequestId(name)
  } else requestIds.noteChange(name)
  state.redraw()
}

export function money(kurus: number): string {
  return formatMoney(kurus, state.info.currency)
}

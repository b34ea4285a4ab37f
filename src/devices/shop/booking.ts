import type { ShopPaymentType, ShopProduct, ShopSaleResult, ShopStockInResult } from '../../shared/api/lan/shop'
import type { CallOptions } from '../common/call'
import { closeSheet, sheetMessage } from '../common/sheet'
import { doubtNextTap } from '../common/taps'
import { t } from '../common/texts'
import { applyPriceChanges, without } from './countedList'
import { loadAll, loadInfo } from './loading'
import { focusScan, holdsHalfACode, resetScan, watchTyping } from './scanning'
import { call, changeList, type ListName, message, money, requestIds, showError, state } from './state'

export async function paySale(payment_type: ShopPaymentType, cari_account_id?: number): Promise<void> {
  const shown = (figureOf: (product: ShopProduct) => number) =>
    Object.fromEntries(state.lists.sale.map(({ product }) => [product.id, figureOf(product)]))
  const sale = await book<ShopSaleResult>('sale', '/api/shop/sales', {
    body: {
      payment_type,
      cari_account_id,
      expected_prices: shown(product => product.price_kurus),
      expected_vat: shown(product => product.vat_rate),
    },
    onRefusal(_status, refusal) {
      if (refusal.prices) {
        // The new total lies under the accounts.
        closeSheet()
        changeList('sale', applyPriceChanges(state.lists.sale, refusal))
      }
      return false
    },
  })
  if (!sale) return
  const done = t('shop_sale_done', { no: sale.sale_no, total: money(sale.total_kurus) })
  const names = sale.negative_stock.join(', ')
  if (names) message.show(`${done} ${t('shop_negative_stock', { names })}`, 'warning')
  else message.show(done, 'success')
  loadInfo({ isQuiet: true })
}

export async function saveStock(noteField: HTMLInputElement): Promise<void> {
  const note = noteField.value.trim()
  const goods = await book<ShopStockInResult>('stockin', '/api/shop/stock-in', { body: { note: note || undefined } })
  if (!goods) return
  if (noteField.value.trim() === note) noteField.value = ''
  message.show(t('shop_stockin_done', { count: goods.count }), 'success')
  loadAll({ isQuiet: true })
}

/** Sends the list as it is now. The cashier may go on scanning meanwhile. */
async function book<Result>(name: ListName, path: string, options: CallOptions): Promise<Result | null> {
  const sent = state.lists[name]
  if (sent.length === 0 || state.isBusy) return null
  if (state.lookUpCount > 0) {
    // The next customer would pay for what is missing.
    showError(t('loading'))
    return null
  }
  if (requestIds.mayBookTwice(name)) {
    // Said once: whoever taps again has looked, and means a new booking.
    requestIds.releaseRequestId(name)
    showError(t('shop_err_request_mismatch'))
    doubtNextTap()
    return null
  }
  const wasTypedSince = watchTyping()
  const items = sent.map(({ product, quantity }) => ({ product_id: product.id, quantity }))
  // The tapped button is about to be disabled, and would then swallow a scanner's keys.
  if (!sheetMessage()) focusScan()
  state.isBusy = true
  state.redraw()
  const result = await call<Result>(path, { ...options, key: name, body: { items, ...options.body } })
  state.isBusy = false
  if (result) {
    closeSheet()
    state.missing[name] = []
    changeList(name, without(state.lists[name], sent))
    if (!wasTypedSince() && !holdsHalfACode()) resetScan()
  } else {
    if (state.lists[name].length === 0) requestIds.releaseRequestId(name)
    state.redraw()
  }
  return result
}

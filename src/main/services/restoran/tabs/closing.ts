import type {
  CloseOptions,
  LineSelection,
  OpenTab,
  PayItemsOptions,
  TabAfterPartSale,
  TabAfterSale,
  TabLine,
  TabPayment,
  TabSaleOptions,
} from '../../../../shared/api/restoran'
import { isNonEmptyArray } from '../../../../shared/api/rules'
import { lineKurus, splitDiscount } from '../../../../shared/tabLineMoney'
import { timeStamp } from '../../../database/rows'
import { t } from '../../../i18n'
import { getCashTransactionById } from '../../kasa/cashService'
import { updateRow } from '../rows'
import { assertExpectedKurus, changeTab } from './change'
import { computeStockWarnings, createSaleForLines } from './sale'
import {
  assertQuantity,
  depositKurusOf,
  listActiveDeposits,
  listLiveLines,
  listUnpaidLines,
  netKurusOf,
  updateLine,
  updateLinePart,
  updateTab,
} from './tabRows'

/** The two ways in which lines get paid: all that is left, or a selection. Each makes one sale. */

export function closeTab(tabId: number, options?: CloseOptions | null): TabAfterSale {
  return changeTab(tabId, tab => {
    if (listLiveLines(tabId).length === 0) throw new Error(t('restoran.err_tab_empty'))
    const lines = listUnpaidLines(tabId)
    const deposits = listActiveDeposits(tabId)
    const remainingKurus = netKurusOf(lines) - depositKurusOf(deposits)
    assertNoCancelRequest(lines, remainingKurus)
    assertExpectedKurus(options?.expected_remaining_kurus, remainingKurus)
    if (remainingKurus < 0) throw new Error(t('restoran.err_close_deposit_exceeds'))

    const warnings = computeStockWarnings(lines)
    // No line is left when the others were paid by selection and the last unpaid one was then removed.
    if (lines.length > 0) sellRest(tab, lines, deposits, options ?? {})
    markClosed(tabId)
    return { stock_warnings: warnings }
  })
}

export function payTabItems(
  tabId: number,
  selections: LineSelection[],
  options?: PayItemsOptions | null,
): TabAfterPartSale {
  return changeTab(tabId, tab => {
    if (!isNonEmptyArray(selections)) throw new Error(t('restoran.err_split_empty'))
    // A deposit belongs to no line, so nobody could say which lines it has paid.
    if (listActiveDeposits(tabId).length > 0) throw new Error(t('restoran.err_split_has_deposits'))
    const chosen = chooseLines(listUnpaidLines(tabId), selections)
    const soldLines = chosen.map(({ line, quantityMilliunit }) => ({
      ...line,
      ...splitDiscount(line, quantityMilliunit).part,
    }))
    assertExpectedKurus(options?.expected_selected_kurus, netKurusOf(soldLines))

    const warnings = computeStockWarnings(soldLines)
    const saleId = createSaleForLines(tab, soldLines, options ?? {})
    for (const { line, quantityMilliunit } of chosen) updateLinePart(line, quantityMilliunit, { paid_sale_id: saleId })
    if (listUnpaidLines(tabId).length === 0) markClosed(tabId)
    return { payment_sale_id: saleId, stock_warnings: warnings }
  })
}

function sellRest(tab: OpenTab, lines: TabLine[], deposits: TabPayment[], options: TabSaleOptions): void {
  const prepaidKurus = depositKurusOf(deposits)
  const isPrepaid = prepaidKurus > 0 && prepaidKurus === netKurusOf(lines)
  const terms = {
    ...options,
    // Turnover, VAT and stock fall on the day when the first money came in, also when the tab runs past midnight.
    sale_date: dayOf(deposits[0]) ?? options.sale_date,
    ...(isPrepaid && { payment_type: largestOf(deposits).payment_type, cari_account_id: null }),
  }
  const saleId = createSaleForLines(tab, lines, terms, prepaidKurus)
  for (const deposit of deposits) updateRow('open_tab_payments', deposit.id, { sale_id: saleId })
  for (const line of lines) updateLine(line.id, { paid_sale_id: saleId })
}

function markClosed(tabId: number): void {
  const newestSaleId = Math.max(...listLiveLines(tabId).map(line => line.paid_sale_id ?? 0))
  updateTab(tabId, { status: 'closed', closed_at: timeStamp(), sale_id: newestSaleId })
}

function dayOf(deposit: TabPayment | undefined): string | undefined {
  if (!deposit?.cash_transaction_id) return undefined
  return getCashTransactionById(deposit.cash_transaction_id)?.transaction_date.slice(0, 10)
}

/** The oldest among equals. */
function largestOf(deposits: TabPayment[]): TabPayment {
  return deposits.reduce((largest, deposit) => (deposit.amount_kurus > largest.amount_kurus ? deposit : largest))
}

/** Where approving would take more off the bill than remains of it, the message says to undo a deposit first. */
function assertNoCancelRequest(lines: TabLine[], remainingKurus: number): void {
  const requested = lines.filter(line => line.cancel_request_status === 'pending')
  if (requested.some(line => lineKurus(line) > remainingKurus)) {
    throw new Error(t('restoran.err_close_cancel_request_pending_deposit'))
  }
  if (requested.length > 0) throw new Error(t('restoran.err_close_cancel_request_pending'))
}

/** Selections of one line add up. */
function chooseLines(lines: TabLine[], selections: LineSelection[]): { line: TabLine; quantityMilliunit: number }[] {
  const quantities = new Map<number, number>()
  for (const selection of selections) {
    assertQuantity(selection?.quantity_milliunit)
    quantities.set(selection.item_id, (quantities.get(selection.item_id) ?? 0) + selection.quantity_milliunit)
  }
  return [...quantities].map(([itemId, quantityMilliunit]) => {
    const line = lines.find(unpaid => unpaid.id === itemId)
    if (!line) throw new Error(t('restoran.err_split_item_invalid'))
    if (line.cancel_request_status === 'pending') throw new Error(t('restoran.err_close_cancel_request_pending'))
    if (quantityMilliunit > line.quantity_milliunit) throw new Error(t('restoran.err_split_qty_exceeds'))
    return { line, quantityMilliunit }
  })
}

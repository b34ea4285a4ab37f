import type { WebTextKey } from '../../shared/api/lan/protocol'
import type { WaiterErrorCode, WaiterMenu, WaiterTable, WaiterTabView } from '../../shared/api/lan/waiter'
import { createCall } from '../common/call'
import { messageLine } from '../common/dom'
import { formatMoney } from '../common/format'
import { createRequestIds } from '../common/requestIds'
import { sheetMessage } from '../common/sheet'

const ERROR_TEXTS: Record<WaiterErrorCode, WebTextKey> = {
  WAITER_BAD_REQUEST: 'err_generic',
  WAITER_REQUEST_ID_INVALID: 'err_generic',
  WAITER_TABLE_OCCUPIED: 'waiter_err_table_occupied',
  WAITER_TABLE_INVALID: 'waiter_err_table_invalid',
  WAITER_TAB_NOT_FOUND: 'waiter_err_tab_gone',
  WAITER_TAB_CLOSED: 'waiter_err_tab_gone',
  WAITER_ITEM_NOT_FOUND: 'waiter_err_item_gone',
  WAITER_ITEM_SENT: 'waiter_err_item_sent',
  WAITER_ITEM_PAID: 'waiter_err_item_paid',
  WAITER_MENU_ITEM_NOT_FOUND: 'waiter_err_menu_item',
  WAITER_QUANTITY_INVALID: 'waiter_err_quantity',
  WAITER_NOTE_INVALID: 'waiter_err_note',
  WAITER_NOTHING_TO_SEND: 'waiter_err_nothing_to_send',
  WAITER_TAB_NOT_EMPTY: 'waiter_err_tab_not_empty',
  WAITER_ITEM_NOT_SENT: 'waiter_err_item_not_sent',
  WAITER_CANCEL_PENDING: 'waiter_err_cancel_pending',
  WAITER_CANCEL_REASON_INVALID: 'waiter_err_cancel_reason',
  WAITER_TAB_HAS_DEPOSITS: 'waiter_err_tab_has_deposits',
  WAITER_EDIT_BELOW_PAYMENTS: 'waiter_err_edit_below_payments',
}

/** What a tile knows of its tab before that has loaded. */
export type TabName = Pick<WaiterTabView, 'id' | 'table_no'>

export const state = {
  view: 'tables' as 'tables' | 'tab' | 'menu',
  tables: null as WaiterTable[] | null,
  /** The tab of the tab and menu views. */
  chosen: null as TabName | null,
  tab: null as WaiterTabView | null,
  /** `tab` was asked for after the last action had ended, so it shows what became of those without an answer. */
  isTabCurrent: false,
  menu: null as WaiterMenu | null,
  /** The actions under way or waiting for their turn. */
  actionCount: 0,
  redraw() {},
}

export const message = messageLine()
export const requestIds = createRequestIds('w')
export const call = createCall({
  requestIds,
  errorTexts: ERROR_TEXTS,
  showError: text => (sheetMessage() ?? message).show(text),
})

export function isBusy(): boolean {
  return state.actionCount > 0
}

/** The handler for a tap that has no effect while an action is under way. */
export function whenIdle(action: () => unknown): () => void {
  return () => {
    if (!isBusy()) action()
  }
}

export function tabPath(tabId: number): string {
  return `/api/waiter/tabs/${tabId}`
}

export function openTableKey(tableName: string): string {
  return `open|${tableName}`
}

export function money(kurus: number): string {
  return formatMoney(kurus, state.menu?.currency)
}

import type { WaiterErrorCode } from '../../../../shared/api/lan/waiter'
import { type TextKey, t } from '../../../i18n'
import { CodedRefusal } from '../refusal'

/** The tabs refuse in words, which are meant for the desk. A phone gets the code that stands for them. */
export const CODES_OF_TEXTS: [TextKey, WaiterErrorCode][] = [
  ['restoran.err_table_occupied', 'WAITER_TABLE_OCCUPIED'],
  ['restoran.err_tab_not_found', 'WAITER_TAB_NOT_FOUND'],
  ['restoran.err_tab_not_open', 'WAITER_TAB_CLOSED'],
  ['restoran.err_menu_item_not_found', 'WAITER_MENU_ITEM_NOT_FOUND'],
  ['restoran.err_product_not_found', 'WAITER_MENU_ITEM_NOT_FOUND'],
  ['restoran.err_item_not_found', 'WAITER_ITEM_NOT_FOUND'],
  ['restoran.err_item_paid', 'WAITER_ITEM_PAID'],
  ['restoran.err_quantity_invalid', 'WAITER_QUANTITY_INVALID'],
  ['restoran.err_table_name_empty', 'WAITER_TABLE_INVALID'],
  ['restoran.err_release_not_empty', 'WAITER_TAB_NOT_EMPTY'],
  ['restoran.err_cancel_request_unsent', 'WAITER_ITEM_NOT_SENT'],
  ['restoran.err_cancel_request_pending', 'WAITER_CANCEL_PENDING'],
  ['restoran.err_cancel_reason_required', 'WAITER_CANCEL_REASON_INVALID'],
  ['restoran.err_release_has_deposits', 'WAITER_TAB_HAS_DEPOSITS'],
  ['restoran.err_edit_below_payments', 'WAITER_EDIT_BELOW_PAYMENTS'],
]

export function translateError(error: unknown): unknown {
  const known = error instanceof Error && CODES_OF_TEXTS.find(([key]) => t(key) === error.message)
  return known ? new CodedRefusal(known[1]) : error
}

export function refuse(code: WaiterErrorCode): never {
  throw new CodedRefusal(code)
}

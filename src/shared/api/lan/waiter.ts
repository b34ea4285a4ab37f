import type { PreparationStatus } from './kitchen'

export const MAX_QUANTITY_MILLIUNIT = 99_000
export const MAX_ITEM_NOTE_LENGTH = 200
export const MAX_CANCEL_REASON_LENGTH = 200

export const WAITER_ERROR_STATUS = {
  WAITER_BAD_REQUEST: 400,
  WAITER_REQUEST_ID_INVALID: 400,
  WAITER_QUANTITY_INVALID: 400,
  WAITER_NOTE_INVALID: 400,
  WAITER_TABLE_INVALID: 400,
  WAITER_CANCEL_REASON_INVALID: 400,
  WAITER_TAB_NOT_FOUND: 404,
  WAITER_ITEM_NOT_FOUND: 404,
  WAITER_MENU_ITEM_NOT_FOUND: 404,
  WAITER_TABLE_OCCUPIED: 409,
  WAITER_TAB_CLOSED: 409,
  WAITER_ITEM_SENT: 409,
  WAITER_ITEM_PAID: 409,
  WAITER_NOTHING_TO_SEND: 409,
  WAITER_TAB_NOT_EMPTY: 409,
  WAITER_ITEM_NOT_SENT: 409,
  WAITER_CANCEL_PENDING: 409,
  WAITER_TAB_HAS_DEPOSITS: 409,
  WAITER_EDIT_BELOW_PAYMENTS: 409,
}
export type WaiterErrorCode = keyof typeof WAITER_ERROR_STATUS

export interface WaiterMenu {
  /** Only those with an active item. */
  categories: { id: number; name: string }[]
  items: WaiterMenuItem[]
  quick_notes: string[]
  currency: string
}

export interface WaiterMenuItem {
  id: number
  category_id: number | null
  name: string
  price_kurus: number
}

export interface TabFigures {
  id: number
  total_kurus: number
  /** Less the paid lines and the deposits. */
  remaining_kurus: number
  deposit_kurus: number
  unsent_count: number
}

export interface WaiterTable {
  name: string
  tab: (TabFigures & { item_count: number; ready_count: number }) | null
}

/** A tab without what only the desk may see: products, VAT, discounts and payments. */
export interface WaiterTabView extends TabFigures {
  table_no: string
  notes: string | null
  guest_count: number | null
  opened_at: string
  items: WaiterLine[]
}

export interface WaiterLine {
  id: number
  name: string
  quantity_milliunit: number
  unit_price_kurus: number
  net_kurus: number
  item_note: string | null
  sent: boolean
  /** Null until the line is sent. */
  kitchen_status: PreparationStatus | null
  is_paid: boolean
  is_comp: boolean
  cancel_request: 'pending' | 'rejected' | null
}

export interface TablesAnswer {
  tables: WaiterTable[]
}

export interface TabAnswer {
  tab: WaiterTabView
}

export interface SendAnswer extends TabAnswer {
  sent_at: string
  print_requested: boolean
  count: number
  items: Pick<WaiterLine, 'name' | 'quantity_milliunit' | 'item_note'>[]
}

/** An open tab (adisyon), the running bill of one table: its rows as stored and as the screens see them. */

export type TabStatus = 'open' | 'closed' | 'cancelled'
export type KitchenStatus = 'pending' | 'preparing' | 'ready'
export type CancelRequestStatus = 'pending' | 'approved' | 'rejected'
/** `comp`: on the house. */
export type LineDiscountType = 'percent' | 'amount' | 'comp'

export const TAB_PAYMENT_TYPES = ['cash', 'card', 'transfer', 'other'] as const
export type TabPaymentType = (typeof TAB_PAYMENT_TYPES)[number]

export interface OpenTab {
  id: number
  /** The table's name; at most one open tab stands under a name. */
  table_no: string
  status: TabStatus
  opened_at: string
  closed_at: string | null
  /** The sale of the last payment. */
  sale_id: number | null
  notes: string | null
  guest_count: number | null
  merged_into_tab_id: number | null
  cancel_reason: string | null
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
}

export interface TabLine {
  id: number
  open_tab_id: number
  /** What the sale will sell: a stock product, or the backing product of the menu item. */
  product_id: number
  menu_item_id: number | null
  quantity_milliunit: number
  /** VAT included; fixed when the line was added. */
  unit_price_kurus: number
  sent_at: string | null
  paid_sale_id: number | null
  discount_type: LineDiscountType | null
  /** The percentage × 100 for `percent`, kuruş for `amount`, else null. */
  discount_value: number | null
  discount_kurus: number
  discount_note: string | null
  /** Null on a sent line counts as pending. */
  kitchen_status: KitchenStatus | null
  kitchen_status_at: string | null
  item_note: string | null
  cancel_request_status: CancelRequestStatus | null
  cancel_request_reason: string | null
  cancel_request_by: string | null
  cancel_requested_at: string | null
  cancel_resolved_at: string | null
  delete_reason: string | null
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
}

export interface TabItem extends TabLine {
  /** The menu item's name, else the product's. */
  product_name: string
  unit: string
  is_paid: boolean
  is_comp: boolean
  gross_kurus: number
  net_kurus: number
  /** Contained in the net. */
  vat_kurus: number
}

/** A deposit: a partial payment by amount. It is active until it is undone or bound to the closing sale. */
export interface TabPayment {
  id: number
  open_tab_id: number
  amount_kurus: number
  payment_type: TabPaymentType
  cash_account_id: number | null
  cash_transaction_id: number | null
  sale_id: number | null
  note: string | null
  is_cancelled: 0 | 1
  cancelled_at: string | null
  created_at: string
  updated_at: string
  cash_account_name: string | null
}

/** Over the live lines, paid ones included. */
interface TabFigures {
  gross_kurus: number
  /** Comps included. */
  discount_total_kurus: number
  comp_total_kurus: number
  total_kurus: number
  /** The active deposits. */
  deposit_kurus: number
  remaining_kurus: number
  unsent_count: number
}

export interface OpenTabSummary extends OpenTab, TabFigures {
  item_count: number
  ready_count: number
  cancel_request_count: number
}

export interface OpenTabDetail extends OpenTab, TabFigures {
  items: TabItem[]
  vat_total_kurus: number
  items_paid_kurus: number
  /** Undone and bound ones too, oldest first. */
  payments: TabPayment[]
  paid_kurus: number
}

export type KitchenSlipItem = Pick<
  TabItem,
  'id' | 'product_id' | 'product_name' | 'unit' | 'quantity_milliunit' | 'item_note'
>

export interface UnsentItems extends Pick<OpenTab, 'table_no' | 'notes' | 'guest_count'> {
  tab_id: number
  items: KitchenSlipItem[]
}

/** One hand-off to the kitchen; all its lines carry the same `sent_at`. */
export interface KitchenSlipTicket extends UnsentItems {
  sent_at: string
}

export const STATUSES = ['pending', 'preparing', 'ready'] as const
export type PreparationStatus = (typeof STATUSES)[number]

export type KitchenErrorCode =
  'KITCHEN_STATUS_INVALID' | 'KITCHEN_ITEM_NOT_FOUND' | 'KITCHEN_ITEM_NOT_SENT' | 'KITCHEN_TAB_CLOSED'

/** The lines of one send of one open tab. */
export interface KitchenTicket {
  key: string
  tab_id: number
  table_no: string
  guest_count: number | null
  notes: string | null
  sent_at: string
  age_seconds: number
  all_ready: boolean
  items: KitchenTicketItem[]
}

export interface KitchenTicketItem {
  id: number
  name: string
  /** In units, with a decimal point in every language. */
  quantity: string
  unit: string
  note: string | null
  status: PreparationStatus
  status_at: string | null
}

export interface KitchenOrders {
  orders: KitchenTicket[]
  server_time: string
}

export interface ItemStatusUpdate {
  id: number
  status: PreparationStatus
  status_at: string
}

/** Equal for two lists that differ in nothing but their ages. */
export function ordersSignature(orders: readonly KitchenTicket[]): string {
  return JSON.stringify(orders.map(ticket => ({ ...ticket, age_seconds: undefined })))
}

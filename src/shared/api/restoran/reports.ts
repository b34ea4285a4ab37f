import { type Done, request } from '../contract'
import { isDateString, isRecordOrLeftOut } from '../rules'
import type { SlipPreview } from './printing'

/** Amounts are those of the tabs: VAT included. */

export interface RestoranReportFilters {
  /** Local days, both included; a missing end is open. */
  date_from?: string | null
  date_to?: string | null
  /** How many top products. */
  limit?: number | null
}

export interface PaymentEntry {
  payment_type: string
  total_kurus: number
  sale_count: number
}

/** A menu item, or a product that was sold without one. */
export interface SoldProduct {
  product_id: number
  menu_item_id: number | null
  product_name: string
  quantity_milliunit: number
}

export interface CancelledTab {
  at: string
  table_no: string
  /** Before discounts. */
  value_kurus: number
  reason: string | null
}

export interface VoidedItem extends CancelledTab {
  product_name: string
  quantity_milliunit: number
}

export interface DiscountedTab {
  open_tab_id: number
  table_no: string
  /** The latest among its discounted lines. */
  sale_date: string
  item_count: number
  discount_kurus: number
}

/** What the report and the end of a day both tell. */
export interface RestaurantTotals {
  totalKurus: number
  tabCount: number
  saleCount: number
  averageTabKurus: number
  guestTotal: number
  guestMissingTabCount: number
  /** Over the tabs that have a guest count. */
  averagePerGuestKurus: number
  /** Without the comps. */
  soldQuantityMilliunit: number
  complimentaryQuantityMilliunit: number
  complimentaryValueKurus: number
  /** Without the comps. */
  discountTotalKurus: number
  voidedItemCount: number
  voidedItemQuantityMilliunit: number
  voidedItemValueKurus: number
  voidedItemWithReasonCount: number
  voidedItemWithoutReasonCount: number
  cancelledTabCount: number
  cancelledTabValueKurus: number
  cancelledTabWithReasonCount: number
  /** Taken on tabs that are still open: in the cash book, but in no revenue or payment yet. */
  openDepositKurus: number
  openDepositTabCount: number
}

export interface RestaurantReportData extends RestaurantTotals {
  date_from: string | null
  date_to: string | null
  guestTabCount: number
  daily: { date: string; total_kurus: number; quantity_milliunit: number; tab_count: number }[]
  topProducts: (SoldProduct & { total_kurus: number })[]
  categories: {
    category_id: number | null
    category_name: string | null
    quantity_milliunit: number
    total_kurus: number
  }[]
  tables: { table_no: string; total_kurus: number; tab_count: number }[]
  /** By the day on which the money came in, so they need not add up to the range's revenue. */
  payments: PaymentEntry[]
  hours: { hour: number; total_kurus: number; sale_count: number }[]
  voidedItems: VoidedItem[]
  cancelledTabs: CancelledTab[]
  complimentaryByProduct: (SoldProduct & { value_kurus: number; notes: string })[]
  discountedTabs: DiscountedTab[]
}

export interface OnAccountEntry {
  cari_account_id: number | null
  /** Empty without an account. */
  name: string
  total_kurus: number
  sale_count: number
}

export interface DayEndSummary extends RestaurantTotals {
  date: string
  /** The deli till's sales stand beside the tabs' revenue, never in it. */
  deli: { total_kurus: number; sale_count: number; payments: PaymentEntry[] }
  grandTotalKurus: number
  /** Every payment type, also those that brought nothing. */
  payments: PaymentEntry[]
  cariBreakdown: OnAccountEntry[]
  discountedTabCount: number
  cancelledTabWithoutReasonCount: number
}

export const reports = {
  get: request<(filters?: RestoranReportFilters) => RestaurantReportData>('restoran:reports:get', isRecordOrLeftOut),
}

export const dayEnd = {
  get: request<(date: string) => DayEndSummary>('restoran:dayEnd:get', isDateString),
  preview: request<(date: string) => SlipPreview>('restoran:dayEnd:preview', isDateString),
  print: request<(date: string) => Done>('restoran:dayEnd:print', isDateString),
}

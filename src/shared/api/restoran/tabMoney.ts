import { request } from '../contract'
import { isNonEmptyArray, isOptionalPlainObject, isPlainObject, isPositiveInt, unchecked } from '../rules'
import type { OpenTabDetail, TabPayment, TabPaymentType } from './tabRecords'

export const DISCOUNT_TYPES = ['percent', 'amount'] as const
export const MIN_EQUAL_SPLIT_PEOPLE = 2
export const MAX_EQUAL_SPLIT_PEOPLE = 50

export interface DiscountInput {
  type: (typeof DISCOUNT_TYPES)[number]
  /** The percentage × 100, or kuruş; 0 removes the discount. */
  value: number
  note?: string | null
}

export interface CompInput {
  /** The whole line when absent. */
  quantity_milliunit?: number | null
  note?: string | null
}

export interface DepositInput {
  amount_kurus: number
  payment_type: TabPaymentType
  /** Absent means that the cash book chooses by the payment type. */
  cash_account_id?: number | null
  note?: string | null
  /** What the screen showed; the deposit is refused when the tab has changed since. */
  expected_remaining_kurus: number
}

export interface EqualSplit {
  remaining_kurus: number
  people: number
  /** Kuruş for each person; they add up to the remaining amount. */
  slices: number[]
}

export interface TabSaleOptions {
  /** Cash when absent. */
  payment_type?: TabPaymentType | 'cari' | 'cek' | null
  cari_account_id?: number | null
  cash_account_id?: number | null
  sale_date?: string | null
  description?: string | null
}

/** The expected amounts are what the screen showed; they are checked when given. */
export interface CloseOptions extends TabSaleOptions {
  expected_remaining_kurus?: number | null
}
export interface PayItemsOptions extends TabSaleOptions {
  expected_selected_kurus?: number | null
}

export interface LineSelection {
  item_id: number
  quantity_milliunit: number
}

/** A product of which a sale took more than was on hand. */
export interface StockWarning {
  product_id: number
  product_name: string
  requested_milliunit: number
  available_milliunit: number
  resulting_milliunit: number
}

export interface TabAfterDeposit extends OpenTabDetail {
  payment_id: number
}
export interface TabAfterSale extends OpenTabDetail {
  stock_warnings: StockWarning[]
}
export interface TabAfterPartSale extends TabAfterSale {
  payment_sale_id: number
}

export const discounts = {
  setOnLine: request<(itemId: number, input: DiscountInput) => OpenTabDetail>(
    'restoran:discounts:setOnLine',
    isPositiveInt,
    isPlainObject,
  ),
  compLine: request<(itemId: number, input?: CompInput | null) => OpenTabDetail>(
    'restoran:discounts:compLine',
    isPositiveInt,
    isOptionalPlainObject,
  ),
  clearLine: request<(itemId: number) => OpenTabDetail>('restoran:discounts:clearLine', isPositiveInt),
  setOnTab: request<(tabId: number, input: DiscountInput) => OpenTabDetail>(
    'restoran:discounts:setOnTab',
    isPositiveInt,
    isPlainObject,
  ),
  compTab: request<(tabId: number, input?: Pick<CompInput, 'note'> | null) => OpenTabDetail>(
    'restoran:discounts:compTab',
    isPositiveInt,
    isOptionalPlainObject,
  ),
  clearTab: request<(tabId: number) => OpenTabDetail>('restoran:discounts:clearTab', isPositiveInt),
}

export const payments = {
  addDeposit: request<(tabId: number, data: DepositInput) => TabAfterDeposit>(
    'restoran:payments:addDeposit',
    isPositiveInt,
    isPlainObject,
  ),
  cancelDeposit: request<(paymentId: number) => OpenTabDetail>('restoran:payments:cancelDeposit', isPositiveInt),
  listDeposits: request<(tabId: number) => TabPayment[]>('restoran:payments:listDeposits', isPositiveInt),
  equalSplit: request<(tabId: number, people: number) => EqualSplit>(
    'restoran:payments:equalSplit',
    isPositiveInt,
    isPositiveInt,
  ),
  payItems: request<(tabId: number, selections: LineSelection[], options?: PayItemsOptions | null) => TabAfterPartSale>(
    'restoran:payments:payItems',
    isPositiveInt,
    isNonEmptyArray,
    unchecked,
  ),
  closeTab: request<(tabId: number, options?: CloseOptions | null) => TabAfterSale>(
    'restoran:payments:closeTab',
    isPositiveInt,
    unchecked,
  ),
}

import { type Done, type Rule, request } from '../contract'
import {
  isBoolean,
  isNonEmptyString,
  isOptionalIntArray,
  isOptionalString,
  isPlainObject,
  isPositiveAmount,
  isPositiveInt,
} from '../rules'
import type { KitchenSlipTicket, OpenTabDetail, OpenTabSummary, UnsentItems } from './tabRecords'

/** Lengths count the characters of the trimmed text. */
export const MAX_REASON_LENGTH = 500
export const MAX_TAB_NOTE_LENGTH = 500
export const MAX_ITEM_NOTE_LENGTH = 200
export const MAX_CANCEL_REQUEST_REASON = 200
export const MIN_GUEST_COUNT = 1
export const MAX_GUEST_COUNT = 99
export const MAX_QUICK_NOTES = 20
export const MAX_QUICK_NOTE_LENGTH = 30

/** A field left out keeps its stored value. */
export interface TabInfo {
  notes?: string | null
  guest_count?: number | '' | null
}

/** A menu item, or without one a stock product at its sale price. */
export interface TabLineInput {
  menu_item_id?: number | null
  product_id?: number | null
  quantity_milliunit: number
  item_note?: string | null
}

export interface NotedTab extends OpenTabDetail {
  /** The kitchen's slip already shows the old note. */
  note_resend_warning?: true
}

export interface Discarded extends Done {
  discarded: boolean
}

const isList: Rule<unknown[]> = Array.isArray

export const tabs = {
  list: request<() => OpenTabSummary[]>('restoran:tabs:list'),
  get: request<(id: number) => OpenTabDetail | null>('restoran:tabs:get', isPositiveInt),
  open: request<(data: { table_no: string }) => OpenTabDetail>('restoran:tabs:open', {
    fields: { table_no: isNonEmptyString },
  }),
  setInfo: request<(tabId: number, data: TabInfo) => OpenTabDetail>(
    'restoran:tabs:setInfo',
    isPositiveInt,
    isPlainObject,
  ),
  move: request<(tabId: number, tableNo: string) => OpenTabDetail>(
    'restoran:tabs:move',
    isPositiveInt,
    isNonEmptyString,
  ),
  merge: request<(sourceId: number, targetId: number) => OpenTabDetail>(
    'restoran:tabs:merge',
    isPositiveInt,
    isPositiveInt,
  ),
  cancel: request<(tabId: number, reason?: string | null) => Done>(
    'restoran:tabs:cancel',
    isPositiveInt,
    isOptionalString,
  ),
  discardEmpty: request<(tabId: number) => Discarded>('restoran:tabs:discardEmpty', isPositiveInt),
}

export const lines = {
  add: request<(tabId: number, data: TabLineInput) => OpenTabDetail>('restoran:lines:add', isPositiveInt, {
    fields: { quantity_milliunit: isPositiveAmount },
  }),
  setQuantity: request<(itemId: number, quantityMilliunit: number) => OpenTabDetail>(
    'restoran:lines:setQuantity',
    isPositiveInt,
    isPositiveAmount,
  ),
  setNote: request<(itemId: number, note?: string | null) => NotedTab>(
    'restoran:lines:setNote',
    isPositiveInt,
    isOptionalString,
  ),
  remove: request<(itemId: number, reason?: string | null) => OpenTabDetail>(
    'restoran:lines:remove',
    isPositiveInt,
    isOptionalString,
  ),
  resolveCancelRequest: request<(itemId: number, approve: boolean) => OpenTabDetail>(
    'restoran:lines:resolveCancelRequest',
    isPositiveInt,
    isBoolean,
  ),
  listUnsent: request<(tabId: number) => UnsentItems>('restoran:lines:listUnsent', isPositiveInt),
  sendToKitchen: request<(tabId: number, itemIds?: number[] | null) => KitchenSlipTicket>(
    'restoran:lines:sendToKitchen',
    isPositiveInt,
    isOptionalIntArray,
  ),
  /** The order as it stands now. */
  getSent: request<(ticket: KitchenSlipTicket) => KitchenSlipTicket>('restoran:lines:getSent', isPlainObject),
}

export const quickNotes = {
  get: request<() => string[]>('restoran:quickNotes:get'),
  set: request<(labels: string[]) => string[]>('restoran:quickNotes:set', isList),
}

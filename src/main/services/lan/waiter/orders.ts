import {
  MAX_CANCEL_REASON_LENGTH,
  MAX_ITEM_NOTE_LENGTH,
  MAX_QUANTITY_MILLIUNIT,
  type SendAnswer,
  type TabAnswer,
} from '../../../../shared/api/lan/waiter'
import type { KitchenSlipTicket, OpenTabDetail, TabItem } from '../../../../shared/api/restoran'
import { MAX_TABLE_NAME_LENGTH } from '../../../../shared/api/restoran/tables'
import { positiveWholeNumber, trimmedText } from '../../../utils/fields'
import { log } from '../../../utils/logService'
import * as tabs from '../../restoran/masaService'
import { getKitchenPrinterSettings, printKitchenSlip } from '../../restoran/receiptService'
import { findTableNamed } from '../../restoran/tableService'
import type { JsonBody } from '../server/routes'
import { refuse } from './refusals'
import { tabAnswer } from './views'

/** What a waiter may do to a tab. The tabs get checked values only, never a body: it could name a price. */

/** From the path: the tab's id, then the line's. */
type Ids = string[]

export function getTab([tabId]: Ids): TabAnswer {
  return tabAnswer(getOpenTab(parseId(tabId)))
}

export function openTab(_ids: Ids, body: JsonBody): TabAnswer {
  const name = trimmedText(body.table_no)
  if (!name || name.length > MAX_TABLE_NAME_LENGTH) refuse('WAITER_TABLE_INVALID')
  const table = findTableNamed(name) ?? refuse('WAITER_TABLE_INVALID')
  return tabAnswer(tabs.openTab({ table_no: table.name }))
}

export function addItem(ids: Ids, body: JsonBody): TabAnswer {
  const tabId = parseId(ids[0])
  const line = {
    menu_item_id: parseId(body.menu_item_id),
    quantity_milliunit: assertQuantity(body.quantity_milliunit),
    item_note: normalizeNote(body.item_note),
  }
  return tabAnswer(tabs.addItemToTab(tabId, line))
}

export function setQuantity(ids: Ids, body: JsonBody): TabAnswer {
  const milliunit = assertQuantity(body.quantity_milliunit)
  const line = getUnpaidLine(ids)
  if (line.sent_at && milliunit <= line.quantity_milliunit) refuse('WAITER_ITEM_SENT')
  return tabAnswer(tabs.updateTabItemQuantity(line.id, milliunit))
}

export function setNote(ids: Ids, body: JsonBody): TabAnswer {
  const note = normalizeNote(body.note)
  return tabAnswer(tabs.setItemNote(getUnsentLine(ids).id, note))
}

export function removeItem(ids: Ids): TabAnswer {
  return tabAnswer(tabs.removeTabItem(getUnsentLine(ids).id))
}

export function sendOrder(ids: Ids): SendAnswer {
  const tab = getOpenTab(parseId(ids[0]))
  if (tab.unsent_count === 0) refuse('WAITER_NOTHING_TO_SEND')
  const ticket = tabs.sendToKitchen(tab.id)
  return {
    sent_at: ticket.sent_at,
    print_requested: autoPrintKitchenSlip(ticket),
    count: ticket.items.length,
    items: ticket.items.map(({ product_name, quantity_milliunit, item_note }) => ({
      name: product_name,
      quantity_milliunit,
      item_note: item_note || null,
    })),
    ...getTab(ids),
  }
}

export function releaseTab([tabId]: Ids): { released: true } {
  tabs.releaseEmptyTab(parseId(tabId))
  return { released: true }
}

export function requestCancel(ids: Ids, body: JsonBody): TabAnswer {
  const reason = trimmedText(body.reason)
  if (!reason || reason.length > MAX_CANCEL_REASON_LENGTH) refuse('WAITER_CANCEL_REASON_INVALID')
  return tabAnswer(tabs.requestItemCancel(getUnpaidLine(ids).id, reason, 'waiter'))
}

/** The lines are sent whatever becomes of their slip, so the printer starts only when the phone has its answer. */
function autoPrintKitchenSlip(ticket: KitchenSlipTicket): boolean {
  try {
    if (!getKitchenPrinterSettings().auto_print) return false
  } catch {
    return false
  }
  setImmediate(() => printKitchenSlip(ticket).catch(error => log.error('[waiter] mutfak fişi yazdırılamadı:', error)))
  return true
}

function getOpenTab(tabId: number): OpenTabDetail {
  const tab = tabs.getOpenTabById(tabId) ?? refuse('WAITER_TAB_NOT_FOUND')
  return tab.status === 'open' ? tab : refuse('WAITER_TAB_CLOSED')
}

function getUnpaidLine(ids: Ids): TabItem {
  const [tabId, lineId] = ids.map(parseId)
  const line = getOpenTab(tabId!).items.find(line => line.id === lineId) ?? refuse('WAITER_ITEM_NOT_FOUND')
  return line.is_paid ? refuse('WAITER_ITEM_PAID') : line
}

function getUnsentLine(ids: Ids): TabItem {
  const line = getUnpaidLine(ids)
  return line.sent_at ? refuse('WAITER_ITEM_SENT') : line
}

function parseId(value: unknown): number {
  return positiveWholeNumber(value) ?? refuse('WAITER_BAD_REQUEST')
}

function assertQuantity(value: unknown): number {
  const milliunit = typeof value === 'number' && positiveWholeNumber(value)
  return milliunit && milliunit <= MAX_QUANTITY_MILLIUNIT ? milliunit : refuse('WAITER_QUANTITY_INVALID')
}

function normalizeNote(value: unknown): string | null {
  const note = value ?? ''
  if (typeof note !== 'string' || note.trim().length > MAX_ITEM_NOTE_LENGTH) refuse('WAITER_NOTE_INVALID')
  return note.trim() || null
}

import type {
  KitchenSlipItem,
  KitchenSlipTicket,
  OpenTab,
  OpenTabDetail,
  UnsentItems,
} from '../../../../shared/api/restoran'
import { inTransaction, statement } from '../../../database/db'
import { hasRow, timeStamp } from '../../../database/rows'
import { t } from '../../../i18n'
import { CANCEL_REQUEST_REASON, requiredText } from '../texts'
import { changeLine } from './change'
import {
  isUnsent,
  listLiveLines,
  markedDeleted,
  type NamedLine,
  requireOpenTab,
  requireTab,
  updateLine,
} from './tabRows'

/** Handing lines to the kitchen, and a waiter's request to take one back, which only the desk decides. */

const MAX_REQUESTER_LENGTH = 30

export function listUnsentItems(tabId: number): UnsentItems {
  return slipOf(requireTab(tabId), selectUnsentItems(tabId))
}

/** All unsent lines, or those among `itemIds`. The one time stamp makes them one ticket; printing is the caller's. */
export function sendToKitchen(tabId: number, itemIds?: readonly number[] | null): KitchenSlipTicket {
  return inTransaction(() => {
    const tab = requireOpenTab(tabId)
    const items = selectUnsentItems(tabId, itemIds)
    const now = timeStamp()
    for (const item of items) updateLine(item.id, { sent_at: now, updated_at: now })
    return { ...slipOf(tab, items), sent_at: now }
  })
}

/**
 * What was handed over, as it stands now. A slip may wait long for its printer, and meanwhile guests move, tabs are
 * merged, and dishes are changed or taken back. A closed tab still orders: many guests pay before they eat.
 */
export function getSentOrder(ticket: KitchenSlipTicket): KitchenSlipTicket {
  const { tab_id, sent_at, items } = ticket
  // Books that were restored from an earlier moment don't know the order, but the kitchen still has to.
  if (!items.some(({ id }) => hasRow('open_tab_items WHERE id = ? AND sent_at = ?', id, sent_at))) return ticket
  const tab = findTabOfLines(tab_id)
  const lines = tab.status === 'cancelled' ? [] : listLiveLines(tab.id)
  return { ...slipOf(tab, lines.filter(line => line.sent_at === sent_at).map(slipItem)), sent_at }
}

/** A merge has taken the lines along. A tab whose last line was taken back may be deleted by now. */
function findTabOfLines(tabId: number): OpenTab {
  const tab = statement<OpenTab>('SELECT * FROM open_tabs WHERE id = ?').get(tabId)!
  return tab.merged_into_tab_id ? findTabOfLines(tab.merged_into_tab_id) : tab
}

export function requestItemCancel(itemId: number, reason: string, requestedBy = 'waiter'): OpenTabDetail {
  return changeLine(itemId, line => {
    if (!line.sent_at) throw new Error(t('restoran.err_cancel_request_unsent'))
    if (line.cancel_request_status === 'pending') throw new Error(t('restoran.err_cancel_request_pending'))
    updateLine(itemId, {
      cancel_request_status: 'pending',
      cancel_request_reason: requiredText(reason, CANCEL_REQUEST_REASON),
      cancel_request_by: requestedBy.slice(0, MAX_REQUESTER_LENGTH),
      cancel_requested_at: timeStamp(),
      cancel_resolved_at: null,
    })
  })
}

export function resolveItemCancelRequest(itemId: number, approve: boolean): OpenTabDetail {
  return changeLine(
    itemId,
    line => {
      if (line.cancel_request_status !== 'pending') throw new Error(t('restoran.err_cancel_request_none'))
      updateLine(itemId, { cancel_request_status: approve ? 'approved' : 'rejected', cancel_resolved_at: timeStamp() })
      if (!approve) return
      const reason = t('restoran.cancel_request_delete_reason', { reason: line.cancel_request_reason ?? '' })
      updateLine(itemId, { ...markedDeleted(), delete_reason: reason })
    },
    'restoran.err_cancel_approve_below_payments',
  )
}

function selectUnsentItems(tabId: number, itemIds?: readonly number[] | null): KitchenSlipItem[] {
  return listLiveLines(tabId)
    .filter(line => isUnsent(line) && (!itemIds || itemIds.includes(line.id)))
    .map(slipItem)
}

function slipItem(line: NamedLine): KitchenSlipItem {
  const { id, product_id, product_name, unit, quantity_milliunit, item_note } = line
  return { id, product_id, product_name, unit, quantity_milliunit, item_note }
}

function slipOf({ id, table_no, notes, guest_count }: OpenTab, items: KitchenSlipItem[]): UnsentItems {
  return { tab_id: id, table_no, notes, guest_count, items }
}

/*
 * Turns the sent lines of the open tabs into the tickets the kitchen screen shows, and stores how
 * far each line is prepared. Reading runs one query and groups its rows in a single pass, so the
 * tickets keep the query's order by sending time. Writing checks the status and the ids first,
 * then looks up and updates the lines inside one transaction. Refusals are thrown by `refuse`,
 * whose `never` lets the code after a check rely on the narrowed type.
 */
import {
  type ItemStatusUpdate,
  type KitchenErrorCode,
  type KitchenTicket,
  type KitchenTicketItem,
  STATUSES,
} from '../../../../shared/api/lan/kitchen'
import type { OpenTab, TabLine } from '../../../../shared/api/restoran'
import { inTransaction, statement } from '../../../database/db'
import { timeStamp } from '../../../database/rows'
import { type TextKey, t } from '../../../i18n'
import { positiveWholeNumber } from '../../../utils/fields'
import { updateLine } from '../../restoran/tabs/tabRows'
import { CodedRefusal } from '../refusal'

/** What the cooks see of the open tabs. They change nothing of a line but how far it is prepared. */

/** Long enough to undo a tap on the wrong line. */
const READY_KEEP_MINUTES = 10
const MAX_ITEMS_PER_CHANGE = 500

/**
 * Text keys, not texts: `refuse` translates at the moment it throws.
 */
const REFUSALS: Record<KitchenErrorCode, TextKey> = {
  KITCHEN_STATUS_INVALID: 'restoran.kitchen_screen_err_status_invalid',
  KITCHEN_ITEM_NOT_FOUND: 'restoran.kitchen_screen_err_item_not_found',
  KITCHEN_ITEM_NOT_SENT: 'restoran.kitchen_screen_err_item_not_sent',
  KITCHEN_TAB_CLOSED: 'restoran.kitchen_screen_err_tab_closed',
}

/**
 * A row of the query below: a ticket's fields repeated on every line, and the quantity still in
 * thousandths.
 */
type SentLine = Omit<KitchenTicketItem, 'quantity'> &
  Pick<KitchenTicket, 'tab_id' | 'table_no' | 'guest_count' | 'notes' | 'sent_at'> & { quantity_milliunit: number }

// CROSS JOIN fixes the order: from the few open tabs to their lines, never through the lines of all years.
const SENT_LINES_SQL = `
  SELECT tab.id AS tab_id, tab.table_no, tab.guest_count, NULLIF(tab.notes, '') AS notes, line.sent_at,
    line.id, COALESCE(item.name, product.name) AS name, line.quantity_milliunit, product.unit,
    NULLIF(line.item_note, '') AS note, COALESCE(line.kitchen_status, 'pending') AS status,
    line.kitchen_status_at AS status_at
  FROM open_tabs tab
    CROSS JOIN open_tab_items line ON line.open_tab_id = tab.id
    JOIN products product ON product.id = line.product_id
    LEFT JOIN menu_items item ON item.id = line.menu_item_id
  WHERE tab.status = 'open' AND tab.is_deleted = 0 AND line.is_deleted = 0 AND line.sent_at IS NOT NULL
  ORDER BY line.sent_at, line.id`

export function listKitchenOrders({
  now = Date.now(),
  readyKeepMinutes = READY_KEEP_MINUTES,
}: {
  now?: number | string | Date
  readyKeepMinutes?: number
} = {}): KitchenTicket[] {
  const millisecondsSince = (time: string) => new Date(now).getTime() - Date.parse(time)
  const tickets = new Map<string, KitchenTicket>()
  for (const line of statement<SentLine>(SENT_LINES_SQL).all()) {
    const { tab_id, table_no, guest_count, notes, sent_at, id, name, unit, note, status, status_at } = line
    // Strictly more, so a line that has been ready for exactly 10 minutes still shows. A ready
    // line without a time is never dropped here.
    if (status === 'ready' && status_at && millisecondsSince(status_at) > readyKeepMinutes * 60_000) continue
    // Lines of a tab with the same sending time share a ticket; a later round of the same tab
    // opens another one.
    const key = `${tab_id}|${sent_at}`
    if (!tickets.has(key)) {
      // The 0 covers a `sent_at` that lies ahead of `now`, as after the clock was set back.
      const age_seconds = Math.max(0, Math.floor(millisecondsSince(sent_at) / 1000))
      tickets.set(key, { key, tab_id, table_no, guest_count, notes, sent_at, age_seconds, all_ready: true, items: [] })
    }
    const ticket = tickets.get(key)!
    // 1500 thousandths become "1.5", and 2000 become "2".
    ticket.items.push({ id, name, quantity: String(line.quantity_milliunit / 1000), unit, note, status, status_at })
    // Starts as true, and one line that isn't ready turns it false for good. Dropped lines don't
    // count, and a ticket whose lines were all dropped is never created.
    ticket.all_ready &&= status === 'ready'
  }
  return [...tickets.values()]
}

/** All of the lines or none. Both arguments come from a device as they are. */
export function setItemsStatus(itemIds: unknown, newStatus: unknown): ItemStatusUpdate[] {
  const status = STATUSES.find(known => known === newStatus) ?? refuse('KITCHEN_STATUS_INVALID')
  // An empty list and one of more than 500 are refused with the same code as an unknown line.
  const isList = Array.isArray(itemIds) && itemIds.length > 0 && itemIds.length <= MAX_ITEMS_PER_CHANGE
  if (!isList) refuse('KITCHEN_ITEM_NOT_FOUND')
  // All ids are checked before the transaction opens. A repeated id is kept: it is updated twice
  // and answered twice.
  const ids = itemIds.map(id => positiveWholeNumber(id) ?? refuse('KITCHEN_ITEM_NOT_FOUND'))
  const now = timeStamp()
  return inTransaction(() =>
    ids.map(id => {
      // Looked up within the transaction, so a refusal at the third id also undoes the first two.
      updateLine(getEditableKitchenItem(id).id, { kitchen_status: status, kitchen_status_at: now, updated_at: now })
      return { id, status, status_at: now }
    }),
  )
}

export function setItemStatus(itemId: unknown, status: unknown): ItemStatusUpdate {
  // One id in gives one update out or a throw, so the first element exists.
  return setItemsStatus([itemId], status)[0]!
}

/** Unlike at the desk, a paid line still changes: it may be paid before it is cooked. */
function getEditableKitchenItem(itemId: number): TabLine {
  const line = statement<TabLine & { tab_status: OpenTab['status'] }>(`
    SELECT line.*, tab.status AS tab_status FROM open_tab_items line JOIN open_tabs tab ON tab.id = line.open_tab_id
    WHERE line.id = ? AND line.is_deleted = 0 AND tab.is_deleted = 0`).get(itemId)
  if (!line) refuse('KITCHEN_ITEM_NOT_FOUND')
  // The order decides the code: a line that is both unsent and on a closed tab is refused as not
  // sent.
  if (!line.sent_at) refuse('KITCHEN_ITEM_NOT_SENT')
  if (line.tab_status !== 'open') refuse('KITCHEN_TAB_CLOSED')
  return line
}

function refuse(code: KitchenErrorCode): never {
  throw new CodedRefusal(code, t(REFUSALS[code]))
}

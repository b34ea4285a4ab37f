import type { KitchenSlipTicket } from '../../../shared/api/restoran'
import { api } from '../../api'
import { t } from '../../i18n'
import { createStore, useStore } from '../../utils/store'
import { userErrorMessage } from '../../utils/userErrorMessage'

/**
 * The desk's order slips that are not on paper yet. A printer may take seconds to fail, and by then the cashier is at
 * another table, so they outlive every screen. Their lines stay sent, whatever the printer does.
 */

export interface PendingSlip {
  ticket: KitchenSlipTicket
  isPrinting: boolean
  /** What the cashier is told of the last attempt that failed. */
  failure?: string
}

/** In the order of their first attempts. */
const pending = createStore<ReadonlyMap<KitchenSlipTicket, PendingSlip>>(new Map())

export function usePendingSlips(): PendingSlip[] {
  return [...useStore(pending).values()]
}

/** Fails with the text that the slip then keeps. */
export async function printKitchenSlip(ticket: KitchenSlipTicket): Promise<void> {
  const earlier = pending.get().get(ticket)
  update({ ...earlier, ticket, isPrinting: true })
  try {
    const order = earlier ? await asItStands(ticket) : ticket
    if (order.items.length > 0) await api.restoran.printing.printKitchenSlip(order)
    forgetSlip(ticket)
  } catch (cause) {
    const reason = userErrorMessage(cause, t('restoran.action_error'))
    const failure = t('restoran.kitchen_printer_auto_failed', { reason })
    update({ ticket, isPrinting: false, failure })
    throw new Error(failure, { cause })
  }
}

/** While a slip waited for its printer, the guests may have moved and dishes may have been taken off the bill. */
async function asItStands(ticket: KitchenSlipTicket): Promise<KitchenSlipTicket> {
  let tab = await api.restoran.tabs.get(ticket.tab_id)
  while (tab?.merged_into_tab_id) tab = await api.restoran.tabs.get(tab.merged_into_tab_id)
  if (!tab) return ticket
  const lines = tab.status === 'cancelled' ? [] : tab.items
  const items = ticket.items.filter(item => lines.some(line => line.id === item.id))
  return { ...ticket, table_no: tab.table_no, items }
}

export function forgetSlip(ticket: KitchenSlipTicket): void {
  pending.set(new Map([...pending.get()].filter(([other]) => other !== ticket)))
}

function update(slip: PendingSlip): void {
  pending.set(new Map(pending.get()).set(slip.ticket, slip))
}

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
  /** The same as it stands now. */
  order: KitchenSlipTicket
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
  update(ticket, { isPrinting: true })
  try {
    await api.restoran.printing.printKitchenSlip(ticket)
    forgetSlip(ticket)
  } catch (cause) {
    const reason = userErrorMessage(cause, t('restoran.action_error'))
    const failure = t('restoran.kitchen_printer_auto_failed', { reason })
    update(ticket, { isPrinting: false, failure })
    throw new Error(failure, { cause })
  }
}

/** Guests move and dishes are taken back while a slip waits. With its last dish it goes by itself. */
export async function followOrders(): Promise<void> {
  for (const { ticket } of pending.get().values()) {
    const order = await api.restoran.lines.getSent(ticket).catch(() => undefined)
    if (!order || !pending.get().has(ticket)) continue
    if (order.items.length > 0) update(ticket, { order })
    else forgetSlip(ticket)
  }
}

export function forgetSlip(ticket: KitchenSlipTicket): void {
  pending.set(new Map([...pending.get()].filter(([other]) => other !== ticket)))
}

function update(ticket: KitchenSlipTicket, changes: Partial<PendingSlip>): void {
  const before = pending.get().get(ticket) ?? { ticket, order: ticket, isPrinting: false }
  pending.set(new Map(pending.get()).set(ticket, { ...before, ...changes }))
}

import { useSyncExternalStore } from 'react'
import type { KitchenSlipTicket } from '../../../shared/api/restoran'
import { api } from '../../api'
import { t } from '../../i18n'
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
let pending: ReadonlyMap<KitchenSlipTicket, PendingSlip> = new Map()
const listeners = new Set<() => void>()

export function usePendingSlips(): PendingSlip[] {
  return [...useSyncExternalStore(subscribe, () => pending).values()]
}

/** Fails with the text that the slip then keeps. */
export async function printKitchenSlip(ticket: KitchenSlipTicket): Promise<void> {
  update({ ...pending.get(ticket), ticket, isPrinting: true })
  try {
    await api.restoran.printing.printKitchenSlip(ticket)
    forgetSlip(ticket)
  } catch (cause) {
    const reason = userErrorMessage(cause, t('restoran.action_error'))
    const failure = t('restoran.kitchen_printer_auto_failed', { reason })
    update({ ticket, isPrinting: false, failure })
    throw new Error(failure, { cause })
  }
}

export function forgetSlip(ticket: KitchenSlipTicket): void {
  publish(new Map([...pending].filter(([other]) => other !== ticket)))
}

function update(slip: PendingSlip): void {
  publish(new Map(pending).set(slip.ticket, slip))
}

function publish(next: typeof pending): void {
  pending = next
  for (const listener of listeners) listener()
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

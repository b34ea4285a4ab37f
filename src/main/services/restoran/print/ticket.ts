import type { KitchenSlipItem, KitchenSlipTicket } from '../../../../shared/api/restoran'
import { MAX_GUEST_COUNT, MIN_GUEST_COUNT } from '../../../../shared/api/restoran/tabs'
import { t } from '../../../i18n'
import { cutTo, printable } from './receiptOps'

/** A ticket comes back from the page or from a waiter's device, so nothing in it is taken on trust. */

type SlipItem = Pick<KitchenSlipItem, 'product_name' | 'quantity_milliunit' | 'item_note'>
export interface CleanTicket extends Pick<KitchenSlipTicket, 'table_no' | 'guest_count' | 'notes'> {
  items: SlipItem[]
}

const MAX_SLIP_ITEMS = 200
const MAX_LENGTHS = { product_name: 120, item_note: 200, notes: 500, table_no: 60 }

export function sanitizeTicket(ticket: Partial<Record<keyof CleanTicket, unknown>>): CleanTicket {
  const items = (Array.isArray(ticket.items) ? ticket.items : []).filter(isItem).slice(0, MAX_SLIP_ITEMS)
  if (items.length === 0) throw new Error(t('restoran.print_err_nothing'))
  const guests = ticket.guest_count as number
  return {
    table_no: cleanText(String(ticket.table_no ?? ''), MAX_LENGTHS.table_no),
    guest_count: Number.isInteger(guests) && guests >= MIN_GUEST_COUNT && guests <= MAX_GUEST_COUNT ? guests : null,
    notes: cleanNote(ticket.notes, MAX_LENGTHS.notes),
    items: items.map(item => ({
      product_name: cleanText(item.product_name, MAX_LENGTHS.product_name),
      quantity_milliunit: Number(item.quantity_milliunit),
      item_note: cleanNote(item.item_note, MAX_LENGTHS.item_note),
    })),
  }
}

function isItem(item: Partial<SlipItem> | null): item is SlipItem {
  return typeof item?.product_name === 'string' && Number.isFinite(Number(item.quantity_milliunit))
}

/** It keeps its line breaks: "no onion", "extra cheese" must not become one wish. */
function cleanNote(note: unknown, maxLength: number): string | null {
  if (typeof note !== 'string') return null
  const lines = note.split('\n').map(line => cleanText(line, maxLength))
  return cutTo(lines.join('\n'), maxLength).trim() || null
}

/** What parts words leaves a blank behind. */
function cleanText(text: string, maxLength: number): string {
  return cutTo(printable(text.replace(/[\t\n]/g, ' ')), maxLength)
}

import type { PaymentEntry } from './api/restoran'
import type { LabelKeys } from './labels'

/** The payment entries of a day's end, as its view and its slip show them. */

export const DAY_END_PAYMENT_KEYS = {
  cash: 'restoran.gunsonu_pay_cash',
  card: 'restoran.gunsonu_pay_card',
  transfer: 'restoran.gunsonu_pay_transfer',
  cek: 'restoran.gunsonu_pay_cek',
  other: 'restoran.gunsonu_pay_other',
  cari: 'restoran.gunsonu_pay_cari',
} satisfies LabelKeys

export function wasUsed(entry: PaymentEntry): boolean {
  return entry.total_kurus !== 0 || entry.sale_count !== 0
}

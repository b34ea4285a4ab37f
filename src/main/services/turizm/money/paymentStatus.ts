/*
 * Keeps the payment status and paid date stored on a record in step with the cash that has come
 * in. A refresh reads the record, measures it by its own price and payments or by those of its
 * participants, derives the status and writes only if something differs. The status is derived
 * from figures alone, without the database.
 */
import type { PaymentStatus, StoredStatus } from '../../../../shared/api/turizm'
import { statement } from '../../../database/db'
import { t } from '../../../i18n'
import { isValidCalendarDate } from '../../../utils/dateUtils'
import { lastPaidOn, type PaymentBalance, participantTotals, paymentBalance, sumPaidKurus } from './paid'
import type { ServiceRef } from './serviceRefs'

export function derivePaymentStatus({ totalKurus, paidKurus }: Omit<PaymentBalance, 'remainingKurus'>): PaymentStatus {
  // Of 100_00, a paid 40_00 gives 'kismi'. A total of 0 gives 'odendi' with nothing paid, so the
  // refresh checks for a total above 0 before it asks.
  return paidKurus >= totalKurus ? 'odendi' : paidKurus > 0 ? 'kismi' : 'odenmedi'
}

/** Has a live record's stored status follow its cash rows. Where nothing is to be paid, the stored one stands. */
export function refreshPaymentStatus(ref: ServiceRef, id: number): void {
  if (!ref.autoCategory) return
  const stored = statement<StoredStatus & { priceKurus: number }>(`
    SELECT payment_status, paid_date, ${ref.price} AS priceKurus FROM ${ref.table}
    WHERE id = ? AND is_deleted = 0`).get(id)
  if (!stored) return

  const figures = { ...participantTotals(ref.column, id), paid_kurus: sumPaidKurus(ref, id) }
  const balance = paymentBalance(stored.priceKurus, figures)
  const status = balance.totalKurus > 0 ? derivePaymentStatus(balance) : stored.payment_status
  // A stored date wins, so a later payment does not move it. Falling back from 'odendi' clears it.
  const paidDate = status === 'odendi' ? stored.paid_date || lastPaidOn(ref, id) : null
  if (status === stored.payment_status && paidDate === stored.paid_date) return
  statement(`UPDATE ${ref.table} SET payment_status = ?, paid_date = ? WHERE id = ?`).run(status, paidDate, id)
}

/** Only a paid record has a paid date. */
export function resolvePaidDate(status: PaymentStatus, date: unknown): string | null {
  if (status !== 'odendi' || !date) return null
  if (!isValidCalendarDate(date)) throw new Error(t('errTravel.turizmAutoCash_paid_date_invalid'))
  return date
}

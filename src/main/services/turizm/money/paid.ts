import type { CashEntryInput, CashTransaction } from '../../../../shared/api/kasa'
import type { ParentColumn, ServiceFigures } from '../../../../shared/api/turizm'
import { sumOf } from '../../../../shared/arithmetic'
import { statement } from '../../../database/db'
import { NON_PAYMENT_CATEGORIES, type ServiceRef } from './serviceRefs'

/**
 * What "paid" means. No column stores it: it is the sum of a record's live cash rows or, once the record has
 * participants, of theirs. The SQL pieces take an expression for the record's id, so that lists and single records
 * count alike.
 */

export const IS_LIVE = 'cash.is_deleted = 0 AND cash.is_cancelled = 0'
// The plus keeps the index on the type out: it would read every income of the book for the few rows of one record.
export const IS_LIVE_INCOME = `${IS_LIVE} AND +cash.transaction_type = 'income'`
const IS_CUSTOMER_PAYMENT = `${IS_LIVE_INCOME}
  AND COALESCE(cash.category, '') NOT IN ('${NON_PAYMENT_CATEGORIES.join("', '")}')`

export type ParticipantStats = Pick<
  ServiceFigures,
  'participant_count' | 'participant_price_kurus' | 'participant_paid_kurus'
>

/** What a record's payment status is measured on: its own price and payments, or those of its participants. */
export interface PaymentBalance {
  totalKurus: number
  paidKurus: number
  remainingKurus: number
}

export function isCustomerPayment(row: Pick<CashEntryInput, 'transaction_type' | 'category'>): boolean {
  return row.transaction_type === 'income' && !NON_PAYMENT_CATEGORIES.includes(row.category ?? '')
}

/** The automatic income counts. */
export function paidKurusSubquery(column: ServiceRef['column'], id: string): string {
  return `(SELECT COALESCE(SUM(cash.amount_kurus), 0) FROM ${customerPaymentsOf(column, id)})`
}

export function participantStatsSelect(column: ParentColumn, id: string): string {
  const participants = `travel_participants person WHERE person.${column} = ${id} AND person.is_deleted = 0`
  return `
    (SELECT COUNT(*) FROM ${participants}) AS participant_count,
    (SELECT COALESCE(SUM(person.price_kurus), 0) FROM ${participants}) AS participant_price_kurus,
    (SELECT COALESCE(SUM(cash.amount_kurus), 0) FROM ${participantPaymentsOf(column, id)}) AS participant_paid_kurus`
}

export function paymentBalance(priceKurus: number, figures: ParticipantStats & { paid_kurus: number }): PaymentBalance {
  const [totalKurus, paidKurus] =
    figures.participant_count > 0
      ? [figures.participant_price_kurus, figures.participant_paid_kurus]
      : [priceKurus, figures.paid_kurus]
  return { totalKurus, paidKurus, remainingKurus: Math.max(0, totalKurus - paidKurus) }
}

export function participantTotals(column: ParentColumn, id: number): ParticipantStats {
  return statement<ParticipantStats>(`SELECT ${participantStatsSelect(column, '@id')}`).get({ id })!
}

export function countParticipants(column: ParentColumn, id: number): number {
  return statement<{ count: number }>(`
    SELECT COUNT(*) AS count FROM travel_participants WHERE ${column} = ? AND is_deleted = 0`).get(id)!.count
}

export function hasParticipants(column: ParentColumn, id: number): boolean {
  return countParticipants(column, id) > 0
}

export function sumPaidKurus({ column }: ServiceRef, id: number): number {
  return statement<{ kurus: number }>(`SELECT ${paidKurusSubquery(column, '?')} AS kurus`).get(id)!.kurus
}

/** What the customer paid by a deposit, a confirmed payment or a row of the cash book: all but the automatic income. */
export function listManualPayments({ column, autoCategory }: ServiceRef, id: number): CashTransaction[] {
  return statement<CashTransaction>(`SELECT * FROM ${customerPaymentsOf(column, '?')} ORDER BY id`)
    .all(id)
    .filter(row => !autoCategory || row.category !== autoCategory)
}

export function sumManualIncome(ref: ServiceRef, id: number): number {
  return sumOf(listManualPayments(ref, id), row => row.amount_kurus)
}

/** The day of the newest payment that counts for the record. */
export function lastPaidOn({ column }: ServiceRef, id: number): string | null {
  const payments = (hasParticipants(column, id) ? participantPaymentsOf : customerPaymentsOf)(column, '?')
  return statement<{ day: string | null }>(`
    SELECT substr(MAX(cash.transaction_date), 1, 10) AS day FROM ${payments}`).get(id)!.day
}

function customerPaymentsOf(column: ParentColumn, id: string): string {
  return `cash_transactions cash WHERE cash.${column} = ${id} AND ${IS_CUSTOMER_PAYMENT}`
}

function participantPaymentsOf(column: ParentColumn, id: string): string {
  return `travel_participants person JOIN cash_transactions cash ON cash.travel_participant_id = person.id
    WHERE person.${column} = ${id} AND person.is_deleted = 0 AND ${IS_LIVE_INCOME}`
}

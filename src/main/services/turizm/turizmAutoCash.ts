import type { CashEntryInput, CashTransaction } from '../../../shared/api/kasa'
import { isPositiveAmount } from '../../../shared/api/rules'
import { statement } from '../../database/db'
import { t } from '../../i18n'
import { keeps } from '../kasa/unchanged'

/**
 * What a travel record shows as paid is the sum of its cash rows, so the cash book asks here before a user changes
 * such a row by hand, and has the record's payment status follow afterwards.
 */

interface ServiceKind {
  ref: 'hotel_reservation_id' | 'vehicle_rental_id' | 'insurance_id' | 'visa_application_id'
  table: string
  price: string
  hasPaymentStatus: boolean
}

/** In this order: the first reference that is set names the record. */
const SERVICE_REFS: readonly ServiceKind[] = [
  { ref: 'hotel_reservation_id', table: 'hotel_reservations', price: 'total_kurus', hasPaymentStatus: true },
  { ref: 'vehicle_rental_id', table: 'vehicle_rentals', price: 'total_kurus', hasPaymentStatus: true },
  { ref: 'insurance_id', table: 'travel_insurances', price: 'premium_kurus', hasPaymentStatus: true },
  { ref: 'visa_application_id', table: 'visa_applications', price: 'fee_kurus', hasPaymentStatus: false },
]

const AGENCY_CATEGORY = 'turizm_acenta'
const PARTICIPANT_CATEGORY = 'turizm_katilimci'
/** Incomes that don't pay the customer's price: a supplier's commission, and payments that belong to a participant. */
const NON_PAYMENT_CATEGORIES = ['commission', PARTICIPANT_CATEGORY]
const IS_CUSTOMER_PAYMENT = `is_deleted = 0 AND is_cancelled = 0 AND transaction_type = 'income'
  AND COALESCE(category, '') NOT IN ('${NON_PAYMENT_CATEGORIES.join("', '")}')`

interface ServiceRecord {
  kind: ServiceKind
  id: number
  cari_account_id: number | null
  priceKurus: number
}

interface Payments {
  paidKurus: number
  /** The day of the newest payment. */
  lastPaidOn: string | null
}

export function assertServiceIncomeAllowed(data: CashEntryInput): void {
  const kind = serviceKindOf(data)
  if (data.category === AGENCY_CATEGORY) throw new Error(t('errTravel.payment_use_agency'))
  if (data.category === PARTICIPANT_CATEGORY && (data.tour_id || kind)) {
    throw new Error(t('errTravel.payment_use_participants'))
  }
  const record = kind && isCustomerPayment(data) && getServiceRecord(kind, Number(data[kind.ref]))
  if (!record) return
  if (participantTotals(record).count > 0) throw new Error(t('errTravel.payment_use_participants'))
  if (record.cari_account_id) throw new Error(t('errTravel.payment_use_confirm'))

  const amountKurus = Number(data.amount_kurus)
  // The cash book's own check names an amount that is none.
  if (!isPositiveAmount(amountKurus)) return
  const remainingKurus = record.priceKurus - customerPayments(record).paidKurus
  if (remainingKurus <= 0) throw new Error(t('errTravel.payment_nothing_due'))
  if (amountKurus > remainingKurus) throw new Error(t('errTravel.payment_exceeds_remaining'))
}

export function assertServicePaymentUnchanged(row: CashTransaction, data: CashEntryInput): void {
  if (!serviceKindOf(row) || !(isCustomerPayment(row) || isCustomerPayment(data))) return
  if (!keeps(row, data, 'amount', 'type', 'category', 'cari', 'tour')) {
    throw new Error(t('errTravel.payment_edit_locked'))
  }
}

export function assertAgencyPaymentUnchanged(row: CashTransaction, data: CashEntryInput): void {
  if (row.category !== AGENCY_CATEGORY) {
    if (data.category === AGENCY_CATEGORY) throw new Error(t('errTravel.payment_use_agency'))
  } else if (row.tour_id && !keeps(row, data, 'amount', 'type', 'category', 'cari', 'tour')) {
    throw new Error(t('errTravel.agency_payment_edit_locked'))
  }
}

export function refreshServiceStatusForRow(row: CashTransaction): void {
  const kind = serviceKindOf(row)
  if (!kind?.hasPaymentStatus || !(isCustomerPayment(row) || row.travel_participant_id)) return
  const record = getServiceRecord(kind, row[kind.ref]!)
  if (!record) return

  const participants = participantTotals(record)
  const { paidKurus, lastPaidOn } = participants.count > 0 ? participants : customerPayments(record)
  const totalKurus = participants.count > 0 ? participants.priceKurus : record.priceKurus
  if (totalKurus <= 0) return
  const status = paidKurus <= 0 ? 'odenmedi' : paidKurus < totalKurus ? 'kismi' : 'odendi'
  statement(`
    UPDATE ${kind.table}
    SET payment_status = @status, paid_date = CASE WHEN @status = 'odendi' THEN COALESCE(paid_date, @lastPaidOn) END
    WHERE id = @id`).run({ id: record.id, status, lastPaidOn })
}

function serviceKindOf(row: Partial<Pick<CashTransaction, ServiceKind['ref']>>): ServiceKind | undefined {
  return SERVICE_REFS.find(({ ref }) => row[ref])
}

function isCustomerPayment(row: Pick<CashEntryInput, 'transaction_type' | 'category'>): boolean {
  return row.transaction_type === 'income' && !NON_PAYMENT_CATEGORIES.includes(row.category ?? '')
}

function getServiceRecord(kind: ServiceKind, id: number): ServiceRecord | null {
  const record = statement<Omit<ServiceRecord, 'kind'>>(
    `SELECT id, cari_account_id, ${kind.price} AS priceKurus FROM ${kind.table} WHERE id = ? AND is_deleted = 0`,
  ).get(id)
  return record ? { kind, ...record } : null
}

function customerPayments({ kind, id }: ServiceRecord): Payments {
  return statement<Payments>(`
    SELECT COALESCE(SUM(amount_kurus), 0) AS paidKurus, substr(MAX(transaction_date), 1, 10) AS lastPaidOn
    FROM cash_transactions WHERE ${kind.ref} = ? AND ${IS_CUSTOMER_PAYMENT}`).get(id)!
}

/** Once a record has participants, their prices and payments stand in place of its own. */
function participantTotals({ kind, id }: ServiceRecord): Payments & { count: number; priceKurus: number } {
  const { count, priceKurus } = statement<{ count: number; priceKurus: number }>(`
    SELECT COUNT(*) AS count, COALESCE(SUM(price_kurus), 0) AS priceKurus
    FROM travel_participants WHERE ${kind.ref} = ? AND is_deleted = 0`).get(id)!
  const payments = statement<Payments>(`
    SELECT COALESCE(SUM(amount_kurus), 0) AS paidKurus, substr(MAX(transaction_date), 1, 10) AS lastPaidOn
    FROM cash_transactions
    WHERE is_deleted = 0 AND is_cancelled = 0 AND transaction_type = 'income' AND travel_participant_id IN
      (SELECT id FROM travel_participants WHERE ${kind.ref} = ? AND is_deleted = 0)`).get(id)!
  return { count, priceKurus, ...payments }
}

import type { CashEntryInput, CashTransaction } from '../../../../shared/api/kasa'
import { isPositiveAmount } from '../../../../shared/api/rules'
import { statement } from '../../../database/db'
import { t } from '../../../i18n'
import { keeps } from '../../kasa/unchanged'
import { assertWithinRemaining } from '../../recordMoney/paymentChecks'
import { hasParticipants, isCustomerPayment, sumPaidKurus } from './paid'
import { refreshPaymentStatus } from './paymentStatus'
import { AGENCY_CATEGORY, PARTICIPANT_CATEGORY, SERVICE_REFS, type ServiceRef, TOUR_CATEGORY } from './serviceRefs'

/**
 * What a travel record shows as paid is the sum of its cash rows, so the cash book asks here before a user changes
 * such a row by hand, and has the record's payment status follow afterwards. The cash book's writer imports this file,
 * so nothing here may write a cash row.
 */

const MONEY = ['amount', 'type', 'category', 'cari', 'tour'] as const

export function assertServiceIncomeAllowed(data: CashEntryInput): void {
  const ref = serviceRefOf(data)
  if (data.category === AGENCY_CATEGORY) throw new Error(t('errTravel.payment_use_agency'))
  if (data.category === PARTICIPANT_CATEGORY && (data.tour_id || ref)) {
    throw new Error(t('errTravel.payment_use_participants'))
  }
  if (isTourIncome(data)) throw new Error(t('errTravel.tour_income_locked'))
  const record = ref && isCustomerPayment(data) && getServiceRecord(ref, Number(data[ref.column]))
  if (!record) return
  if (hasParticipants(ref.column, record.id)) throw new Error(t('errTravel.payment_use_participants'))
  if (record.cari_account_id) throw new Error(t('errTravel.payment_use_confirm'))

  const amountKurus = Number(data.amount_kurus)
  // The cash book's own check names an amount that is none.
  if (!isPositiveAmount(amountKurus)) return
  assertWithinRemaining({ amountKurus, remainingKurus: record.priceKurus - sumPaidKurus(ref, record.id) })
}

export function assertServicePaymentUnchanged(row: CashTransaction, data: CashEntryInput): void {
  if (!serviceRefOf(row) || !(isCustomerPayment(row) || isCustomerPayment(data))) return
  if (!keeps(row, data, ...MONEY)) throw new Error(t('errTravel.payment_edit_locked'))
}

export function assertAgencyPaymentUnchanged(row: CashTransaction, data: CashEntryInput): void {
  if (row.category !== AGENCY_CATEGORY) {
    if (data.category === AGENCY_CATEGORY) throw new Error(t('errTravel.payment_use_agency'))
  } else if (row.tour_id && !keeps(row, data, ...MONEY)) {
    throw new Error(t('errTravel.agency_payment_edit_locked'))
  }
}

/** The tour's next save would book its income a second time, undo the edit, or cancel a row that was made its income. */
export function assertTourIncomeUnchanged(row: CashTransaction, data: CashEntryInput): void {
  if ((isTourIncome(row) || isTourIncome(data)) && !keeps(row, data, ...MONEY)) {
    throw new Error(t('errTravel.tour_income_locked'))
  }
}

export function refreshServiceStatusForRow(row: CashTransaction): void {
  const ref = serviceRefOf(row)
  if (ref && (isCustomerPayment(row) || row.travel_participant_id)) refreshPaymentStatus(ref, row[ref.column]!)
}

function isTourIncome(row: Pick<CashEntryInput, 'category' | 'tour_id'>): boolean {
  return row.category === TOUR_CATEGORY && Boolean(row.tour_id)
}

function serviceRefOf(row: Partial<Pick<CashTransaction, ServiceRef['column']>>): ServiceRef | undefined {
  return Object.values(SERVICE_REFS).find(({ column }) => row[column])
}

function getServiceRecord({ table, price }: ServiceRef, id: number) {
  return statement<{ id: number; cari_account_id: number | null; priceKurus: number }>(`
    SELECT id, cari_account_id, ${price} AS priceKurus FROM ${table} WHERE id = ? AND is_deleted = 0`).get(id)
}

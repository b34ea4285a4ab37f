import { CLOSED_STATUSES, type Property } from '../../../../shared/api/emlak'
import type { PaymentInput, PaymentResult, UpfrontPayment } from '../../../../shared/api/turizm'
import { inTransaction, statement } from '../../../database/db'
import { updateRow } from '../../../database/rows'
import { t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { wholeNumber } from '../../../utils/fields'
import { writeIncome } from '../../recordMoney/incomes'
import { findLiveDebt, keepDebt } from '../../recordMoney/keepDebt'
import { assertWithinRemaining, checkPayment } from '../../recordMoney/paymentChecks'
import { PROPERTIES, requireProperty } from '../propertyRows'

/** Brings the commission's debt in line with the property just saved, and books what was collected with the save. */
export function applyCommission(id: number, previous: Property | null, payment?: UpfrontPayment | null): void {
  const saved = requireProperty(id)
  const debtId = saved.commission_cari_transaction_id
  // A commission outlives the lease that it was earned with, but not a sale that is called off.
  const isFromEarlierLease = previous && previous.transaction_status !== 'satildi' && !isClosed(saved) && !payment
  if (isFromEarlierLease && hasSameCommission(previous, saved)) return

  assertCollectedStaysCovered(saved, previous)
  const isOwed = isClosed(saved) || (isFromEarlierLease && findLiveDebt(debtId))
  const debt = {
    cariId: saved.commission_cari_account_id,
    amountKurus: saved.commission_kurus,
    description: t('errTravel.desc_commission_debt', { title: saved.title }),
    date: todayLocal(),
  }
  // What a former tenant still owes stays on his account.
  const replacedId = previous && isNextPayer(previous, saved) ? null : debtId
  const keptId = keepDebt(replacedId, isOwed ? debt : null, { followsDates: false })
  if (keptId !== debtId) updateRow(PROPERTIES, id, { commission_cari_transaction_id: keptId })
  if (payment) collectWithSave(id, payment)
}

export function recordCommissionPayment(id: number, data: PaymentInput): PaymentResult {
  const property = requireProperty(id)
  const paidKurus = sumCommissionPaid(id)
  const isEarned = isClosed(property) || paidKurus > 0 || findLiveDebt(property.commission_cari_transaction_id)
  if (!isEarned) throw new Error(t('errTravel.realEstate_commission_not_closed'))
  if (property.commission_kurus <= 0) throw new Error(t('errTravel.realEstate_commission_not_defined'))
  const payment = checkPayment(data)
  const [amountKurus, remainingKurus] = [payment.amount_kurus, property.commission_kurus - paidKurus]
  assertWithinRemaining({ amountKurus, remainingKurus })

  const cash = inTransaction(() =>
    writeIncome({
      ...payment,
      category: 'emlak_komisyon',
      description: data.description || t('errTravel.desc_commission_payment', { title: property.title }),
      property_id: id,
      cari_account_id: property.commission_cari_account_id,
    }),
  )
  return { cash, paid_kurus: paidKurus + amountKurus, remaining_kurus: remainingKurus - amountKurus }
}

/** The plus keeps the search on the property's index, away from the one that holds half the cash book. */
export function sumCommissionPaid(propertyId: number): number {
  return statement<{ kurus: number }>(`
    SELECT COALESCE(SUM(amount_kurus), 0) AS kurus FROM cash_transactions
    WHERE property_id = ? AND category = 'emlak_komisyon' AND +transaction_type = 'income'
      AND is_deleted = 0 AND is_cancelled = 0`).get(propertyId)!.kurus
}

function isClosed(property: Property): boolean {
  return CLOSED_STATUSES.includes(property.transaction_status)
}

/**
 * Whether the debt was earned with a tenant who has left, and another account pays for the next deal. That deal may
 * first have been saved with the old payer, so the property's last state alone doesn't tell.
 */
function isNextPayer(previous: Property, saved: Property): boolean {
  if (!isClosed(saved) || previous.commission_cari_account_id === saved.commission_cari_account_id) return false
  const hasTenantLeftSince = statement(`
    SELECT 1 FROM property_tenant_history AS past JOIN cari_transactions AS debt ON debt.id = ?
    WHERE past.property_id = ? AND past.created_at > debt.created_at`)
  return !isClosed(previous) || hasTenantLeftSince.get(saved.commission_cari_transaction_id, saved.id) !== undefined
}

function hasSameCommission(one: Property, other: Property): boolean {
  return (
    one.commission_kurus === other.commission_kurus &&
    one.commission_cari_account_id === other.commission_cari_account_id
  )
}

function assertCollectedStaysCovered(saved: Property, previous: Property | null): void {
  const paidKurus = sumCommissionPaid(saved.id)
  if (paidKurus === 0) return
  if (!isClosed(saved)) throw new Error(t('errTravel.realEstate_commission_status_locked'))
  if (paidKurus > saved.commission_kurus) throw new Error(t('errTravel.realEstate_commission_below_paid'))
  if (previous && previous.commission_cari_account_id !== saved.commission_cari_account_id) {
    throw new Error(t('errTravel.realEstate_commission_cari_locked'))
  }
}

function collectWithSave(id: number, payment: UpfrontPayment): void {
  const amountKurus = wholeNumber(payment.paid_kurus, 'errTravel.payment_amount_invalid')
  if (amountKurus === 0) return
  recordCommissionPayment(id, {
    amount_kurus: amountKurus,
    transaction_date: payment.payment_date || todayLocal(),
    payment_type: payment.payment_type,
    cash_account_id: payment.cash_account_id,
  })
}

import { CLOSED_STATUSES, type Property } from '../../../../shared/api/emlak'
import type { PaymentInput, PaymentResult, UpfrontPayment } from '../../../../shared/api/turizm'
import { inTransaction, statement } from '../../../database/db'
import { updateRow } from '../../../database/rows'
import { t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { wholeNumber } from '../../../utils/fields'
import { writeIncome } from '../../recordMoney/incomes'
import { findLiveDebt, keepDebt, type WantedDebt } from '../../recordMoney/keepDebt'
import { assertWithinRemaining, checkPayment } from '../../recordMoney/paymentChecks'
import { PROPERTIES, requireProperty } from '../propertyRows'
import { currentYm } from '../rent/months'

/** A receipt of an earlier deal names the month in which another account took over. */
const IS_RECEIPT = `category = 'emlak_komisyon' AND rent_period IS NULL`

/** Brings the commission's debt in line with the property just saved, and books what was collected with the save. */
export function applyCommission(id: number, previous: Property | null, payment?: UpfrontPayment | null): void {
  const saved = requireProperty(id)
  const debtId = saved.commission_cari_transaction_id
  // A commission outlives the lease that it was earned with, but not a sale that is called off.
  const isFromEarlierLease = previous && previous.transaction_status !== 'satildi' && !isClosed(saved) && !payment
  if (isFromEarlierLease && hasSameCommission(previous, saved)) return

  const isOwed = isClosed(saved) || (isFromEarlierLease && findLiveDebt(debtId))
  const debt = {
    cariId: saved.commission_cari_account_id,
    amountKurus: saved.commission_kurus,
    description: t('errTravel.desc_commission_debt', { title: saved.title }),
    date: todayLocal(),
  }
  const hasNextPayer = previous && isNextPayer(previous, saved)
  if (hasNextPayer) closeFormerDeal(previous, debt)
  assertCollectedStaysCovered(saved, previous)
  const keptId = keepDebt(hasNextPayer ? null : debtId, isOwed ? debt : null, { followsDates: false })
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
    WHERE property_id = ? AND ${IS_RECEIPT} AND +transaction_type = 'income'
      AND is_deleted = 0 AND is_cancelled = 0`).get(propertyId)!.kurus
}

/**
 * Whether the commission was earned with a tenant who has left, so that the next one's may be another account's. Who
 * leaves on the day of the deal was a slip, perhaps only in his name.
 */
export function isOfFormerTenant(property: Property): boolean {
  if (!isClosed(property)) return true
  const departures = statement(`
    SELECT 1 FROM property_tenant_history WHERE property_id = @id AND (
      date(created_at) > (SELECT date(created_at) FROM cari_transactions WHERE id = @commission_cari_transaction_id)
      OR date(created_at) > (
        SELECT date(MAX(created_at)) FROM cash_transactions
        WHERE property_id = @id AND ${IS_RECEIPT} AND is_cancelled = 0))`)
  return departures.get(property) !== undefined
}

function isClosed(property: Property): boolean {
  return CLOSED_STATUSES.includes(property.transaction_status)
}

/** A deal may first have been saved with the old payer, so the property's last state alone doesn't tell. */
function isNextPayer(previous: Property, saved: Property): boolean {
  if (!isClosed(saved) || previous.commission_cari_account_id === saved.commission_cari_account_id) return false
  return !isClosed(previous) || isOfFormerTenant(saved)
}

/**
 * What a former tenant still owes stays on his account. But a debt written since he left was the next deal's, saved with
 * the old payer: of that, only what was collected is his.
 */
function closeFormerDeal(previous: Property, debt: WantedDebt): void {
  const debtId = previous.commission_cari_transaction_id
  const isOfNextDeal = statement(`
    SELECT 1 FROM cari_transactions WHERE id = ? AND created_at >= (
      SELECT MAX(created_at) FROM property_tenant_history WHERE property_id = ?)`)
  if (isClosed(previous) && isOfNextDeal.get(debtId, previous.id)) {
    const former = { cariId: previous.commission_cari_account_id, amountKurus: sumCommissionPaid(previous.id) }
    keepDebt(debtId, { ...debt, ...former }, { followsDates: false })
  }
  statement(`UPDATE cash_transactions SET rent_period = ? WHERE property_id = ? AND ${IS_RECEIPT}`).run(
    currentYm(),
    previous.id,
  )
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

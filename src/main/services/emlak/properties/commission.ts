import { CLOSED_STATUSES, type Property } from '../../../../shared/api/emlak'
import type { PaymentInput, PaymentResult, UpfrontPayment } from '../../../../shared/api/turizm'
import { inTransaction } from '../../../database/db'
import { updateRow } from '../../../database/rows'
import { t } from '../../../i18n'
import { todayLocal } from '../../../utils/dateUtils'
import { wholeNumber } from '../../../utils/fields'
import { settleAccountsOnce } from '../../cari/cariService'
import { writeIncome } from '../../recordMoney/incomes'
import { findLiveDebt, keepDebt } from '../../recordMoney/keepDebt'
import { assertWithinRemaining, checkPayment } from '../../recordMoney/paymentChecks'
import { PROPERTIES, requireProperty } from '../propertyRows'
import {
  chargeLastPayer,
  endDeal,
  findLastCommission,
  firstDayOfPresentDeal,
  sumCommissionPaid,
  sumPaidForPresentDeal,
} from './endedDeals'

/** Brings the commission's debt in line with the property just saved, and books what was collected with the save. */
export function applyCommission(
  id: number,
  previous: Property | null,
  { payment, hasNewTenant = false }: { payment?: UpfrontPayment | null; hasNewTenant?: boolean },
): void {
  const saved = requireProperty(id)
  const debtId = saved.commission_cari_transaction_id
  // A commission outlives the lease that it was earned with, but not a sale that is called off.
  const isFromEarlierLease = previous && previous.transaction_status !== 'satildi' && !isClosed(saved) && !payment
  if (isFromEarlierLease && hasSameCommission(previous, saved)) return

  if (previous && isNextDeal(previous, saved, hasNewTenant)) endDeal(previous)
  assertCollectedStaysCovered(saved, previous)
  // What the last deal's payer owes is still owed after a sale that is called off.
  const isLastPayer = findLastCommission(id)?.cari_account_id === saved.commission_cari_account_id
  const isOwed = isClosed(saved) || isLastPayer || (isFromEarlierLease && findLiveDebt(debtId))
  const debt = {
    cariId: saved.commission_cari_account_id,
    amountKurus: saved.commission_kurus,
    description: t('errTravel.desc_commission_debt', { title: saved.title }),
    date: todayLocal(),
  }
  const keptId = settleAccountsOnce(() =>
    keepDebt(chargeLastPayer(saved), isOwed ? debt : null, { followsDates: false }),
  )
  if (keptId !== debtId) updateRow(PROPERTIES, id, { commission_cari_transaction_id: keptId })
  if (payment) collectWithSave(id, payment)
}

export function recordCommissionPayment(id: number, data: PaymentInput): PaymentResult {
  const property = requireProperty(id)
  const paidKurus = sumCommissionPaid(property)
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

/** The account that has paid for a deal stays its payer until the next one. */
export function isPayerFixed(property: Property): boolean {
  return isClosed(property) && sumPaidForPresentDeal(property.id) > 0
}

function isClosed(property: Property): boolean {
  return CLOSED_STATUSES.includes(property.transaction_status)
}

function isNextDeal(previous: Property, saved: Property, hasNewTenant: boolean): boolean {
  if (!isClosed(saved)) return false
  if (!isClosed(previous)) return true
  const isReplaced = hasNewTenant || previous.transaction_status !== saved.transaction_status
  // Replaced on its first day, a deal was a slip, perhaps only in the tenant's name.
  return isReplaced && firstDayOfPresentDeal(previous) < todayLocal()
}

function hasSameCommission(one: Property, other: Property): boolean {
  return (
    one.commission_kurus === other.commission_kurus &&
    one.commission_cari_account_id === other.commission_cari_account_id
  )
}

function assertCollectedStaysCovered(saved: Property, previous: Property | null): void {
  const isCollected = sumPaidForPresentDeal(saved.id) > 0
  if (isCollected && !isClosed(saved)) throw new Error(t('errTravel.realEstate_commission_status_locked'))
  if (sumCommissionPaid(saved) > saved.commission_kurus) {
    throw new Error(t('errTravel.realEstate_commission_below_paid'))
  }
  const hasNewPayer = previous && previous.commission_cari_account_id !== saved.commission_cari_account_id
  if (isCollected && hasNewPayer) throw new Error(t('errTravel.realEstate_commission_cari_locked'))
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

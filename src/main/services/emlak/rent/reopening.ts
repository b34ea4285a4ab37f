import type { Property } from '../../../../shared/api/emlak'
import type { CashTransaction } from '../../../../shared/api/kasa'
import { getCariBalance } from '../../cari/cariService'
import { findFirstDebt, findLiveDebt, hasPaidSince } from '../../recordMoney/keepDebt'
import { findProperty } from '../propertyRows'
import { readRentMonths, rentStatusFor } from './monthStatus'
import { currentYm, leaseMonths, monthOf, monthsToDate } from './months'
import { ensureRentPeriod } from './periodRows'

/**
 * A month that was fixed by mistake follows the rent again, once nothing is collected for it and nobody owes it. The
 * cash book's writer imports this file, so nothing here may write a cash row.
 */

const REOPENED = { totalKurus: 0, debtKurus: 0 }

/** The cash book calls this for each row that a user has cancelled. */
export function reopenMonthOfReceipt(row: CashTransaction): void {
  const property = row.category === 'emlak_kira' && row.property_id && findProperty(row.property_id)
  if (property) reopenRentMonth(property, row.rent_period || monthOf(row.transaction_date))
}

export function reopenRentMonth(property: Property, ym: string): void {
  const month = rentStatusFor(property, ym)
  const { frozenKurus } = month
  if (frozenKurus === null || month.figures.paid_kurus > 0) return
  const [isAsked, rentKurus] = [isAskedFor(property, ym), property.rent_amount_kurus]
  const debt = findLiveDebt(month.debt?.id ?? null)
  // Without the debt, nobody would ask a tenant who has left.
  if (debt && !(isAsked && debt.cari_account_id === property.tenant_cari_account_id)) return
  // It also stays when the tenant has begun to pay it by account, or he would be owed his own rent.
  if (debt && getCariBalance(debt.cari_account_id).netKurus < debt.amount_kurus && hasPaidSince(findFirstDebt(debt))) {
    // Once the current month is paid in full, a new rent is for the next one. First typed too low, it only seems paid.
    const isPaid = debt.settled_amount_kurus === debt.amount_kurus && hasPaidSince(debt)
    if (ym === currentYm() && !isPaid)
      ensureRentPeriod(property, month, { totalKurus: rentKurus, debtKurus: rentKurus })
    return
  }
  // A past month keeps what was agreed for it before the rent changed.
  const isAgreed = ym < currentYm() && frozenKurus !== rentKurus && isAsked
  ensureRentPeriod(property, month, isAgreed ? { totalKurus: frozenKurus, debtKurus: 0 } : REOPENED)
}

/** A new lease brings its own rent, also for past months that an earlier one has fixed. */
export function reopenLeaseMonths(property: Property): void {
  const range = { from: '', to: currentYm() }
  const statusOf = readRentMonths([property], range)
  for (const month of leaseMonths(property, range).map(ym => statusOf(property, ym))) {
    if (month.frozenKurus !== null && month.figures.paid_kurus === 0 && !month.debt) {
      ensureRentPeriod(property, month, REOPENED)
    }
  }
}

/** Whether the rent lists ask the present tenant for a month without a debt, be it later. */
function isAskedFor(property: Property, ym: string): boolean {
  const bringsRent = property.transaction_status === 'kiralandi' && property.rent_amount_kurus > 0
  return bringsRent && leaseMonths(property, { from: monthsToDate().from, to: ym }).includes(ym)
}

import type { Property } from '../../../../shared/api/emlak'
import type { CashTransaction } from '../../../../shared/api/kasa'
import { getCariBalance } from '../../cari/cariService'
import { findFirstDebt, findLiveDebt, hasPaidOnAccount } from '../../recordMoney/keepDebt'
import { findProperty } from '../propertyRows'
import { type RentMonth, readRentMonths, rentStatusFor } from './monthStatus'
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
  if (isStillOwed(property, month)) {
    followRent(property, month)
    return
  }
  // A past month keeps what was agreed for it before the rent changed.
  const isAgreed = ym < currentYm() && frozenKurus !== property.rent_amount_kurus && isAskedFor(property, ym)
  ensureRentPeriod(property, month, isAgreed ? { totalKurus: frozenKurus, debtKurus: 0 } : REOPENED)
}

/**
 * What the present tenant has begun to pay by account stays owed there, but the current month at the present rent. Once he
 * has paid all of it, a new rent is for the next one; a rent that was first typed too low only seems paid.
 */
function followRent(property: Property, month: RentMonth): void {
  const debt = findLiveDebt(month.debt!.id)!
  const isOwn = debt.cari_account_id === property.tenant_cari_account_id && isAskedFor(property, month.ym)
  const isPaid = debt.settled_amount_kurus === debt.amount_kurus && hasPaidOnAccount(debt)
  if (!isOwn || month.ym !== currentYm() || isPaid) return
  const rentKurus = property.rent_amount_kurus
  ensureRentPeriod(property, month, { totalKurus: rentKurus, debtKurus: rentKurus })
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

/** Without the debt, nobody would ask a tenant who has left, and who has paid it by account would be owed his own rent. */
function isStillOwed(property: Property, { ym, debt }: RentMonth): boolean {
  if (!debt) return false
  return debt.cariId !== property.tenant_cari_account_id || !isAskedFor(property, ym) || isPaidOnAccount(debt.id)
}

function isPaidOnAccount(debtId: number): boolean {
  const debt = findLiveDebt(debtId)!
  return getCariBalance(debt.cari_account_id).netKurus < debt.amount_kurus && hasPaidOnAccount(findFirstDebt(debt))
}

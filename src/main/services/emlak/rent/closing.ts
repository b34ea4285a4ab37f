import type { Property } from '../../../../shared/api/emlak'
import { hasTenantAccount, listPastDues } from './dues'
import { isRecorded, readRentMonths } from './monthStatus'
import { leaseMonths, pastMonths } from './months'
import { ensureRentPeriod } from './periodRows'

/** What becomes of the past months when a rent, a lease or a property ends. Each takes the property as it still is. */

/** The open months keep the old rent; the current one takes the new. */
export function snapshotPastRentPeriods(property: Property): void {
  if (property.rent_amount_kurus <= 0) return
  const range = pastMonths()
  const statusOf = readRentMonths([property], range)
  for (const month of leaseMonths(property, range).map(ym => statusOf(property, ym))) {
    if (!isRecorded(month)) ensureRentPeriod(property, month, { totalKurus: property.rent_amount_kurus, debtKurus: 0 })
  }
}

/** The leaving tenant's account takes over what is unpaid, since the property no longer shows it. */
export function writeExitRentDebts(property: Property): void {
  if (!hasTenantAccount(property)) return
  for (const month of listPastDues(property)) {
    const { period_total_kurus: totalKurus, remaining_kurus: debtKurus } = month.figures
    ensureRentPeriod(property, month, { totalKurus, debtKurus })
  }
}

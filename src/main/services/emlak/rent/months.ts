import type { Property } from '../../../../shared/api/emlak'
import { addMonths, todayLocal } from '../../../utils/dateUtils'

/** Months are written YYYY-MM and compared as text. */

export interface MonthRange {
  from: string
  to: string
}

export type Lease = Pick<Property, 'lease_start_date' | 'lease_end_date'>

/** How far back unpaid months are followed. */
const LOOK_BACK_MONTHS = 11
const LAST_DAY_OF_EVERY_MONTH = 28

export function currentYm(): string {
  return monthOf(todayLocal())
}

export function normalizeYm(value: unknown): string {
  return typeof value === 'string' && /^\d{4}-\d{2}$/.test(value) ? value : currentYm()
}

export function monthOf(date: string): string {
  return date.slice(0, 7)
}

/** The followed months up to the current one. */
export function monthsToDate(): MonthRange {
  const to = currentYm()
  return { from: addMonths(to, -LOOK_BACK_MONTHS), to }
}

/** The same without the current one. */
export function pastMonths(): MonthRange {
  const { from, to } = monthsToDate()
  return { from, to: addMonths(to, -1) }
}

export function leaseCovers({ lease_start_date: start, lease_end_date: end }: Lease, ym: string): boolean {
  return (!start || monthOf(start) <= ym) && (!end || monthOf(end) >= ym)
}

/** The months of the range for which rent is owed. A lease without a start runs from the local day of its entry. */
export function leaseMonths(property: Property, { from, to }: MonthRange): string[] {
  const first = monthOf(property.lease_start_date || todayLocal(new Date(property.created_at)))
  const months: string[] = []
  for (let ym = first > from ? first : from; ym <= to && leaseCovers(property, ym); ym = addMonths(ym, 1)) {
    months.push(ym)
  }
  return months
}

export function dueDateOf(property: Pick<Property, 'rent_day'>, ym: string): string {
  return `${ym}-${String(Math.min(property.rent_day || 1, LAST_DAY_OF_EVERY_MONTH)).padStart(2, '0')}`
}

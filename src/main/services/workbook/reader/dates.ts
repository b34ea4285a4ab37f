import { todayLocal } from '../../../../shared/dates'

/** A time this close to midnight shows as the next day. */
const HALF_MILLISECOND = 0.5 / 86_400_000
/** Spreadsheets count a 29 February 1900, which never was. */
const FALSE_LEAP_DAY = 60
const NOON = 12

/**
 * The day that the sheet shows, as YYYY-MM-DD. A number too large for a date, like a phone number in a column
 * formatted for dates, shows as "####" there and counts as empty.
 */
export function dayOf(serial: number, countsFrom1904: boolean): string {
  const days = Math.floor(serial + HALF_MILLISECOND)
  const date = countsFrom1904
    ? new Date(1904, 0, 1 + days, NOON)
    : new Date(1899, 11, (days < FALSE_LEAP_DAY ? 31 : 30) + days, NOON)
  return date.getFullYear() >= 1000 && date.getFullYear() <= 9999 ? todayLocal(date) : ''
}

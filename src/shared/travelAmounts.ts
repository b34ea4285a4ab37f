import { roundedShare } from './arithmetic'

/** What a stay, a rental and an agency's share come to; the forms' previews and the books must agree on them. */

const DAY_MS = 86_400_000
/** A commission is stored in hundredths of a percent. */
export const BASIS_POINTS_PER_WHOLE = 10_000

/** At least 1; NaN when one of the two is no date. */
export function calcNights(checkIn: string, checkOut: string): number {
  return Math.max(1, Math.round((midnightOf(checkOut) - midnightOf(checkIn)) / DAY_MS))
}

/** Counted like nights: a vehicle that comes back on the same day or the next is charged one day. */
export const rentalDays: (start: string, end: string) => number = calcNights

/** The commission is rounded half up. Gross × rate may pass what a number holds exactly, so it is taken in integers. */
export function agencyShare(grossKurus: number, commissionBp: number): { commissionKurus: number; netKurus: number } {
  const commissionKurus = roundedShare(
    Math.round(grossKurus),
    BigInt(Math.round(commissionBp)),
    BigInt(BASIS_POINTS_PER_WHOLE),
  )
  return { commissionKurus, netKurus: grossKurus - commissionKurus }
}

function midnightOf(day: string): number {
  return Date.parse(`${day.slice(0, 10)}T00:00:00Z`)
}

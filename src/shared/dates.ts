/** Business dates are local calendar days written YYYY-MM-DD. */

const DATE_START = /^(\d{4})-(\d{2})-(\d{2})(?:$|[T ])/

export function isValidCalendarDate(value: unknown): value is string {
  // Whatever follows the T or space is not checked; only the day itself is.
  const match = typeof value === 'string' ? value.match(DATE_START) : null
  if (!match) return false
  const [year, month, day] = [Number(match[1]), Number(match[2]), Number(match[3])]
  // The month is tested first, because daysInMonth would answer 31 for month 13.
  return month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(year, month)
}

export function todayLocal(moment: Date = new Date()): string {
  return `${moment.getFullYear()}-${pad(moment.getMonth() + 1)}-${pad(moment.getDate())}`
}

/** The day that lies `days` after (or, when negative, before) a calendar day. */
export function addDays(day: string, days: number): string {
  // Reading, shifting and writing all happen in UTC, which has no clock changes, so the local zone
  // cannot move the result. An unreadable day makes toISOString throw a RangeError.
  const moment = new Date(`${day.slice(0, 10)}T00:00:00Z`)
  // Overflow carries over: 1 January minus 1 sets day 0, which becomes 31 December.
  moment.setUTCDate(moment.getUTCDate() + days)
  return moment.toISOString().slice(0, 10)
}

export function daysInMonth(year: number, month: number): number {
  const leap = (year % 4 === 0 && year % 100 !== 0) || year % 400 === 0
  return month === 2 ? (leap ? 29 : 28) : [4, 6, 9, 11].includes(month) ? 30 : 31
}

function pad(number: number): string {
  return String(number).padStart(2, '0')
}

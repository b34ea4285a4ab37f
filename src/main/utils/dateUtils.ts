import { isValidCalendarDate, todayLocal } from '../../shared/dates'
import { getDateLocale } from '../i18n'

export { addDays, daysInMonth, isValidCalendarDate, todayLocal } from '../../shared/dates'

/** A stored business date as it stands in a spreadsheet cell; an empty cell for no date. */
export function formatDateLocal(date: string | null | undefined): string {
  if (!date) return ''
  if (!isValidCalendarDate(date)) return date
  const [year, month, day] = date.slice(0, 10).split('-')
  return getDateLocale() === 'en-US' ? `${month}/${day}/${year}` : `${day}.${month}.${year}`
}

/** The local date and time that end the names of written files: 2026-03-07_09-05-02. */
export function todayFileSuffix(moment: Date = new Date()): string {
  return `${todayLocal(moment)}_${timeOfDay(moment).replaceAll(':', '-')}`
}

/** 09:05:02 */
export function timeOfDay(moment: Date): string {
  return moment.toTimeString().slice(0, 8)
}

/**
 * The end of the text range of all stored dates that begin with a day, month or year; a time may follow the day.
 * The range `date >= '2026-03' AND date < endOf('2026-03')` is served by an index, substr(date, 1, 7) is not.
 */
export function endOf(period: string): string {
  return `${period}~`
}

export function monthKey(year: number, month: number): string {
  return `${year}-${String(month).padStart(2, '0')}`
}

/** Both months are written YYYY-MM. */
export function addMonths(month: string, count: number): string {
  const index = Number(month.slice(0, 4)) * 12 + Number(month.slice(5, 7)) - 1 + count
  return monthKey(Math.floor(index / 12), (index % 12) + 1)
}

/** The month asked for; a part that is missing comes from today. */
export function monthOrCurrent(year?: number | null, month?: number | null): { year: number; month: number } {
  const today = new Date()
  return { year: year || today.getFullYear(), month: month || today.getMonth() + 1 }
}

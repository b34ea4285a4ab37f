import { addDays, isValidCalendarDate, todayLocal } from '../../shared/dates'
import { getDateLocale } from '../i18n'
import { perLocale } from './perLocale'

const BUSINESS_DATE = /^(\d{4})-(\d{2})-(\d{2})$/
const DAY: Intl.DateTimeFormatOptions = { day: '2-digit', month: '2-digit', year: 'numeric' }
const TIME: Intl.DateTimeFormatOptions = { hour: '2-digit', minute: '2-digit' }
const formatLocalDay = momentFormat(DAY)

export function todayStr(): string {
  return todayLocal()
}

/** Trips are booked ahead, but some are entered up to three months late. */
export const TRIP_DAYS_AHEAD = 274

/** As `addDays`, also from the first day of a month. A stored text that is no date leads nowhere. */
export function daysFrom(date: string, days: number): string {
  const day = date.padEnd(10, '-01')
  return isValidCalendarDate(day) ? addDays(day, days) : ''
}

/** Without its year, what is looked for lies behind, but a period's end may be that of this month. */
export function searchedSince(): string {
  return daysFrom(todayStr(), 31 - 364)
}

/** Less than a month, so that the last of a year's instalments stays ahead. */
const SHORTLY_DAYS = 27

/** A due date or an end that lies a little before its record's date is an old one or a slip, not next year's. */
export function shortlyBefore(date: string): string {
  return daysFrom(date, -SHORTLY_DAYS)
}

/** YYYY-MM */
export function currentMonth(): string {
  return todayLocal().slice(0, 7)
}

/** A business date as it stands, a time stamp as the local day; empty when there is none. */
export function formatDate(value: string | null | undefined): string {
  const parts = value?.match(BUSINESS_DATE)
  if (!parts) return formatLocalDay(value)
  const [, year, month, day] = parts
  return getDateLocale() === 'en-US' ? `${month}/${day}/${year}` : `${day}.${month}.${year}`
}

/** YYYY-MM in digits: "03.2026" or "03/2026". */
export function formatMonth(yearMonth: string): string {
  const [year, month] = yearMonth.split('-')
  return month ? `${month}${getDateLocale() === 'en-US' ? '/' : '.'}${year}` : ''
}

/** The local date and time of a time stamp. */
export const formatTimestamp = momentFormat({ ...DAY, ...TIME })

/** The local time of day of a time stamp. */
export const formatTime = momentFormat(TIME)

function momentFormat(options: Intl.DateTimeFormatOptions): (value: string | null | undefined) => string {
  const formatIn = perLocale(locale => new Intl.DateTimeFormat(locale, options))
  return value => {
    const moment = new Date(value ?? '')
    return Number.isNaN(moment.getTime()) ? '' : formatIn(getDateLocale()).format(moment)
  }
}

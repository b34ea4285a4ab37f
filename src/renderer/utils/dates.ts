import { todayLocal } from '../../shared/dates'
import { getDateLocale } from '../i18n'

const BUSINESS_DATE = /^(\d{4})-(\d{2})-(\d{2})$/
const DAY: Intl.DateTimeFormatOptions = { day: '2-digit', month: '2-digit', year: 'numeric' }
const TIME: Intl.DateTimeFormatOptions = { hour: '2-digit', minute: '2-digit' }
const DAY_AND_TIME: Intl.DateTimeFormatOptions = { ...DAY, ...TIME }

export function todayStr(): string {
  return todayLocal()
}

/** YYYY-MM */
export function currentMonth(): string {
  return todayLocal().slice(0, 7)
}

/** A business date as it stands, a time stamp as the local day; empty when there is none. */
export function formatDate(value: string | null | undefined): string {
  const parts = value?.match(BUSINESS_DATE)
  if (!parts) return formatMoment(value, DAY)
  const [, year, month, day] = parts
  return getDateLocale() === 'en-US' ? `${month}/${day}/${year}` : `${day}.${month}.${year}`
}

/** The local date and time of a time stamp. */
export function formatTimestamp(value: string | null | undefined): string {
  return formatMoment(value, DAY_AND_TIME)
}

/** The local time of day of a time stamp. */
export function formatTime(value: string | null | undefined): string {
  return formatMoment(value, TIME)
}

const formats = new Map<string, Intl.DateTimeFormat>()

function formatMoment(value: string | null | undefined, options: Intl.DateTimeFormatOptions): string {
  const moment = new Date(value ?? '')
  if (Number.isNaN(moment.getTime())) return ''
  const key = `${getDateLocale()} ${options.day} ${options.hour}`
  let format = formats.get(key)
  if (!format) {
    format = new Intl.DateTimeFormat(getDateLocale(), options)
    formats.set(key, format)
  }
  return format.format(moment)
}

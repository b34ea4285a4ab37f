import { addDays, isValidCalendarDate } from '../../shared/dates'
import { getDateLocale } from '../i18n'

/** The numbers of a date in the order of the language, as they are stored, and in one go. */
const DAY_FIRST = [
  /^(?<day>\d\d?)\.(?<month>\d\d?)(\.(?<year>\d\d|\d{4}))?$/,
  /^(?<year>\d{4})\.(?<month>\d\d)\.(?<day>\d\d)$/,
  /^(?<day>\d\d)(?<month>\d\d)(?<year>\d\d|\d{4})?$/,
]
const MONTH_FIRST = [
  /^(?<month>\d\d?)\.(?<day>\d\d?)(\.(?<year>\d\d|\d{4}))?$/,
  /^(?<year>\d{4})\.(?<month>\d\d)\.(?<day>\d\d)$/,
  /^(?<month>\d\d)(?<day>\d\d)(?<year>\d\d|\d{4})?$/,
]
const MONTH_ONLY = [
  /^(?<month>\d\d?)(\.(?<year>\d\d|\d{4}))?$/,
  /^(?<year>\d{4})\.(?<month>\d\d)$/,
  /^(?<month>\d\d)(?<year>\d\d|\d{4})$/,
]

/** "Soon" ends here for a date that was typed without its year. */
const MONTH_DAYS = 31

export interface DateSurroundings {
  /** YYYY-MM-DD, or YYYY-MM where a month is read. */
  today: string
  /** A date without a year is the one nearest to this. Null: it is the last one up to a month from today. */
  near: string | null
  /** Only a year in four digits leads beyond it. */
  max?: string
}

/** What a typed text means, in the form of `today`; empty for none, null for what is no date. */
export function readDate(text: string, { today, near, max = '9999' }: DateSurroundings): string | null {
  if (!text.trim()) return ''
  const numbers = text
    .split(/[.,/\s-]+/)
    .filter(Boolean)
    .join('.')
  const forms = today.length === 7 ? MONTH_ONLY : getDateLocale() === 'en-US' ? MONTH_FIRST : DAY_FIRST
  const { day = '1', month, year } = forms.map(form => form.exec(numbers)?.groups).find(Boolean) ?? {}
  if (!month) return null

  const inYears = (years: (string | number)[], last = '9999') =>
    years
      .map(each => `${each}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`)
      .filter(date => isValidCalendarDate(date) && /^(19|20)/.test(date))
      .map(date => date.slice(0, today.length))
      .filter(date => date <= last)
  const aroundYear = (date: string) => [1, 0, -1].map(years => Number(date.slice(0, 4)) + years)

  const found = () => {
    if (year?.length === 4) return inYears([year])
    if (year) return inYears([`20${year}`, `19${year}`], max)
    if (near) return inYears(aroundYear(near), max).sort((one, other) => distance(one, near) - distance(other, near))
    const soon = addDays(today.padEnd(10, '-01'), MONTH_DAYS)
    return inYears(aroundYear(today), soon < max ? soon : max)
  }
  return found()[0] ?? null
}

function distance(one: string, other: string): number {
  return Math.abs(Date.parse(one) - Date.parse(other))
}

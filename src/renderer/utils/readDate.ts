import { isValidCalendarDate } from '../../shared/dates'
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

/**
 * What a typed text means, as YYYY-MM-DD, or as YYYY-MM where `near` is a month; null if it is no date. Without a year it
 * is the one nearest to `near`. It never lies after `max`, unless its year is typed in full.
 */
export function readDate(text: string, near: string, max = '9999'): string | null {
  const numbers = text
    .split(/[.,/\s-]+/)
    .filter(Boolean)
    .join('.')
  const forms = near.length === 7 ? MONTH_ONLY : getDateLocale() === 'en-US' ? MONTH_FIRST : DAY_FIRST
  const { day = '1', month, year } = forms.map(form => form.exec(numbers)?.groups).find(Boolean) ?? {}
  if (!month) return null

  const isWhole = year?.length === 4
  const thisYear = Number(near.slice(0, 4))
  const years = isWhole ? [year] : year ? [`20${year}`, `19${year}`] : [thisYear - 1, thisYear, thisYear + 1]
  const distance = (date: string) => Math.abs(Date.parse(date) - Date.parse(near))
  const [date] = years
    .map(each => `${each}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`)
    .filter(date => isValidCalendarDate(date) && /^(19|20)/.test(date) && (isWhole || date <= max))
    .sort((one, other) => (year ? 0 : distance(one) - distance(other)))
  return date?.slice(0, near.length) ?? null
}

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

export interface DateSurroundings {
  unit: 'date' | 'month'
  /** A date without a year is the first such day since this one. */
  since: string
  /** Only a year in four digits leads beyond it. */
  max?: string
}

/** What a typed text means, as YYYY-MM-DD or YYYY-MM; empty for none, null for what is no date. */
export function readDate(text: string, { unit, since, max = '2100' }: DateSurroundings): string | null {
  if (!text.trim()) return ''
  const numbers = text
    .split(/[.,/\s-]+/)
    .filter(Boolean)
    .join('.')
  const forms = unit === 'month' ? MONTH_ONLY : getDateLocale() === 'en-US' ? MONTH_FIRST : DAY_FIRST
  const { day = '1', month, year } = forms.map(form => form.exec(numbers)?.groups).find(Boolean) ?? {}
  if (!month) return null

  const firstYear = Number(since.slice(0, 4))
  const years = !year ? [firstYear, firstYear + 1] : year.length === 4 ? [year] : [`20${year}`, `19${year}`]
  const [first, last] = [year ? '1900' : since, year?.length === 4 ? '2100' : max]
  const meant = years
    .map(each => `${each}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`)
    .find(date => isValidCalendarDate(date) && date >= first && date <= last)
  return meant?.slice(0, unit === 'month' ? 7 : 10) ?? null
}

import { isValidCalendarDate } from '../../shared/dates'
import { getDateLocale } from '../i18n'

export { addDays, daysInMonth, isValidCalendarDate, todayLocal } from '../../shared/dates'

/** A stored business date as it stands in a spreadsheet cell; an empty cell for no date. */
export function formatDateLocal(date: string | null | undefined): string {
  if (!date) return ''
  if (!isValidCalendarDate(date)) return date
  const [year, month, day] = date.slice(0, 10).split('-')
  return getDateLocale() === 'en-US' ? `${month}/${day}/${year}` : `${day}.${month}.${year}`
}

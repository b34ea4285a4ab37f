import type { RestoranReportFilters } from '../../../../shared/api/restoran'
import { endOf, isValidCalendarDate } from '../../../utils/dateUtils'

/** A report's range as the values of its queries. Each pair is half open: the end is the first that lies outside. */
export interface Period {
  /** For business dates, which are local days. */
  from: string
  to: string
  /** For time stamps, which are stored in UTC. */
  fromUtc: string
  toUtc: string
}

const AFTER_EVERY_DATE = endOf('')
/** A later moment would be written with a sign, and sort before every other. */
const LAST_MOMENT_MS = Date.parse('9999-12-31T23:59:59Z')

export function periodOf({ date_from, date_to }: RestoranReportFilters): Period {
  const from = String(date_from || '')
  const to = String(date_to || AFTER_EVERY_DATE)
  return {
    from,
    to: isValidCalendarDate(to) ? endOf(to.slice(0, 10)) : to,
    fromUtc: utcOf(from, '00:00'),
    toUtc: utcOf(to, '24:00'),
  }
}

export function dayInPeriod(date: string): string {
  return `(${date} >= @from AND ${date} < @to)`
}

/** The whole days let an index narrow the rows; `datetime` then decides, however a stamp is spelled. */
export function stampInPeriod(stamp: string): string {
  return `(${stamp} >= substr(@fromUtc, 1, 10) AND ${stamp} < substr(@toUtc, 1, 10) || '~'
    AND datetime(${stamp}) >= @fromUtc AND datetime(${stamp}) < @toUtc)`
}

/** By the clocks of that day, not of today. A bound that is no date stays, and is compared as the text it is. */
function utcOf(day: string, localTime: string): string {
  if (!isValidCalendarDate(day)) return day
  const moment = new Date(Math.min(Date.parse(`${day.slice(0, 10)}T${localTime}`), LAST_MOMENT_MS))
  return moment.toISOString().slice(0, 19).replace('T', ' ')
}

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

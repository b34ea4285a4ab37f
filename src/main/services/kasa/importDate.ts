import { isValidCalendarDate } from '../../utils/dateUtils'
import type { SheetValue } from '../workbook/xlsxHelpers'

const YEAR_FIRST = /^(?<year>\d{4})-(?<month>\d{1,2})-(?<day>\d{1,2})/
const DAY_FIRST = /^(?<day>\d{1,2})[./](?<month>\d{1,2})[./](?<year>\d{4})$/

/** The business date in a cell, YYYY-MM-DD, or null. A plain number is no date, whatever day Excel would make of it. */
export function parseImportDate(cell: SheetValue): string | null {
  if (typeof cell === 'number') return null
  const text = cell.trim()
  const parts = (text.match(YEAR_FIRST) ?? text.match(DAY_FIRST))?.groups
  if (!parts || Number(parts.year) < 100) return null
  const date = `${parts.year}-${parts.month!.padStart(2, '0')}-${parts.day!.padStart(2, '0')}`
  return isValidCalendarDate(date) ? date : null
}

import { addDays, todayLocal } from '../../shared/dates'
import { optionList } from './labels'

export type DateRangePreset = (typeof PRESETS)[number][0]

const PRESETS = [
  ['today', 'raporlar.preset_today'],
  ['this_month', 'raporlar.preset_this_month'],
  ['last_7_days', 'raporlar.preset_last_7'],
  ['last_30_days', 'raporlar.preset_last_30'],
  ['this_year', 'raporlar.preset_this_year'],
  ['last_year', 'raporlar.preset_last_year'],
  ['custom', 'raporlar.preset_custom'],
] as const

export const DATE_RANGE_PRESETS = optionList(PRESETS)

export interface DateRange {
  date_from: string
  date_to: string
}

export function resolveDateRange(preset: string, customFrom = '', customTo = ''): DateRange {
  const today = todayLocal()
  const year = Number(today.slice(0, 4))
  switch (preset) {
    case 'today':
      return { date_from: today, date_to: today }
    case 'this_month':
      return { date_from: `${today.slice(0, 8)}01`, date_to: today }
    case 'last_7_days':
      return { date_from: addDays(today, -6), date_to: today }
    case 'last_30_days':
      return { date_from: addDays(today, -29), date_to: today }
    case 'this_year':
      return wholeYear(year)
    case 'last_year':
      return wholeYear(year - 1)
    case 'custom':
      return { date_from: customFrom, date_to: customTo }
    default:
      return { date_from: '', date_to: '' }
  }
}

/** For a filter: a date that is left empty leaves that end open. */
export function dateBounds(from: string, to: string): Partial<DateRange> {
  return { ...(from && { date_from: from }), ...(to && { date_to: to }) }
}

function wholeYear(year: number): DateRange {
  return { date_from: `${year}-01-01`, date_to: `${year}-12-31` }
}

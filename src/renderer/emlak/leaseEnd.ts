import { todayLocal } from '../../shared/dates'

const WARNING_DAYS = 30
const DAY_MS = 86_400_000

/** Null while the end is far off, or no date. */
export function leaseEndState(
  end: string | null,
  now = new Date(),
): { state: 'expired' | 'soon'; days: number } | null {
  const day = end?.match(/^\d{4}-\d{2}-\d{2}/)?.[0] ?? ''
  const days = (Date.parse(day) - Date.parse(todayLocal(now))) / DAY_MS
  return days <= WARNING_DAYS ? { state: days < 0 ? 'expired' : 'soon', days } : null
}

import { type DueMonth, MAX_CATCHUP_MONTHS, type RecurringTemplate } from '../../../shared/api/kasa'
import { addMonths, daysInMonth, todayLocal } from '../../utils/dateUtils'

/** The months that a template has to post up to today, oldest first. */
export function computeDueMonths(
  {
    last_generated_month: lastMonth,
    day_of_month: dayOfMonth,
  }: Pick<RecurringTemplate, 'last_generated_month' | 'day_of_month'>,
  today: string = todayLocal(),
): { dueMonths: DueMonth[]; truncated: boolean } {
  const currentMonth = today.slice(0, 7)
  const earliestMonth = addMonths(currentMonth, 1 - MAX_CATCHUP_MONTHS)
  // A template that never posted starts now: months before its first posting are nobody's debt.
  const nextMonth = lastMonth ? addMonths(lastMonth, 1) : currentMonth
  const truncated = nextMonth < earliestMonth

  const dueMonths: DueMonth[] = []
  for (let month = truncated ? earliestMonth : nextMonth; month <= currentMonth; month = addMonths(month, 1)) {
    const date = dueDateFor(month, dayOfMonth)
    if (date <= today.slice(0, 10)) dueMonths.push({ month, date })
  }
  return { dueMonths, truncated }
}

/** Day 31 means the last day of a shorter month. */
function dueDateFor(month: string, dayOfMonth: number): string {
  const lastDay = daysInMonth(Number(month.slice(0, 4)), Number(month.slice(5, 7)))
  return `${month}-${String(Math.min(dayOfMonth, lastDay)).padStart(2, '0')}`
}

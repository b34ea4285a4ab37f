import { addDays, addMonths, todayLocal } from '../../utils/dateUtils'

/** So many days from today; below 0 in the past. */
export const day = (days: number) => addDays(todayLocal(), days)

/** So many months from this one, as YYYY-MM. */
export const month = (months: number) => addMonths(todayLocal(), months)

import { addDays, todayLocal } from '../../src/main/utils/dateUtils'
import { TEN_YEARS_IN_DAYS } from './rows'

export const TODAY = todayLocal()
export const LAST_YEAR = Number(TODAY.slice(0, 4)) - 1

/** As filters of a request, and as the values of `BETWEEN @date_from AND @date_to`. */
export const A_MONTH = { date_from: `${LAST_YEAR}-12-01`, date_to: `${LAST_YEAR}-12-31` }
export const A_YEAR = { date_from: `${LAST_YEAR}-01-01`, date_to: `${LAST_YEAR}-12-31` }
export const TEN_YEARS = { date_from: addDays(TODAY, -TEN_YEARS_IN_DAYS), date_to: TODAY }

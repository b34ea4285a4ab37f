import { idsOf } from '../choices'
import { checkAccountReports, checkDueTracking } from './accounts'
import { checkCashOfToday, checkCashOfYear } from './cash'
import { checkRentReports } from './rents'
import { checkEndsOfDays } from './restaurant'
import { checkStockReports, checkTradeAgainstLedgers, checkTradeOfYear } from './trade'
import { checkTravelReports } from './travel'

const YEARS = `
  SELECT DISTINCT CAST(substr(day, 1, 4) AS INTEGER) FROM (
    SELECT transaction_date AS day FROM cash_transactions
    UNION SELECT sale_date FROM sales UNION SELECT purchase_date FROM purchases)`

/** The home page and the reports write nothing. Whatever was entered, they agree with the ledgers and each other. */
export async function checkReports(): Promise<void> {
  await checkCashOfToday()
  await checkAccountReports()
  await checkDueTracking()
  await checkStockReports()
  await checkEndsOfDays()
  await checkTravelReports()
  await checkRentReports()
  for (const year of idsOf(YEARS)) {
    await checkCashOfYear(year)
    await checkTradeOfYear(year)
    await checkTradeAgainstLedgers(year)
  }
}

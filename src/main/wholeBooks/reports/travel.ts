/*
 * Checks the totals of the travel reports against two other sources: the lists that the same pages
 * show, and sums taken directly from the participant and cash tables. Each service report is
 * compared in price, paid and remaining amounts, then the tour report in its income, expense and
 * profit as well. The first difference throws an assertion error. All amounts are in kurus.
 */
import assert from 'node:assert/strict'
import { sumOf } from '../../../shared/arithmetic'
import { SERVICE_REFS } from '../../services/turizm/money/serviceRefs'
import { figureOf } from '../choices'
import { page } from '../page'

const REPORTS = [
  ['hotel', 'hotelReport'],
  ['vehicle', 'vehicleRentalReport'],
  ['insurance', 'insuranceReport'],
  ['visa', 'visaReport'],
] as const

/** The lists' figures are those of the cash book: the travel desk's own rules see to that. */
export async function checkTravelReports(): Promise<void> {
  for (const [kind, report] of REPORTS) {
    const { column, price } = SERVICE_REFS[kind]
    const records: { paid_kurus: number; remaining_kurus: number }[] = await page.turizm[kind].list({})
    const { count, totals } = await page.turizm.reports[report]({})
    const { priceKurus, paidKurus } = participantsOf(column)
    assert.equal(count, records.length)
    // A partial comparison: totals may hold further fields, but these three must match. The price
    // is checked under a name that differs by service, hence the computed key.
    assert.partialDeepStrictEqual(totals, {
      [price]: sumOf(records, record => record.paid_kurus + record.remaining_kurus),
      paid_kurus: paidKurus,
      remaining_kurus: priceKurus - paidKurus,
    })
  }

  const tours = await page.turizm.tours.list({})
  const { priceKurus, paidKurus } = participantsOf('tour_id')
  assert.partialDeepStrictEqual((await page.turizm.reports.tourReport({})).totals, {
    income_kurus: sumOf(tours, tour => tour.income_kurus),
    expense_kurus: sumOf(tours, tour => tour.expense_kurus),
    profit_kurus: sumOf(tours, tour => tour.profit_kurus),
    participant_price_kurus: priceKurus,
    collected_kurus: paidKurus,
    remaining_kurus: priceKurus - paidKurus,
  })
}

function participantsOf(column: string) {
  // The column's bare value serves as the condition, so participants with NULL or 0 there are left
  // out. The text starts at FROM because it completes both a sum and a subquery.
  const people = `FROM travel_participants WHERE is_deleted = 0 AND ${column}`
  // TOTAL gives 0 where SUM would give NULL, so a service without participants still compares as a
  // number.
  return {
    priceKurus: figureOf(`SELECT TOTAL(price_kurus) ${people}`),
    paidKurus: figureOf(`
      SELECT TOTAL(amount_kurus) FROM cash_transactions
      WHERE is_cancelled = 0 AND travel_participant_id IN (SELECT id ${people})`),
  }
}

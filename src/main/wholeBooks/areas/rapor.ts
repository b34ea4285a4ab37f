import assert from 'node:assert/strict'
import { type DocumentTotals, listedDocuments } from '../../../shared/api/rapor/trade'
import { all, dayIn } from '../choices'
import { page } from '../page'

/** The reports write nothing. Whatever the other areas have entered, they must agree with it and with each other. */
export async function checkTradeReports(): Promise<void> {
  const year = Number(dayIn(0).slice(0, 4))
  const period = { date_from: `${year}-01-01`, date_to: `${year}-12-31` }
  const yearEnd = await page.rapor.yearEnd(year)
  const vat = await page.rapor.vatSummary(period)
  const sides = [
    ['sale', await page.rapor.salesSummary(period), yearEnd.salesSummary, 'sales'],
    ['purchase', await page.rapor.purchaseSummary(period), yearEnd.purchaseSummary, 'purchase'],
  ] as const
  for (const [kind, summary, ofYearEnd, vatSide] of sides) {
    const stored = all<{ total_kurus: number }>(
      `SELECT total_kurus FROM ${kind}s WHERE is_deleted = 0 AND is_cancelled = 0 AND ${kind}_date LIKE '${year}%'`,
    )
    const totalKurus = sum(stored.map(document => document.total_kurus))
    assert.deepEqual([listedDocuments(summary).length, summary.totalKurus], [stored.length, totalKurus])
    assert.equal(summary.cashKurus + summary.checkKurus + summary.cariKurus, totalKurus, `the parts of the ${kind}s`)
    assert.equal(sum(Object.values(summary.byPaymentType)), totalKurus, `the payment types of the ${kind}s`)
    assert.deepEqual(ofYearEnd, totalsOf(summary))
    if (vat.enabled) assert.equal(vat.totals[`${vatSide}_base_kurus`] + vat.totals[`${vatSide}_vat_kurus`], totalKurus)
  }
}

function totalsOf({ count, totalKurus, cashKurus, cariKurus, checkKurus, byPaymentType }: DocumentTotals) {
  return { count, totalKurus, cashKurus, cariKurus, checkKurus, byPaymentType }
}

function sum(amounts: number[]): number {
  return amounts.reduce((total, amount) => total + amount, 0)
}

import assert from 'node:assert/strict'
import { type DocumentTotals, listedDocuments } from '../../../shared/api/rapor/trade'
import { sumOf } from '../../../shared/arithmetic'
import { monthKey } from '../../utils/dateUtils'
import { all, figureOf } from '../choices'
import { page } from '../page'

const SIDES = [
  { kind: 'sale', summary: 'salesSummary', ofMonth: 'salesKurus', vat: 'sales' },
  { kind: 'purchase', summary: 'purchaseSummary', ofMonth: 'purchasesKurus', vat: 'purchase' },
] as const
type Kind = (typeof SIDES)[number]['kind']

/** Takes how the dates begin: a year or a month. */
const documentsOf = (kind: Kind) =>
  `SELECT * FROM ${kind}s WHERE is_deleted = 0 AND is_cancelled = 0 AND ${kind}_date LIKE ? || '%'`
const linesOf = (kind: Kind) =>
  `${kind}_items WHERE is_deleted = 0 AND ${kind}_id IN (SELECT id FROM (${documentsOf(kind)}))`
const periodOf = (year: number) => ({ date_from: `${year}-01-01`, date_to: `${year}-12-31` })

/** The summaries, the year end and the VAT report tell of the same documents. */
export async function checkTradeOfYear(year: number): Promise<void> {
  const yearEnd = await page.rapor.yearEnd(year)
  const vat = await page.rapor.vatSummary(periodOf(year))
  for (const side of SIDES) {
    const summary = await page.rapor[side.summary](periodOf(year))
    const stored = all<{ total_kurus: number }>(documentsOf(side.kind), `${year}`)
    const totalKurus = sumOf(stored, document => document.total_kurus)
    assert.deepEqual([listedDocuments(summary).length, summary.totalKurus], [stored.length, totalKurus])
    assert.equal(summary.cashKurus + summary.checkKurus + summary.cariKurus, totalKurus, `parts of the ${side.kind}s`)
    assert.equal(sumOf(Object.values(summary.byPaymentType), Number), totalKurus, `payment types of the ${side.kind}s`)
    assert.deepEqual(yearEnd[side.summary], totalsOf(summary))
    if (!vat.enabled) continue
    assert.equal(vat.totals[`${side.vat}_base_kurus`] + vat.totals[`${side.vat}_vat_kurus`], totalKurus)
  }
}

/** Their parts are those of the cash book, of the accounts, and of the lines by month and rate. */
export async function checkTradeAgainstLedgers(year: number): Promise<void> {
  const yearEnd = await page.rapor.yearEnd(year)
  for (const side of SIDES) {
    const { cashKurus, cariKurus } = yearEnd[side.summary]
    assert.deepEqual({ cashKurus, cariKurus }, postedBy(side.kind, year), `what the ${side.kind}s have posted`)

    for (const { month, [side.ofMonth]: monthKurus } of yearEnd.monthlyBreakdown) {
      const rates = all<{ rate: number; baseKurus: number; vatKurus: number }>(
        `SELECT vat_rate AS rate, SUM(line_total_kurus) AS baseKurus, SUM(vat_amount_kurus) AS vatKurus
         FROM ${linesOf(side.kind)} GROUP BY 1 HAVING baseKurus OR vatKurus ORDER BY 1 DESC`,
        monthKey(year, month),
      )
      assert.equal(
        monthKurus,
        sumOf(rates, row => row.baseKurus + row.vatKurus),
        `${side.kind}s of month ${month}`,
      )
      const vat = await page.rapor.vatSummary({ year, month })
      const reported = vat.rows
        .map(row => ({
          rate: row.rate,
          baseKurus: row[`${side.vat}_base_kurus`],
          vatKurus: row[`${side.vat}_vat_kurus`],
        }))
        .filter(row => row.baseKurus || row.vatKurus)
      assert.deepEqual(reported, vat.enabled ? rates : [])
    }
  }

  const topSelling = await page.rapor.topSelling({ ...periodOf(year), limit: 1_000 })
  const soldKurus = figureOf(`SELECT TOTAL(line_total_kurus) FROM ${linesOf('sale')}`, `${year}`)
  assert.equal(
    sumOf(topSelling, row => row.total_kurus),
    soldKurus,
    'the best sellers',
  )
}

/** The list's stock is that of the ledger: the stock's own rules see to that. */
export async function checkStockReports(): Promise<void> {
  const products = await page.stok.products.list({ is_active: true })
  const stockOf = (rows: typeof products) => rows.map(row => [row.id, row.current_stock_milliunit])
  assert.deepEqual(stockOf(await page.rapor.stockStatus({})), stockOf(products))
  const { stockStatus } = await page.dashboard.summary()
  const critical = await page.rapor.criticalStock({})
  assert.deepEqual([stockStatus.total, stockStatus.criticalCount], [products.length, critical.length], 'the stock card')
}

/** A document's cash is its own row, the row of its cleared cheque and the deposits of its tab. */
function postedBy(kind: Kind, year: number) {
  const deposits = 'UNION SELECT cash_transaction_id FROM open_tab_payments WHERE sale_id IN (SELECT id FROM docs)'
  return all(
    `WITH docs AS (${documentsOf(kind)}) SELECT
       (SELECT TOTAL(amount_kurus) FROM cash_transactions WHERE is_cancelled = 0 AND id IN (
         SELECT related_cash_transaction_id FROM docs
         UNION SELECT cash_transaction_id FROM checks WHERE id IN (SELECT related_check_id FROM docs)
         ${kind === 'sale' ? deposits : ''})) AS cashKurus,
       (SELECT TOTAL(amount_kurus) FROM cari_transactions
        WHERE is_cancelled = 0 AND id IN (SELECT related_cari_transaction_id FROM docs)) AS cariKurus`,
    `${year}`,
  )[0]
}

function totalsOf({ count, totalKurus, cashKurus, cariKurus, checkKurus, byPaymentType }: DocumentTotals) {
  return { count, totalKurus, cashKurus, cariKurus, checkKurus, byPaymentType }
}

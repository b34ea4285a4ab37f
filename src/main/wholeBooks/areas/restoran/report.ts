import assert from 'node:assert/strict'
import { totalKurusOf } from '../../../../shared/restoranSections'
import { all } from '../../choices'
import { page } from '../../page'

/** Every day on which a tab's money can have come in or counted as revenue. */
const DAYS = `
  SELECT substr(sale_date, 1, 10) AS day FROM sales WHERE id IN (SELECT paid_sale_id FROM open_tab_items)
  UNION SELECT date(created_at, 'localtime') FROM open_tab_payments
  UNION SELECT date(closed_at, 'localtime') FROM open_tabs WHERE status = 'closed'`

/** The report agrees with the sales, with its own payments, and with the ends of its days. */
export async function assertReportAddsUp(liveTabSalesSql: string): Promise<void> {
  const report = await page.restoran.reports.get({})
  const [sold] = all<{ kurus: number }>(
    `SELECT TOTAL(total_kurus) AS kurus FROM sales WHERE id IN (${liveTabSalesSql})`,
  )
  assert.equal(report.totalKurus, sold!.kurus, 'revenue and the live sales of tabs')
  for (const list of ['payments', 'daily', 'categories', 'tables', 'hours'] as const) {
    assert.equal(totalKurusOf(report[list]), report.totalKurus, `revenue and ${list}`)
  }

  let revenueKurus = 0
  let collectedKurus = 0
  for (const { day } of all<{ day: string }>(DAYS)) {
    const { totalKurus, payments, cariBreakdown } = await page.restoran.dayEnd.get(day)
    const onAccount = payments.filter(entry => entry.payment_type === 'cari')
    assert.equal(totalKurusOf(cariBreakdown), totalKurusOf(onAccount), `on account on ${day}`)
    revenueKurus += totalKurus
    collectedKurus += totalKurusOf(payments)
  }
  assert.deepEqual([revenueKurus, collectedKurus], [report.totalKurus, report.totalKurus], 'the days and their range')
}

import assert from 'node:assert/strict'
import type { CashTransaction } from '../../../shared/api/kasa'
import { addMonths } from '../../utils/dateUtils'
import { all, dayIn, figureOf, totalKurus } from '../choices'
import { page } from '../page'

/** Each month's report holds its receipts, and what it leaves open is what the rent tab and due tracking ask for. */
export async function checkRentReports(): Promise<void> {
  const { rents } = page.emlak
  const receipts = all<CashTransaction>(
    "SELECT * FROM cash_transactions WHERE is_cancelled = 0 AND category = 'emlak_kira'",
  )
  const { overdue, upcoming, future } = await page.rapor.vadeTakibi()
  const dues = [...overdue, ...upcoming, ...future].filter(item => item.source === 'emlak_kira')
  const lastYear = Array.from({ length: 12 }, (_, months) => addMonths(dayIn(0), -months))

  for (const ym of new Set([...lastYear, ...receipts.map(receipt => receipt.rent_period!)])) {
    const report = await rents.monthReport(ym)
    const paidKurus = totalKurus(receipts.filter(receipt => receipt.rent_period === ym))
    assert.equal(report.paidKurus, paidKurus, `the rents paid for ${ym}`)
    assert.equal(report.remainingKurus, report.totalKurus - paidKurus, `the rents open for ${ym}`)

    const openOf = (propertyId?: number) => report.rows.find(row => row.property_id === propertyId)?.remaining_kurus
    for (const unpaid of await rents.listUnpaid(ym)) assert.equal(unpaid.remaining_kurus, openOf(unpaid.id))
    for (const due of dues.filter(item => item.due_date.startsWith(ym))) {
      assert.equal(due.amount_kurus, openOf(due.property_id), `${due.id} in due tracking`)
    }
  }

  const agreedKurus = figureOf(`
    SELECT TOTAL(rent_amount_kurus) FROM real_estate_properties WHERE is_deleted = 0 AND transaction_status = 'kiralandi'`)
  assert.equal((await rents.dashboardSummary()).monthlyRentKurus, agreedKurus, 'the rents on the home page')
}

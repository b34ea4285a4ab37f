/*
 * Checks that the reports agree on one and the same year of trade, which enterTradeYear enters
 * again before each case while the clock is moved from day to day. The expected sales and
 * purchases are written down once and compared with the summaries and the year end; VAT, top
 * sellers and the workbooks must fit the same documents. The clock stays where the last entry left
 * it, in January 2026, and this decides what today and the default year mean. Amounts from the
 * services are in kurus, those in the workbooks in whole currency units.
 */
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ReportFilters, ReportType } from '../../../shared/api/rapor'
import { getDatabase } from '../../database/db'
import { setLanguage } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { enterTradeYear } from '../../testing/tradeYear'
import { page } from '../../wholeBooks/page'
import { getExportFolderPath } from '../workbook/exportFolder'
import { readWorkbook } from '../workbook/xlsxHelpers'

const YEAR = { date_from: '2025-01-01', date_to: '2025-12-31' }
const JANUARY = { date_from: '2025-01-01', date_to: '2025-01-31' }
const NOTHING_PAID = { cash: 0, card: 0, transfer: 0, other: 0, cek: 0, cek_cleared: 0, cari: 0 }
/**
 * Cash here means all that was collected: 150_00 + 188_50 + 50_00 + 12_00 and the cleared cheques
 * of 360_00 make 760_50. With 300_00 in open cheques and 240_00 on credit this gives the total.
 */
const SALES = {
  count: 9,
  totalKurus: 1_300_50,
  cashKurus: 760_50,
  checkKurus: 300_00,
  cariKurus: 240_00,
  byPaymentType: {
    cash: 150_00,
    card: 188_50,
    transfer: 50_00,
    other: 12_00,
    cek: 300_00,
    cek_cleared: 360_00,
    cari: 240_00,
  },
}
/**
 * The same split as for sales: 606_00 in cash and 240_00 in cleared cheques make 846_00.
 */
const PURCHASES = {
  count: 4,
  totalKurus: 990_00,
  cashKurus: 846_00,
  checkKurus: 24_00,
  cariKurus: 120_00,
  byPaymentType: { ...NOTHING_PAID, cash: 606_00, cek: 24_00, cek_cleared: 240_00, cari: 120_00 },
}

useTestDatabase()
beforeEach(async () => {
  setLanguage('en')
  vi.useFakeTimers({ toFake: ['Date'] })
  // Without a zone the text is read as local time, and noon keeps the day clear of both its ends.
  await enterTradeYear(day => vi.setSystemTime(new Date(`${day}T12:00`)))
})
afterEach(() => vi.useRealTimers())

/** The sheets by name, without their empty rows and the time of writing. */
async function workbook<Type extends ReportType>(type: Type, filters: ReportFilters[Type]) {
  const sheets = await readWorkbook((await page.rapor.exportExcel(type, filters)).filePath)
  // Index 1 is the row with the time of writing. With it gone, the title is followed directly by
  // the line that names the filter.
  return Object.fromEntries(sheets.map(({ name, rows }) => [name, rows.filter((_, i) => i !== 1)]))
}

test('the summaries and the year end split the same documents alike', async () => {
  const { sales, ...figures } = await page.rapor.salesSummary(YEAR)
  expect(figures).toEqual({ ...YEAR, ...SALES, totalQuantityMilliunit: 15_500 })
  // The newest date comes first, not the highest id: sale 12 stands among the older ones because
  // it is dated in June.
  expect(sales.map(sale => sale.id)).toEqual([8, 7, 6, 12, 5, 4, 3, 2, 1])
  // Sale 12 was paid in two parts: 30_00 in advance in cash and 80_00 by card, together the 110_00
  // of June.
  expect(sales[3]).toMatchObject({
    prepaid_kurus: 30_00,
    payment_parts: [
      { payment_type: 'cash', amount_kurus: 30_00 },
      { payment_type: 'card', amount_kurus: 80_00 },
    ],
  })
  expect(await page.rapor.purchaseSummary(YEAR)).toMatchObject({ ...PURCHASES, totalQuantityMilliunit: 26_000 })

  const { monthlyBreakdown, ...year } = await page.rapor.yearEnd(2025)
  // The cheque of December is collected, but its cash belongs to the next year.
  const cashSummary = { incomeKurus: 400_50, expenseKurus: 846_00, netKurus: -445_50 }
  // The sales count the cleared 360_00 as collected, the cash of the year does not: 760_50 -
  // 360_00 = 400_50.
  expect(year).toEqual({ year: 2025, cashSummary, salesSummary: SALES, purchaseSummary: PURCHASES })
  // The columns after the name are income, expense, net, sales and purchases; months with zeros in
  // all five are dropped. Cash and documents can fall into different months: of January's
  // purchases of 846_00, 606_00 were paid at once and 240_00 in June.
  expect(monthlyBreakdown.map(month => Object.values(month)).filter(row => row.slice(2).some(Boolean))).toEqual([
    [1, 'January', 228_50, 606_00, -377_50, 228_50, 846_00],
    [2, 'February', 50_00, 0, 50_00, 50_00, 0],
    [3, 'March', 12_00, 0, 12_00, 252_00, 0],
    [6, 'June', 110_00, 240_00, -130_00, 110_00, 0],
    [7, 'July', 0, 0, 0, 0, 144_00],
    [12, 'December', 0, 0, 0, 660_00, 0],
  ])
})

// A missing or empty bound leaves that side open, while a bound that is no date matches nothing.
// Without bounds the sum is 2_00 above that of 2025, so sales outside the year count as well.
test.each([
  [JANUARY, 228_50],
  [{ date_from: '2025-12-31' }, 61_00],
  [{ date_to: '2025-01-10', date_from: '' }, 121_00],
  [{}, 1_302_50],
  [{ date_from: 'abc' }, 0],
])('the sales of %j come to %i', async (period, totalKurus) => {
  expect((await page.rapor.salesSummary(period)).totalKurus).toBe(totalKurus)
})

test('a deleted cheque is uncollected, and a cancelled deposit leaves its amount to the sale', async () => {
  getDatabase().exec(`
    UPDATE checks SET is_deleted = 1;
    UPDATE open_tab_payments SET is_cancelled = 1 WHERE amount_kurus = 1000`)
  // The cleared 360_00 join the open cheques: 300_00 + 360_00 = 660_00. The cancelled deposit of
  // 10_00 leaves cash and goes to card, the way the rest of that sale was paid.
  const byPaymentType = { ...SALES.byPaymentType, cash: 140_00, card: 198_50, cek: 660_00, cek_cleared: 0 }
  expect((await page.rapor.salesSummary(YEAR)).byPaymentType).toEqual(byPaymentType)
  expect((await page.rapor.yearEnd(2025)).salesSummary.byPaymentType).toEqual(byPaymentType)
})

test('VAT is summed by rate, by the dates of the documents, and only while it is tracked', async () => {
  const { rows, totals } = await page.rapor.vatSummary(YEAR)
  // A row holds the rate, then net and VAT of the sales, then net and VAT of the purchases. The
  // last line has no rate and ends with the VAT to pay, 190_50 - 70_00. Net and VAT together give
  // the totals of the summaries: 1_110_00 + 190_50 = 1_300_50.
  expect([...rows, totals].map(row => Object.values(row))).toEqual([
    [20, 860_00, 172_00, 320_00, 64_00],
    [10, 100_00, 10_00, 0, 0],
    [8.5, 100_00, 8_50, 0, 0],
    [1, 0, 0, 600_00, 6_00],
    [0, 50_00, 0, 0, 0],
    [1_110_00, 190_50, 920_00, 70_00, 120_50],
  ])
  // January has more VAT on purchases than on sales, 28_50 - 46_00, so the payable amount is
  // negative.
  expect(await page.rapor.vatSummary({ year: 2025, month: 1 })).toMatchObject({
    ...JANUARY,
    totals: { sales_vat_kurus: 28_50, payable_kurus: -17_50 },
  })
  expect((await page.rapor.vatSummary({ year: 2024, month: 2 })).date_to).toBe('2024-02-29')
  // Unlike the sales summary, VAT needs both ends of a period; with one missing there are no rows.
  expect(await page.rapor.vatSummary({ date_from: '2025-01-01' })).toMatchObject({ date_to: null, rows: [] })
  await page.app.vat.setEnabled(false)
  // When tracking is off the period is still reported, but without rows.
  expect(await page.rapor.vatSummary(YEAR)).toMatchObject({ enabled: false, ...YEAR, rows: [] })
})

test('top sellers count live lines without VAT, and each sale once', async () => {
  const top = async (filters: object) => (await page.rapor.topSelling(filters)).map(row => Object.values(row).slice(1))
  // A product that is renamed and deleted after its sales must still be listed, under its present
  // name.
  getDatabase().exec(`UPDATE products SET name = 'Old tea', is_deleted = 1 WHERE name = 'Tea'`)
  // The three net amounts add up to 1_110_00, the same as the net sales of the VAT summary, and
  // the quantities to the 15_500 of the sales summary.
  expect(await top(YEAR)).toEqual([
    ['Old tea', 'kg', 6_500, 650_00, 4],
    ['Cup', 'adet', 8_000, 360_00, 4],
    ['Dinner', 'adet', 1_000, 100_00, 1],
  ])
  expect((await top(JANUARY)).map(([name]) => name)).toEqual(['Old tea', 'Cup'])
  const counts = []
  // A fraction is cut but gives at least one row, and a number given as text is accepted. The
  // values 0, 'x' and 1e30 do not shorten the list of three products.
  for (const limit of [0.5, 2.9, '2', 0, 'x', 1e30]) counts.push((await top({ limit })).length)
  expect(counts).toEqual([1, 2, 2, 3, 3, 3])
})

test('the workbook of the sales holds the same figures, and statistics once there are any', async () => {
  const { Sales, Statistics } = await workbook('salesSummary', YEAR)
  expect(Sales!.slice(1, 10)).toEqual([
    ['Filter: 2025-01-01 - 2025-12-31'],
    ['Total Sales Amount ($)', 1300.5],
    ['Collected Sales Total ($)', 760.5],
    ['Uncollected Cheque Sales ($)', 300],
    ['Credit/Deferred Sales Total ($)', 240],
    ['Sale Records', 9],
    ['Sold Quantity', 15.5],
    ['Date', 'Sale No', 'Customer/Supplier', 'Payment Type', 'VAT ($)', 'Total ($)', 'Status'],
    ['12/31/2025', 'SAT-000008', 'Ada', 'Check', 10, 60, 'Active'],
  ])
  // Cleared and open cheques are one line here, 360 + 300 = 660. The last figure is the rounded
  // share of the total: 660 of 1300.5 is 50.7, shown as 51.
  expect(Statistics!.slice(10).map(row => row.join(' '))).toEqual([
    'Check 660 51',
    'On Credit 240 18',
    'Credit Card 188.5 14',
    'Cash 150 12',
    'Bank Transfer 50 4',
    'Other 12 1',
    'MONTHLY BREAKDOWN',
    'Month Sales Count Total ($)',
    '2025-01 2 228.5',
    '2025-02 1 50',
    '2025-03 2 252',
    '2025-06 1 110',
    '2025-12 3 660',
  ])
  expect(Object.keys(await workbook('salesSummary', { date_from: '2030-01-01' }))).toEqual(['Sales'])

  await page.app.vat.setEnabled(false)
  const january = await workbook('purchaseSummary', JANUARY)
  // With VAT off the row has one cell fewer, and the total of 240 still includes the tax.
  expect(january.Purchases!.at(-2)).toEqual(['01/31/2025', 'ALS-000002', 'Ada', 'Check', 240, 'Active'])
  expect(january.Statistics!.slice(-2)).toEqual([
    ['Cash', 606, 72],
    ['Check', 240, 28],
  ])
})

test('the other workbooks name their period, and lie in the folders of their areas', async () => {
  expect((await workbook('topSellingProducts', JANUARY))['Top Sellers']!.slice(1, 4)).toEqual([
    ['Filter: 2025-01-01 - 2025-01-31'],
    ['Product Name', 'Sold Qty', 'Unit', 'Total Sales Amount (excl. VAT, TL)', 'Sales Record Count'],
    ['Tea', 1, 'kg', 100, 1],
  ])
  // Without a year, the one before today's.
  expect((await workbook('yearEndReport', {}))['Year End']).toContainEqual(['January', 228.5, 606, -377.5, 228.5, 846])
  const { filePath } = await page.rapor.exportExcel('yearEndReport', { year: 2024 })
  expect(path.dirname(filePath)).toBe(path.join(getExportFolderPath(), 'yilsonu'))
})

test('the cash workbooks end with the VAT of their period, whatever account they are about', async () => {
  setLanguage('tr')
  const month = await workbook('monthlyCash', { year: 2025, month: 1, cash_account_id: 1 })
  // The month is asked for one cash account, but the VAT sheet covers the documents of the whole
  // period and comes last.
  expect(Object.keys(month)).toEqual(['Gelir-Gider', 'İstatistik', 'KDV'])
  // The 28.5 on sales less the 46 on purchases is -17.5. A negative result changes the label to
  // the one for VAT carried forward, and the amount is shown without its sign.
  expect(month.KDV!.slice(3, -1)).toEqual([
    ['%20', 100, 20, 200, 40],
    ['%8,5', 100, 8.5, 0, 0],
    ['%1', 0, 0, 600, 6],
    ['Toplam', 200, 28.5, 800, 46],
    ['DÖNEM SONUCU'],
    ['Hesaplanan KDV (Satış) (TL)', 28.5],
    ['İndirilecek KDV (Alış) (TL)', 46],
    ['Devreden KDV (TL)', 17.5],
  ])
  expect((await workbook('cashRange', YEAR)).KDV).toContainEqual(['Ödenecek KDV (TL)', 120.5])
  const today = (await workbook('dailyCash', {})).KDV!
  // The daily report takes today as both ends of its period. A result of exactly 0 is labelled as
  // payable, not as carried forward.
  expect([today[1], today.at(-2)]).toEqual([['Filtre: 2026-01-05 - 2026-01-05'], ['Ödenecek KDV (TL)', 0]])
})

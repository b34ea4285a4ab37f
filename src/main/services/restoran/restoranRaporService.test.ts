/*
 * Checks the restaurant report, the end of a day and the workbook against tabs that are paid,
 * voided, cancelled and given away in simulated time. One evening, served past midnight, is read
 * in three ways, and a shared set of totals holds the first two together. The other tests take up
 * the edges: the day to which money or a void belongs, odd bounds, ties, cancelled sales and deli
 * sales. The clock is moved before a step, because the step's records take their day from it.
 */
import fs from 'node:fs'
import { readXlsx } from 'hucre/xlsx'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { getDatabase } from '../../database/db'
import { setLanguage, t } from '../../i18n'
import { expectRefusal } from '../../testing/checks'
import { networkPrinter } from '../../testing/networkPrinter'
import { deposit, lines, menu, page, payments, tabs, tabWith, useRestaurant } from '../../testing/restaurant'
import { FRIDAY, SATURDAY, serveAnEvening } from '../../testing/restaurantEvening'
import { createProduct } from '../stok/stokService'
import { deliSaleNote } from './deliSales'
import { getGunSonu } from './gunSonuService'

const { reports, dayEnd, printing } = page.restoran
const on = (day: string) => ({ date_from: day, date_to: day })
const paid = (payment_type: string, total_kurus: number, sale_count = 1) => ({ payment_type, total_kurus, sale_count })
const at = (localTime: string) => void vi.setSystemTime(new Date(localTime))

useRestaurant()
// Istanbul is three hours ahead of UTC, so 21:00 there is stamped 18:00Z. Setting the zone makes
// days and hours come out the same on any machine. Only Date is faked, so real waits for files and
// sockets still end.
beforeEach(() => {
  vi.stubEnv('TZ', 'Europe/Istanbul')
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${FRIDAY}T12:00`) })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

describe('an evening', () => {
  // Runs after the outer beforeEach and leads the clock through the evening, which ends at 00:30
  // on Saturday.
  beforeEach(() => serveAnEvening(moment => vi.setSystemTime(moment)))

  // Three tabs brought 782.00, 850.00 and 370.00, in all 2,002.00, or 667.33 each. The first was
  // paid in two sales, 170.00 and 612.00, hence four sales. The tab of 370.00 has no guest count,
  // so the average per guest is 1,632.00 / 5 = 326.40.
  const TOTALS = {
    totalKurus: 2_002_00,
    tabCount: 3,
    saleCount: 4,
    averageTabKurus: 667_33,
    guestTotal: 5,
    guestMissingTabCount: 1,
    averagePerGuestKurus: 326_40,
    soldQuantityMilliunit: 11_000,
    complimentaryQuantityMilliunit: 3_000,
    complimentaryValueKurus: 45_00,
    discountTotalKurus: 68_00,
    voidedItemCount: 2,
    voidedItemQuantityMilliunit: 2_000,
    voidedItemValueKurus: 100_00,
    voidedItemWithReasonCount: 1,
    voidedItemWithoutReasonCount: 1,
    cancelledTabCount: 1,
    cancelledTabValueKurus: 340_00,
    cancelledTabWithReasonCount: 1,
    openDepositKurus: 50_00,
    openDepositTabCount: 1,
  }

  test('in the report', async () => {
    // Revenue and payments follow different days. The tab of 850.00 was settled after midnight and
    // still counts in Friday's revenue, at hour 0, but its last 550.00 came in on Saturday.
    // Friday's payments therefore make 2,002.00 - 550.00 = 1,452.00.
    expect(await reports.get(on(FRIDAY))).toMatchObject({
      ...TOTALS,
      guestTabCount: 2,
      daily: [{ date: FRIDAY, total_kurus: 2_002_00, quantity_milliunit: 11_000, tab_count: 3 }],
      topProducts: [
        { product_name: 'Şiş Kebap', quantity_milliunit: 5_000, total_kurus: 1_632_00 },
        { product_name: 'Çorba', quantity_milliunit: 4_000, total_kurus: 340_00 },
        { product_name: 'Çay', quantity_milliunit: 2_000, total_kurus: 30_00 },
      ],
      categories: [
        { category_name: 'Mutfak', quantity_milliunit: 9_000, total_kurus: 1_972_00 },
        { category_id: null, category_name: null, quantity_milliunit: 2_000, total_kurus: 30_00 },
      ],
      tables: [
        { table_no: '5', total_kurus: 850_00, tab_count: 1 },
        { table_no: '1', total_kurus: 782_00, tab_count: 1 },
        { table_no: '2', total_kurus: 370_00, tab_count: 1 },
      ],
      payments: [paid('card', 612_00), paid('cash', 470_00, 2), paid('cari', 370_00)],
      hours: [
        { hour: 0, total_kurus: 850_00, sale_count: 1 },
        { hour: 19, total_kurus: 170_00, sale_count: 1 },
        { hour: 20, total_kurus: 612_00, sale_count: 1 },
        { hour: 21, total_kurus: 370_00, sale_count: 1 },
      ],
      voidedItems: [
        { at: `${FRIDAY}T18:00:00.000Z`, table_no: '3', product_name: 'Çay', value_kurus: 15_00, reason: null },
        { at: `${FRIDAY}T16:10:00.000Z`, table_no: '1', product_name: 'Çorba', value_kurus: 85_00, reason: 'cold' },
      ],
      cancelledTabs: [{ table_no: '4', value_kurus: 340_00, reason: 'left' }],
      complimentaryByProduct: [
        { product_name: 'Çay', quantity_milliunit: 3_000, value_kurus: 45_00, notes: 'birthday' },
      ],
      discountedTabs: [{ table_no: '1', sale_date: FRIDAY, item_count: 1, discount_kurus: 68_00 }],
    })
    expect(await reports.get(on(SATURDAY))).toMatchObject({
      totalKurus: 0,
      tabCount: 0,
      openDepositKurus: 0,
      payments: [paid('card', 550_00)],
    })
  })

  test('at the end of the day and on its slip', async () => {
    // The end of the day lists its payment types in a fixed order and keeps those without a sale
    // as zeros, whereas the report leaves them out and puts the largest first.
    expect(await dayEnd.get(FRIDAY)).toMatchObject({
      ...TOTALS,
      grandTotalKurus: 2_002_00,
      payments: [
        paid('cash', 470_00, 2),
        paid('card', 612_00),
        ...['transfer', 'cek', 'other'].map(type => paid(type, 0, 0)),
        paid('cari', 370_00),
      ],
      cariBreakdown: [{ total_kurus: 370_00, sale_count: 1 }],
      discountedTabCount: 1,
      cancelledTabWithoutReasonCount: 0,
    })

    await expectRefusal(dayEnd.print(FRIDAY), 'restoran.print_err_not_configured')
    // Both printers are set up, so a slip that went to the kitchen would show as a job missing at
    // the desk.
    const [desk, kitchen] = [await networkPrinter(), await networkPrinter()]
    await printing.receiptPrinter.set({ ...desk.settings, width: 58 })
    await printing.kitchenPrinter.set(kitchen.settings)
    await dayEnd.print(FRIDAY)
    expect(desk.jobs.map(job => job.includes('Total revenue          $2,002.00\n'))).toEqual([true])
    // The customer's name is cut to 24 characters, which with a blank and the 7 of the amount fill
    // the 32 of 58 mm paper. The 50.00 on an open tab is named apart, as it is no revenue yet.
    expect(`\n${(await dayEnd.preview(FRIDAY)).text}`).toBe(`
        Velmo Accounting
--------------------------------
       END-OF-DAY REPORT
        Day: 06.03.2026
   Printed: 07.03.2026 00:30
--------------------------------
Closed tabs                    3
Total revenue          $2,002.00
Average tab              $667.33
Guests                         5
Average per guest        $326.40
--------------------------------
By payment type
Cash (2)                 $470.00
Card (1)                 $612.00
On account (1)           $370.00
Partial payments received on
open tabs (counted in revenue
when the tab closes): $50.00 (1
tabs)
--------------------------------
On account (customer)
Ayşe Yılmaz İnşaat ve Ta $370.00
--------------------------------
Comps (3)                 $45.00
Discounts (1)             $68.00
Cancelled tabs (1)       $340.00
Voided items (2)         $100.00
Voided items: with reason 1, no
reason 1

     Not a fiscal document`)
  })

  test('in the workbook, whose statistics need a tab', async () => {
    const sheetsOf = async (day: string) => {
      const { filePath } = await page.rapor.exportExcel('restoranReport', on(day))
      expect(filePath).toMatch(/restoran.restoran-raporu-2026-03-07-00-30-00/)
      const { sheets } = await readXlsx(fs.readFileSync(filePath))
      return sheets.map(sheet => sheet.rows.map(row => row.filter(cell => cell !== null && cell !== '').join('|')))
    }
    // The losses are measured against 2,002.00 + 68.00 + 45.00 = 2,115.00, of which the comps of
    // 45.00 are 2%. An hour is measured against the revenue: 612.00 of 2,002.00 is 31%.
    const [report, statistics] = await sheetsOf(FRIDAY)
    expect(report).toEqual(
      expect.arrayContaining([
        `Filter: ${FRIDAY} - ${FRIDAY}`,
        'Total Revenue ($)|2002',
        'Average Revenue per Guest ($)|326.4',
        'Date|Tabs|Qty|Revenue ($)',
        '3/6/2026|3|11|2002',
        'Uncategorized|2|30',
        expect.stringMatching(/^3\/6\/2026, 9:00:00\sPM\|3\|Çay\|1\|15\|—$/),
        '3/6/2026|1|1|68',
      ]),
    )
    // The payments' shares are of the 1,452.00 that came in, the losses' of the 2,115.00 before any discount.
    expect(statistics).toEqual(
      expect.arrayContaining([
        'Credit Card|612|42',
        '20:00 - 20:59|1|612|31',
        'Complimentary / waste value|3|45|2',
        'Voided items without reason|1|50',
      ]),
    )
    // Saturday has a payment but no tab, so its workbook has one sheet alone: the list of last
    // rows has a single entry.
    const saturday = await sheetsOf(SATURDAY)
    expect(saturday.map(rows => rows.at(-1))).toEqual(['Cancelled tabs with reason|0'])
  })
})

test('what remains after a deposit counts on its own day, whatever record it became', async () => {
  const { id: cari_account_id } = await page.cari.create({ name: 'Ali' })
  const withDeposit = async (table: string) => (await deposit((await tabWith(table, 1_000_00)).id, 300_00)).id
  const [first, second, byCheque, unlinked] = [
    await withDeposit('1'),
    await withDeposit('2'),
    await withDeposit('3'),
    await withDeposit('4'),
  ]
  // Past midnight each tab still owes 700.00 of its 1,000.00. The 300.00 stay with Friday, when
  // they were taken.
  at(`${SATURDAY}T00:30`)
  for (const id of [first, second]) await payments.closeTab(id, { payment_type: 'cari', cari_account_id })
  await payments.closeTab(byCheque, { payment_type: 'cek' })
  const { sale_id } = await payments.closeTab(unlinked, { payment_type: 'other' })
  // Breaks the link from the sale to its cash entry; its 700.00 must still be found on Saturday.
  getDatabase().prepare('UPDATE sales SET related_cash_transaction_id = NULL WHERE id = ?').run(sale_id)
  // No sale of these dates is asked for below, yet their money is.
  getDatabase().exec("UPDATE sales SET sale_date = '2020-01-01'")

  expect((await reports.get(on(FRIDAY))).payments).toEqual([paid('cash', 1_200_00, 4)])
  expect((await reports.get(on(SATURDAY))).payments).toEqual([
    paid('cari', 1_400_00, 2),
    paid('cek', 700_00),
    paid('other', 700_00),
  ])
  // The revenue follows the date of the sales, 4 x 1,000.00, while the payments keep the days on
  // which they were made.
  expect(await reports.get(on('2020-01-01'))).toMatchObject({ totalKurus: 4_000_00, payments: [] })
  expect((await dayEnd.get(FRIDAY)).cariBreakdown).toEqual([])
  expect((await dayEnd.get(SATURDAY)).cariBreakdown).toEqual([
    { cari_account_id, name: 'Ali', total_kurus: 1_400_00, sale_count: 2 },
  ])
})

test("a void belongs to its day by that day's clocks, and no bound raises an error", async () => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  const { id, items } = await tabWith('1', 10_00, 20_00)
  // In July Berlin is two hours ahead of UTC, so 00:30 on the 15th is 22:30Z on the 14th.
  at('2026-07-15T00:30')
  for (const item of items) await lines.remove(item.id)
  await tabs.discardEmpty(id)
  // Moved to the very first moment of the 15th, which has to lie inside that day. It is spelled
  // with a blank and no zone, and must compare like the other form.
  getDatabase().prepare("UPDATE open_tab_items SET deleted_at = '2026-07-14 22:00:00' WHERE id = ?").run(items[0]!.id)
  // By December's clocks, one hour ahead, the 15th of July would begin at 23:00Z and both voids
  // would fall on the 14th.
  at('2026-12-01T12:00')

  // "2026" and "soon" are no dates and are compared as text. The stamps sort after "2026" but
  // before "soon", hence 2 and 0.
  const ranges = [on('2026-07-14'), on('2026-07-15'), { date_to: '9999-12-31' }, { date_from: '2026' }, on('soon')]
  const counts = []
  for (const range of ranges) counts.push((await reports.get(range)).voidedItemCount)
  expect(counts).toEqual([0, 2, 2, 2, 0])
})

test('top products go by quantity, then revenue, then the first line; a cancelled sale counts nowhere', async () => {
  const { id: stock_product_id } = createProduct({ name: 'Cola', unit: 'adet' })
  const tab = await tabs.open({ table_no: '1' })
  const glass = await menu.items.create({ name: 'Glass', price_kurus: 10_00, stock_product_id })
  const can = await menu.items.create({ name: 'Can', price_kurus: 10_00, stock_product_id })
  const steak = await menu.items.create({ name: 'Steak', price_kurus: 90_00 })
  // The can is added before the glass, though the glass was created first: with equal quantity and
  // revenue the first line decides. Both draw on one stock product and still stay two rows.
  for (const item of [can, glass, steak]) await lines.add(tab.id, { menu_item_id: item.id, quantity_milliunit: 1000 })
  const { sale_id } = await payments.closeTab(tab.id)

  const names = async (limit: number) => (await reports.get({ limit })).topProducts.map(row => row.product_name)
  // A limit of 0 cuts nothing, and a fraction is rounded down.
  expect(await names(0)).toEqual(['Steak', 'Can', 'Glass'])
  expect(await names(2.7)).toEqual(['Steak', 'Can'])
  await page.satis.cancel(sale_id!)
  expect(await reports.get({})).toMatchObject({ totalKurus: 0, averageTabKurus: 0, topProducts: [], payments: [] })
})

test("the deli's live sales of either language stand beside the tabs' revenue", async () => {
  const cheese = await menu.items.create({ name: 'Cheese', price_kurus: 0 })
  const sell = (description: string, unit_price_kurus: number) =>
    page.satis.create({
      sale_date: FRIDAY,
      payment_type: 'card',
      description,
      items: [{ product_id: cheese.product_id, quantity_milliunit: 1000, unit_price_kurus }],
    })
  await payments.closeTab((await tabWith('1', 500_00)).id)
  // A deli sale is known by its note, in whichever of the two languages it was sold: 100.00 and
  // 20.00 count. The 3.00, whose note goes on with more words, and the cancelled 4.00 don't, so
  // the deli has 120.00 from two sales.
  setLanguage('tr')
  await sell(deliSaleNote(), 100_00)
  setLanguage('en')
  await sell(deliSaleNote(), 20_00)
  await sell(`${deliSaleNote()} of Monday`, 3_00)
  await page.satis.cancel((await sell(deliSaleNote(), 4_00)).id)

  const { text } = await dayEnd.preview(FRIDAY)
  expect(text.replace(/ +/g, ' ')).toContain('Tab revenue $500.00\nDeli revenue (2) $120.00\nGrand total $620.00\n')
  expect(text.replace(/ +/g, ' ')).toContain('Deli (by payment type)\nCard (2) $120.00\n')
  expect((await dayEnd.preview(SATURDAY)).text).toContain('By payment type\nNo closed tabs on this date\n')
})

// 2025 has no 29 February and no year a month 13; a missing zero or a time behind the date is
// refused as well. getGunSonu is called directly and throws at once, so there is no promise to
// wait for.
test.each(['2025-02-29', '2026-13-01', '2026-3-6', '2026-03-06T10:00'])('%s has no end of day', date => {
  expect(() => getGunSonu(date)).toThrow(t('restoran.gunsonu_err_date'))
})

/*
 * Proves that files of versions 5 and 20 can be opened and that every trade goes on working in
 * them. The first test starts from a small old shop written straight into the tables and enters
 * the whole firm on top of it. The second enters the firm in today's form, ages the file by
 * removing tables, indexes and columns, and expects the rows back after reopening. Both then
 * change old records through the page and have the books audited. The database must be closed
 * before its file is replaced or aged.
 */
import type Database from 'better-sqlite3'
import { afterEach, expect, it, vi } from 'vitest'
import { closeDatabase } from '../../database/db'
import { ageDatabase, createVersion5File, insert } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { auditBooks } from '../books'
import { page } from '../page'
import { businessRows } from './businessRows'
import { day, month } from './calendar'
import { enterFirm, type Firm } from './firm'

const OLD_DAY = '2021-03-04'

useTestDatabase()
afterEach(() => vi.useRealTimers())

// The firm's dates count from today, so the ends of the calendar are tried here too.
it.each(['2026-01-01', '2028-02-29'])('runs every trade on a file of version 5, on %s', async today => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${today}T12:00`) })
  closeDatabase()
  createVersion5File(enterOldShop)
  // The ids follow from the order of the inserts in enterOldShop: the first customer, the first
  // product and the two sales.
  const [hasan, soap, cashSale, saleOnAccount] = [1, 1, 1, 2]
  // Hasan owes 30,00 less the 10,00 he paid. The till holds 20,00 from the cash sale and those
  // 10,00. Of ten bars five are left.
  expect(await page.cari.listOpenItems(hasan, 'receivable')).toMatchObject([{ remaining_kurus: 20_00 }])
  expect(await page.kasa.balance()).toMatchObject({ balanceKurus: 30_00 })
  expect(await page.stok.stock(soap)).toBe(5_000)

  const firm = await enterFirm()
  // The garden tab comes to 630,00: two soups for 240,00, meatballs for 380,00 and this bar of
  // soap for 10,00.
  await page.restoran.lines.add(firm.restaurant.garden.id, { product_id: soap, quantity_milliunit: 1_000 })
  await page.restoran.payments.closeTab(firm.restaurant.garden.id, { payment_type: 'cari', cari_account_id: hasan })
  await page.turizm.participants.create({
    tour_id: firm.travelDesk.tour.id,
    full_name: 'Hasan',
    price_kurus: 100_00,
    cari_account_id: hasan,
  })
  expect(await page.cari.balance(hasan)).toMatchObject({ netKurus: 20_00 + 630_00 + 100_00 })
  await checkFirm(firm)

  // Read afresh, because entering the firm has moved cash since the first check.
  const { balanceKurus } = await page.kasa.balance()
  await page.satis.cancel(cashSale)
  await page.satis.cancel(saleOnAccount)
  expect(await page.kasa.balance()).toMatchObject({ balanceKurus: balanceKurus - 20_00 })
  // Cancelling the sale takes away 30,00 of debt but not his payment of 10,00, so the old shop now
  // owes him that much.
  expect(await page.cari.balance(hasan)).toMatchObject({ netKurus: -10_00 + 630_00 + 100_00 })
  // Five bars less the one on the garden tab, plus the two and three that come back.
  expect(await page.stok.stock(soap)).toBe(9_000)
  await checkFirm(firm)
})

it('goes on with every trade of a file of version 20', async () => {
  // The 31st is a day that the month before doesn't have.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-31T12:00') })
  const firm = await enterFirm()
  const { ayse, flats, restaurant, shop, travelDesk } = firm
  // The one that Kemal gave for the honey in runShop. Once it has bounced, the column
  // bounce_cari_transaction_id, which is dropped below, must come back with the same content.
  const [cheque] = await page.cek.list({ check_type: 'received' })
  await page.cek.updateStatus(cheque!.id, 'bounced')
  const before = businessRows()
  closeDatabase()
  ageDatabase('20', takeAwayWhatCameAfter20)

  // The answer doesn't matter. The request makes the program open the aged file, while
  // businessRows reads through a connection of its own.
  await page.app.getSchemaVersion()
  // The costing tables were dropped with their rows, so they can only come back empty.
  expect(businessRows()).toEqual({ ...before, ...Object.fromEntries(COSTING_TABLES.map(table => [table, []])) })

  const { emlak, restoran, turizm } = page
  await page.satis.cancel(shop.aysesSale.id)
  await restoran.payments.closeTab(restaurant.party.id, { payment_type: 'card' })
  // 10,000 thousandths of a millilitre are 10 ml, a hundredth of a litre at 300,00, hence 3,00.
  const oil = await restoran.maliyet.ingredients.create({ name: 'Yağ', unit: 'lt', price_kurus: 300_00 })
  const lines = [{ ingredient_id: oil.id, quantity_milli: 10_000, unit: 'ml' as const }]
  expect(await restoran.maliyet.recipes.save({ name: 'Salata', lines })).toMatchObject({ cost_kurus: 3_00 })
  await turizm.visa.confirmPayment(travelDesk.aysesVisa.id, { amount_kurus: 1_200_00, transaction_date: day(0) })
  await emlak.rents.recordPayment(flats.aysesFlat.id, { rent_period: month(-1) })
  // From 10.070,00 go the cancelled sale of 990,00, the visa of 1.200,00 and the remaining rent of
  // 4.000,00, which leaves 3.880,00.
  expect(await page.cari.balance(ayse.id)).toMatchObject({ netKurus: 880_00 + 3_000_00 })
  await checkFirm(firm)
})

/**
 * Names both what is dropped and what is expected back empty.
 */
const COSTING_TABLES = [
  'cost_product_lines',
  'cost_products',
  'cost_expenses',
  'cost_ingredient_prices',
  'cost_ingredients',
]

function takeAwayWhatCameAfter20(db: Database.Database): void {
  for (const table of COSTING_TABLES) db.exec(`DROP TABLE ${table}`)
  // Indexes that SQLite made itself for a key or a unique column have no sql and can't be dropped.
  // The others go before the columns, since SQLite refuses to drop a column that an index uses.
  const indexes = db.prepare("SELECT name FROM sqlite_master WHERE type = 'index' AND sql IS NOT NULL").pluck().all()
  for (const index of indexes) db.exec(`DROP INDEX ${index}`)
  const laterColumns = {
    checks: ['bounce_cari_transaction_id'],
    open_tab_items: [
      'cancel_request_status',
      'cancel_request_reason',
      'cancel_request_by',
      'cancel_requested_at',
      'cancel_resolved_at',
    ],
  }
  for (const [table, columns] of Object.entries(laterColumns)) {
    for (const column of columns) db.exec(`ALTER TABLE ${table} DROP COLUMN ${column}`)
  }
  db.exec("DELETE FROM app_settings WHERE key = 'opening_settlement_backfill_v24'")
}

/** Of ten bars of soap at 10,00, two were sold for cash and three on account to Hasan, who has paid for one. */
function enterOldShop(db: Database.Database): void {
  const cari_account_id = insert(db, 'cari_accounts', { account_type: 'customer', name: 'Hasan' })
  const product_id = insert(db, 'products', { name: 'Sabun', sale_price_kurus: 10_00 })
  const move = (movement_type: string, bars: number) =>
    insert(db, 'stock_movements', {
      product_id,
      movement_type,
      quantity_milliunit: bars * 1000,
      unit: 'adet',
      movement_date: OLD_DAY,
    })
  // Serves cash and customer accounts alike, as both tables have these three columns.
  const post = (table: string, transaction_type: string, amount_kurus: number, more: object) =>
    insert(db, table, { transaction_type, amount_kurus, transaction_date: OLD_DAY, ...more })
  // The stock movement is inserted while the sale line is being put together, so its id is there
  // to be linked. Two bars give 20,00 and 2,000 thousandths.
  const sell = (sale_no: string, bars: number, paid: object) => {
    const kurus = bars * 10_00
    const sale_id = insert(db, 'sales', {
      sale_no,
      sale_date: OLD_DAY,
      subtotal_kurus: kurus,
      total_kurus: kurus,
      ...paid,
    })
    insert(db, 'sale_items', {
      sale_id,
      product_id,
      quantity_milliunit: bars * 1000,
      unit: 'adet',
      unit_price_kurus: 10_00,
      line_total_kurus: kurus,
      related_stock_movement_id: move('out', bars),
    })
  }

  move('opening', 10)
  // Money and debt are booked ahead of their sale, because the sale carries their id.
  const cash = post('cash_transactions', 'income', 20_00, { payment_type: 'Nakit', category: 'Satış' })
  sell('SAT-000001', 2, { payment_type: 'Nakit', related_cash_transaction_id: cash })
  const debt = post('cari_transactions', 'debt', 30_00, { cari_account_id })
  sell('SAT-000002', 3, { payment_type: 'Cari', cari_account_id, related_cari_transaction_id: debt })
  // One payment stands in two tables, linked by id; leave out either and account and till no
  // longer agree.
  const collection = post('cari_transactions', 'collection', 10_00, { cari_account_id })
  post('cash_transactions', 'income', 10_00, {
    payment_type: 'Nakit',
    category: 'Tahsilat',
    related_cari_account_id: cari_account_id,
    related_cari_transaction_id: collection,
  })
}

/** The rules know a movement that was typed by hand only from the random books, so Kemal's instalments go first. */
async function checkFirm({ kemal }: Firm): Promise<void> {
  // Only active ones, so a second call in the same test finds no instalment left to cancel.
  for (const { id, description } of await page.cari.listTransactions(kemal.id, { status: 'active' })) {
    if (description === 'Taksit') await page.cari.cancelTransaction(id)
  }
  await auditBooks()
}

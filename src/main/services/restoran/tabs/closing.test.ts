import { afterEach, describe, expect, test, vi } from 'vitest'
import { getDatabase } from '../../../database/db'
import { expectRefusal, rows } from '../../../testing/checks'
import {
  deposit,
  discounts,
  lines,
  menu,
  page,
  payments,
  payUnits,
  tabs,
  tabWith,
  useRestaurant,
} from '../../../testing/restaurant'
import { withDiskFullAfter } from '../../../wholeBooks/disk'
import { isAccepted } from '../../../wholeBooks/page'
import { resetAllData } from '../../backup/backupService'
import { createCashAccount, deactivateCashAccount } from '../../kasa/cashAccountService'
import { requestItemCancel } from '../masaService'

useRestaurant()
// One test below moves the clock; resetting it here works even if that test fails halfway.
afterEach(() => vi.useRealTimers())

const sales = () => rows('SELECT payment_type, total_kurus, cari_account_id FROM sales')
/**
 * Cancelled rows are left out, so an empty result means that no money stands, not that none was
 * ever booked.
 */
const cashBook = () => rows('SELECT payment_type, amount_kurus FROM cash_transactions WHERE NOT is_cancelled')
const debts = () => rows("SELECT amount_kurus FROM cari_transactions WHERE transaction_type = 'debt'").flat()
const newCustomer = async () => (await page.cari.create({ name: 'Ayşe', account_type: 'customer' })).id
const newCola = async (card = {}) => (await page.stok.products.create({ name: 'Cola', unit: 'adet', ...card })).id

describe('closing a tab of 100.00', () => {
  // The sale carries the full 100.00 in each case, while cash and owed hold just the part that the
  // deposits left: 30.00 paid and the rest on account gives a debt of 70.00. In the last case the
  // deposits cover everything, so the requested account is not used: the sale has no customer and
  // takes card, the first of the two largest deposits.
  test.each([
    { taken: [], type: undefined, sale: ['cash', 100_00, 1], cash: [['cash', 100_00]], owed: [] },
    { taken: [], type: 'cari', sale: ['cari', 100_00, 1], cash: [], owed: [100_00] },
    { taken: [['cash', 30_00]], type: 'card', sale: ['card', 100_00, 1], cash: [['card', 70_00]], owed: [] },
    { taken: [['cash', 30_00]], type: 'cari', sale: ['cari', 100_00, 1], cash: [], owed: [70_00] },
    {
      taken: [
        ['cash', 20_00],
        ['card', 40_00],
        ['transfer', 40_00],
      ],
      type: 'cari',
      sale: ['card', 100_00, null],
      cash: [],
      owed: [],
    },
  ] as const)('as $type after the deposits $taken', async ({ taken, type, sale, cash, owed }) => {
    const cari_account_id = await newCustomer()
    const tab = await tabWith('1', 60_00, 40_00)
    for (const [payment_type, kurus] of taken) await deposit(tab.id, kurus, { payment_type })

    const closed = await payments.closeTab(tab.id, { payment_type: type, cari_account_id })

    // The deposits must appear in the cash book once, as they were booked when taken, followed by
    // the rest if it was paid in money.
    expect([sales(), cashBook(), debts()]).toEqual([[sale], [...taken, ...cash], owed])
    expect(closed).toMatchObject({ status: 'closed', sale_id: 1, paid_kurus: 100_00, remaining_kurus: 0 })
    expect(closed.payments.map(payment => payment.sale_id)).toEqual(taken.map(() => 1))
    await expectRefusal(payments.closeTab(tab.id), 'restoran.err_tab_not_open')
  })

  test('past midnight, the sale falls on the day of the first standing deposit and the rest on today', async () => {
    // Months count from 0, so this is 6 March. The deposit of that evening is cancelled and must
    // not date the sale; the first one that stands is from 7 March at 23:50.
    vi.setSystemTime(new Date(2026, 2, 6, 22))
    const tab = await tabWith('Table 7', { price_kurus: 100_00, stock_product_id: await newCola() })
    await payments.cancelDeposit((await deposit(tab.id, 10_00)).payment_id)
    vi.setSystemTime(new Date(2026, 2, 7, 23, 50))
    await deposit(tab.id, 45_00)
    vi.setSystemTime(new Date(2026, 2, 8, 0, 20))
    await deposit(tab.id, 5_00)
    // The sale_date given here has no effect on the expected day, which stays 7 March. The rest is
    // 100.00 - 45.00 - 5.00 = 50.00, booked on the 8th.
    await payments.closeTab(tab.id, { payment_type: 'card', sale_date: '2026-03-08' })

    // The two tables are read without a join condition, so a single result row also shows that
    // there is exactly one sale and one stock movement.
    expect(rows('SELECT sale_date, movement_date FROM sales, stock_movements')).toEqual([['2026-03-07', '2026-03-07']])
    expect(
      rows(
        'SELECT transaction_date, amount_kurus, category, description FROM cash_transactions WHERE NOT is_cancelled',
      ),
    ).toEqual([
      ['2026-03-07', 45_00, 'sale', 'Table 7 (partial payment)'],
      ['2026-03-08', 5_00, 'sale', 'Table 7 (partial payment)'],
      ['2026-03-08', 50_00, 'sale', 'Table 7'],
    ])
  })

  test('is refused, and books nothing, when the screen or its choices are out of date', async () => {
    const tab = await tabWith('1', 100_00)
    const closedTill = createCashAccount({ name: 'Old till' }).id
    deactivateCashAccount(closedTill)
    // An expected amount of 0 is a real amount and not a missing one, so it is refused against
    // 100.00 just like 90.00. An account id given as text is refused too, and a sale on account
    // needs a customer.
    for (const [options, key] of [
      [{ expected_remaining_kurus: 90_00 }, 'restoran.stale_amount_error'],
      [{ expected_remaining_kurus: 0 }, 'restoran.stale_amount_error'],
      [{ cash_account_id: closedTill }, 'restoran.err_sale_cash_account_invalid'],
      [{ cash_account_id: '1' }, 'restoran.err_sale_cash_account_invalid'],
      [{ payment_type: 'cari' }, 'errCore.satis_cari_required'],
    ] as const) {
      await expectRefusal(payments.closeTab(tab.id, options as object), key)
    }
    await expectRefusal(payments.closeTab((await tabWith('2')).id), 'restoran.err_tab_empty')
  })

  test('takes no lines and no prepaid part from the page', async () => {
    const tab = await tabWith('1', 100_00)
    // The cast gets these fields past the compiler. If the prepaid part counted, only 1.00 would
    // reach the cash book; if the date did, the row would fall outside the query.
    await payments.closeTab(tab.id, { items: [], prepaid_kurus: 99_00, settle_date: '2000-01-01' } as object)
    expect(rows("SELECT amount_kurus FROM cash_transactions WHERE transaction_date > '2001'")).toEqual([[100_00]])
  })

  test('leaves no sale, whichever of its writes fails', async () => {
    const tab = await tabWith('1', 60_00, { price_kurus: 40_00, stock_product_id: await newCola() })
    await deposit(tab.id, 30_00)
    let writes = 0
    // The limit grows by one each round. While the closing fails, no sale may exist and 70.00 must
    // still be due; the loop ends with the first limit under which the closing goes through.
    while (await withDiskFullAfter(writes++, () => isAccepted(() => payments.closeTab(tab.id)))) {
      expect([sales(), (await tabs.get(tab.id))!.remaining_kurus]).toEqual([[], 70_00])
    }
    // At least eight rounds must have failed before the one that succeeded, otherwise the loop
    // would have proved little.
    expect(writes).toBeGreaterThan(8)
    // The failed attempts left no money behind: the deposit and the rest each stand once.
    expect(cashBook().flat()).toEqual(['cash', 30_00, 'cash', 70_00])
  })

  test("waits for the answer to a waiter's cancel request", async () => {
    const tab = await tabWith('1', 60_00, 40_00)
    await lines.sendToKitchen(tab.id)
    requestItemCancel(2, 'Cold')
    await expectRefusal(payUnits(tab.id, 2, 1), 'restoran.err_close_cancel_request_pending')
    await deposit(tab.id, 60_00)
    await expectRefusal(payments.closeTab(tab.id), 'restoran.err_close_cancel_request_pending')
    // Deposits of 60.00 would still fit if the 40.00 line were cancelled. One kurus more would
    // exceed the 60.00 that remained, and the refusal then has a key of its own.
    await deposit(tab.id, 1)
    await expectRefusal(payments.closeTab(tab.id), 'restoran.err_close_cancel_request_pending_deposit')
  })
})

test('a tab on the house sells for 0, takes its goods out and warns of what was not there', async () => {
  // Stock is counted in thousandths, so this is 2 units. The two drink lines ask for 2 + 1 = 3,
  // which gives one warning for the product and a stock of -1 unit, not a refusal.
  const cola = await newCola({ opening_stock_milliunit: 2_000 })
  const drinks = { price_kurus: 40_00, stock_product_id: cola }
  const tab = await tabWith('1', { ...drinks, units: 2 }, 85_00, drinks)
  await discounts.compTab(tab.id)

  expect((await payments.closeTab(tab.id)).stock_warnings).toEqual([
    {
      product_id: cola,
      product_name: 'Cola',
      requested_milliunit: 3_000,
      available_milliunit: 2_000,
      resulting_milliunit: -1_000,
    },
  ])
  // A sale of 0 is still recorded, but it leaves no row in the cash book.
  expect([sales(), cashBook(), await page.stok.stock(cola)]).toEqual([[['cash', 0, null]], [], -1_000])
  expect(rows('SELECT is_comp FROM sale_items').flat()).toEqual([1, 1, 1])
})

describe('paying chosen lines', () => {
  test('a part becomes a paid line that keeps its share of the discount and its place in the kitchen', async () => {
    // Three units cost 30.00 with 1.00 off. One unit takes a third of the discount, rounded to
    // 0.33, and pays 9.67; the other two keep 0.67 and owe 19.33, so the parts add up to 29.00
    // again.
    const tab = await tabWith('1', { price_kurus: 10_00, units: 3 })
    await discounts.setOnLine(1, { type: 'amount', value: 1_00, note: 'Regular' })
    const { sent_at } = await lines.sendToKitchen(tab.id)
    getDatabase().exec("UPDATE open_tab_items SET kitchen_status = 'ready'")
    // 10.00 is the price before the discount, so it doesn't match the 9.67 due.
    await expectRefusal(payUnits(tab.id, 1, 1, { expected_selected_kurus: 10_00 }), 'restoran.stale_amount_error')

    const paid = await payUnits(tab.id, 1, 1, { expected_selected_kurus: 9_67 })

    const same = { sent_at, kitchen_status: 'ready', discount_type: 'amount', discount_note: 'Regular' }
    expect(paid).toMatchObject({ status: 'open', sale_id: null, items_paid_kurus: 9_67, remaining_kurus: 19_33 })
    expect(paid.items).toMatchObject([
      { ...same, quantity_milliunit: 2_000, discount_value: 67, discount_kurus: 67, paid_sale_id: null },
      { ...same, quantity_milliunit: 1_000, discount_value: 33, discount_kurus: 33, paid_sale_id: 1 },
    ])

    // The same line is named twice with one unit each, which together takes the two units left.
    // Nothing remains unpaid, so this payment also closes the tab.
    const one = { item_id: 1, quantity_milliunit: 1_000 }
    expect(await payments.payItems(tab.id, [one, one])).toMatchObject({ status: 'closed', sale_id: 2 })
    expect(cashBook().flat()).toEqual(['cash', 9_67, 'cash', 19_33])
  })

  test('refuses what is not there to pay, and every selection once a deposit stands', async () => {
    const tab = await tabWith('1', 85_00, 40_00)
    await tabWith('2', 10_00)
    await payUnits(tab.id, 1, 1)
    await expectRefusal(payUnits(tab.id, 1, 1), 'restoran.err_split_item_invalid')
    await expectRefusal(payUnits(tab.id, 3, 1), 'restoran.err_split_item_invalid')
    await expectRefusal(payUnits(tab.id, 2, 0), 'restoran.err_quantity_invalid')
    await expectRefusal(payUnits(tab.id, 2, 2), 'restoran.err_split_qty_exceeds')
    await expectRefusal(lines.remove(1), 'restoran.err_item_paid')
    await deposit(tab.id, 1_00)
    await expectRefusal(payUnits(tab.id, 2, 1), 'restoran.err_split_has_deposits')
  })

  test('a tab whose last unpaid line was removed closes without another sale', async () => {
    const tab = await tabWith('1', 85_00, 60_00, 40_00)
    await payUnits(tab.id, 2, 1)
    await payUnits(tab.id, 1, 1)
    await lines.remove(3)
    await expectRefusal(payments.closeTab(tab.id, { expected_remaining_kurus: 40_00 }), 'restoran.stale_amount_error')

    const closed = await payments.closeTab(tab.id, { expected_remaining_kurus: 0 })

    expect(closed).toMatchObject({ status: 'closed', sale_id: 2, stock_warnings: [] })
    expect([sales().length, await tabs.list()]).toEqual([2, []])
  })
})

describe('the VAT of a tab', () => {
  async function tabWithRates() {
    await page.app.vat.setEnabled(true)
    await page.app.vat.setDefaultRate(10)
    const stock_product_id = await newCola({ vat_rate: 20 })
    const price_kurus = 120_00
    // The first line has its own rate. The second has a rate of 0, which counts as a rate and must
    // not give way to the product's 20. The third takes the product's rate, the fourth the default
    // of 10.
    const own = [
      { price_kurus, vat_rate: 8.125 },
      { price_kurus, vat_rate: 0, stock_product_id },
    ]
    return tabWith('1', ...own, { price_kurus, stock_product_id }, price_kurus)
  }
  const vatOf = async (tabId: number) => {
    const { items, vat_total_kurus } = (await tabs.get(tabId))!
    return [items.map(item => item.vat_kurus), vat_total_kurus]
  }

  test("comes from the item's rate, else the product's, else the default, and is booked as shown", async () => {
    const tab = await tabWithRates()
    // The prices contain the VAT: 120.00 at 20 percent holds 120 × 20 / 120 = 20.00, at 10 percent
    // 120 × 10 / 110 = 10.91, and at 8.125 percent 9.02.
    expect(await vatOf(tab.id)).toEqual([[9_02, 0, 20_00, 10_91], 39_93])
    await payments.closeTab(tab.id)
    expect(rows('SELECT vat_rate, vat_amount_kurus FROM sale_items').flat()).toEqual([
      8.125, 9_02, 0, 0, 20, 20_00, 10, 10_91,
    ])
    expect(await page.satis.get(1)).toMatchObject({ total_kurus: 480_00, vat_total_kurus: 39_93, from_tab: 1 })
  })

  test('stays on paid lines as their sale stored it, unless that sale added it on top', async () => {
    const tab = await tabWithRates()
    // The two lines differ in nothing but their rate.
    await payments.payItems(
      tab.id,
      [2, 3].map(item_id => ({ item_id, quantity_milliunit: 1_000 })),
    )
    await page.app.vat.setEnabled(false)
    expect(await vatOf(tab.id)).toEqual([[0, 0, 20_00, 0], 20_00])

    await page.app.vat.setEnabled(true)
    // Raising the total by its VAT makes the stored sale look like one that put the tax on top of
    // the prices. The whole tab is then expected at 0, the unpaid lines included, although VAT is
    // on again.
    getDatabase().exec('UPDATE sales SET total_kurus = total_kurus + vat_total_kurus')
    expect(await vatOf(tab.id)).toEqual([[0, 0, 0, 0], 0])
  })
})

describe('the other areas', () => {
  test("the cash book leaves a deposit alone, and a sale that absorbed one can't be cancelled", async () => {
    const tab = await tabWith('Garden', 100_00)
    // The deposit has its own row in the cash book. Cancelling it there would leave the tab
    // counting money that the book no longer has, so it is refused both before and after closing.
    const cashRowId = (await deposit(tab.id, 30_00)).payments[0]!.cash_transaction_id!
    await expectRefusal(page.kasa.cancel(cashRowId), 'errCore.kasa_tab_payment_sourced', { table: 'Garden' })
    await payments.closeTab(tab.id)
    await expectRefusal(page.kasa.cancel(cashRowId), 'errCore.kasa_tab_payment_sourced', { table: 'Garden' })
    await expectRefusal(page.satis.cancel(1), 'errCore.satis_cancel_has_tab_payments')
  })

  test('a cancelled sale gives its lines back to an open tab, and leaves a closed one closed', async () => {
    const tab = await tabWith('1', 85_00, 40_00)
    // The tab is still open here, so the 85.00 line becomes unpaid again and 85.00 + 40.00 is due.
    // The second sale is cancelled after closing, and the tab stays closed with nothing due.
    await page.satis.cancel((await payUnits(tab.id, 1, 1)).payment_sale_id)
    expect(await tabs.get(tab.id)).toMatchObject({ remaining_kurus: 125_00 })
    await page.satis.cancel((await payments.closeTab(tab.id)).sale_id!)
    expect(await tabs.get(tab.id)).toMatchObject({ status: 'closed', remaining_kurus: 0 })
    expect(cashBook()).toEqual([])
  })

  test('a product stays while an open tab or the menu stands on it', async () => {
    const cola = await newCola()
    const tab = await tabWith('1', { price_kurus: 40_00, stock_product_id: cola })
    // The open tab is reported before the menu. Cancelling the tab removes the first obstacle and
    // deleting the menu item the second; only then can the product go.
    await expectRefusal(page.stok.products.delete(cola), 'errCore.stok_product_in_open_tab')
    await expectRefusal(page.stok.products.update(cola, { unit: 'kg' }), 'errCore.stok_unit_locked')
    await tabs.cancel(tab.id)
    await expectRefusal(page.stok.products.delete(cola), 'errCore.stok_product_in_menu')
    await menu.items.delete(1)
    await page.stok.products.delete(cola)
    // The cancelled tab still shows its line by name, although both the menu item and the product
    // are deleted.
    expect((await tabs.get(tab.id))!.items).toMatchObject([{ product_name: 'Dish' }])
  })

  test('a reset empties the restaurant, which then starts anew', async () => {
    await page.restoran.tables.import(['Garden'])
    await deposit((await tabWith('Garden', 100_00)).id, 30_00)
    await payments.closeTab(1)
    // The reset meets both a closed tab and an open one with a deposit.
    await deposit((await tabWith('Garden', 50_00)).id, 10_00)

    await resetAllData()

    expect([await tabs.list(), await menu.items.list({}), rows('SELECT * FROM open_tab_payments')]).toEqual([
      [],
      [],
      [],
    ])
    // Import fills a list only if it has never held a table, so twelve tables show that the row
    // for Garden is really gone.
    expect((await page.restoran.tables.import([])).tables).toHaveLength(12)
  })
})

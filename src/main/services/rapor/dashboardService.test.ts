/*
 * Fills a test database mostly through the cari, kasa and stok services and then compares what the
 * dashboard functions return with exact figures. The calendar stands still at 2 March 2025, since
 * the sums of today, the trend and the overdue debts depend on the current day. Two small helpers
 * enter debts and cash entries and return their ids, which the cases need for cancelling or
 * changing a row. Amounts are in kurus, written so that 100_00 is one hundred lira, and stock is
 * in thousandths of a unit.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { statement } from '../../database/db'
import { useTestDatabase } from '../../testing/testDatabase'
import { cancelCariTransaction, createCariAccount, createCariTransaction, updateCariAccount } from '../cari/cariService'
import { cancelCashTransaction, createCashTransaction } from '../kasa/cashTransactionService'
import { createProduct, createStockMovement, updateProduct } from '../stok/stokService'
import {
  getCriticalStockAlerts,
  getDashboardSummary,
  getDashboardTrend,
  getOverdueCariAlerts,
} from './dashboardService'

useTestDatabase()
beforeEach(() => {
  // Months count from zero here, so this is noon on 2 March. A week that ends so early in the
  // month has to reach back into February. Timers other than Date keep running as usual.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2025, 2, 2, 12) })
})
afterEach(() => {
  vi.useRealTimers()
})

const TODAY = '2025-03-02'

/**
 * The debt is dated a month before today, so that it sorts behind whatever is entered without a
 * date.
 */
function debt(cariAccountId: number, kurus: number, dueDate: string | null = null): number {
  return createCariTransaction({
    cari_account_id: cariAccountId,
    transaction_type: 'debt',
    amount_kurus: kurus,
    transaction_date: '2025-02-01',
    due_date: dueDate,
  }).id
}

function cash(type: 'income' | 'expense', kurus: number, date = TODAY): number {
  return createCashTransaction({ transaction_type: type, amount_kurus: kurus, transaction_date: date })!.id
}

it('has nothing to tell about new books', () => {
  expect(getDashboardSummary()).toEqual({
    totalReceivableKurus: 0,
    totalPayableKurus: 0,
    cashBalanceKurus: 0,
    todayIncomeKurus: 0,
    todayExpenseKurus: 0,
    recentCariTransactions: [],
    recentCashTransactions: [],
    cariStatus: { debtCount: 0, creditCount: 0, noneCount: 0, total: 0 },
    stockStatus: { normalCount: 0, criticalCount: 0, total: 0 },
  })
})

it('adds up what the accounts owe and are owed; a passive one counts while it has a balance', () => {
  const account = (name: string, card = {}) => createCariAccount({ name, ...card }).id
  const customer = account('Customer')
  debt(customer, 100_00)
  createCariTransaction({ cari_account_id: customer, transaction_type: 'collection', amount_kurus: 30_00 })
  cancelCariTransaction(debt(customer, 500_00))
  account('Supplier', { opening_balance_kurus: 250_00, opening_balance_type: 'credit' })
  account('Even')
  const passiveDebtor = account('Passive debtor')
  debt(passiveDebtor, 5_00)
  // Both accounts become passive, but just the one without a balance drops out, which leaves a
  // total of 4 from five accounts.
  for (const id of [passiveDebtor, account('Passive and even')]) updateCariAccount(id, { is_active: false })

  const summary = getDashboardSummary()
  // The customer owes 100_00 - 30_00 = 70_00, as the cancelled 500_00 does not count, and the
  // passive debtor adds 5_00.
  expect(summary).toMatchObject({
    totalReceivableKurus: 75_00,
    totalPayableKurus: 250_00,
    cariStatus: { debtCount: 2, creditCount: 1, noneCount: 1, total: 4 },
  })
  // An opening balance is listed as a movement too. It and the collection, entered without a date,
  // precede the two debts of 1 February; within one date the higher id leads.
  expect(summary.recentCariTransactions.map(row => [row.cari_account_name, row.amount_kurus])).toEqual([
    ['Supplier', 250_00],
    ['Customer', 30_00],
    ['Passive debtor', 5_00],
    ['Customer', 100_00],
  ])
})

it("tells today's money from all money and lists the newest five entries", () => {
  statement('UPDATE cash_accounts SET opening_balance_kurus = 1000 WHERE is_default = 1').run()
  for (const kurus of [1_00, 2_00, 3_00]) cash('income', kurus, '2025-03-01')
  cash('expense', 50, '2025-02-01')
  cash('income', 7_00)
  cash('expense', 4_00)
  // Cancelled at once, this amount may appear neither in the balance, nor in today's income, nor
  // in the list.
  cancelCashTransaction(cash('income', 900_00))

  const summary = getDashboardSummary()
  expect(summary).toMatchObject({
    cashBalanceKurus: 10_00 + 6_00 - 50 + 7_00 - 4_00,
    todayIncomeKurus: 7_00,
    todayExpenseKurus: 4_00,
  })
  // The date goes before the order of entry: the 50 kurus of 1 February were entered after the
  // three incomes of 1 March, yet are the sixth and fall off the list.
  expect(summary.recentCashTransactions.map(row => row.amount_kurus)).toEqual([4_00, 7_00, 3_00, 2_00, 1_00])
})

it('counts a product as critical at its threshold and below; the newest comes first', () => {
  const product = (name: string, stock: number, critical?: number) =>
    createProduct({ name, unit: 'kg', opening_stock_milliunit: stock, critical_stock_milliunit: critical }).id
  product('Enough', 5_001, 5_000)
  product('At its threshold', 5_000, 5_000)
  // Without a threshold it counts as 0, and a stock of 0 is at that threshold, so the product is
  // critical.
  product('Never stocked', 0)
  createStockMovement({
    product_id: product('Sold out', 2_000),
    movement_type: 'out',
    quantity_milliunit: 2_000,
    movement_date: TODAY,
  })
  updateProduct(product('No longer sold', 0), { is_active: false })

  expect(getDashboardSummary().stockStatus).toEqual({ normalCount: 1, criticalCount: 3, total: 4 })
  // Three products are critical, and the limit cuts off the oldest of them, the one at its
  // threshold.
  expect(getCriticalStockAlerts(2)).toEqual([
    { id: 4, name: 'Sold out', unit: 'kg', currentStockMilliunit: 0, criticalStockMilliunit: 0 },
    { id: 3, name: 'Never stocked', unit: 'kg', currentStockMilliunit: 0, criticalStockMilliunit: 0 },
  ])
})

it('draws the last days without a gap, over the end of a month', () => {
  // Seven days that end on 2 March begin on 24 February, so this entry lies one day too early and
  // the one of 3 March one day too late.
  cash('income', 1_00, '2025-02-23')
  cash('income', 2_00, '2025-02-24')
  cash('expense', 3_00, '2025-02-28')
  const withTime = cash('income', 4_00)
  // As text, a date with a time sorts after the bare date. The row must still fall within today
  // and be summed under the plain day.
  statement("UPDATE cash_transactions SET transaction_date = '2025-03-02T18:30:00' WHERE id = ?").run(withTime)
  cash('income', 5_00, '2025-03-03')

  expect(getDashboardTrend().map(day => [day.date, day.incomeKurus, day.expenseKurus])).toEqual([
    ['2025-02-24', 2_00, 0],
    ['2025-02-25', 0, 0],
    ['2025-02-26', 0, 0],
    ['2025-02-27', 0, 0],
    ['2025-02-28', 0, 3_00],
    ['2025-03-01', 0, 0],
    [TODAY, 4_00, 0],
  ])
  expect(getDashboardTrend(30)).toHaveLength(30)
})

it('warns of what is still open after its due date, one line for each account', () => {
  const late = createCariAccount({ name: 'Late' }).id
  const larger = createCariAccount({ name: 'Larger' }).id
  const yesterday = '2025-03-01'
  debt(late, 100_00, yesterday)
  debt(late, 20_00, '2025-02-10')
  // Of 120_00 owed, 80_00 stay open. The debt due on 10 February is not fully settled by this, so
  // its date remains the earliest.
  createCariTransaction({ cari_account_id: late, transaction_type: 'collection', amount_kurus: 40_00 })
  debt(createCariAccount({ name: 'Due today' }).id, 100_00, TODAY)
  // The account was created second but owes more, so it has to lead the list, and it is the one
  // left when the limit is 1.
  debt(larger, 500_00, yesterday)

  const alerts = getOverdueCariAlerts()
  expect(alerts).toEqual([
    { id: larger, name: 'Larger', account_type: 'customer', overdue_kurus: 500_00, earliest_due_date: yesterday },
    { id: late, name: 'Late', account_type: 'customer', overdue_kurus: 80_00, earliest_due_date: '2025-02-10' },
  ])
  expect(getOverdueCariAlerts(1)).toEqual(alerts.slice(0, 1))
})

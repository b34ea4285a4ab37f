/*
 * Writes the accounts, ledger movements, cash book, stock and checks that the areas add their own
 * rows to. Rows refer to each other by loop numbers instead of returned ids, so the tables must
 * start empty and accounts come before their movements. The numbers and days come from one shared
 * repeatable sequence, so adding or reordering a call to next or anyDay changes the values of the
 * rows made after it.
 */
import { recalculateSettlements } from '../../src/main/services/cari/cariService'
import { setSetting } from '../../src/main/services/settings/settingsStore'
import { addDays } from '../../src/main/utils/dateUtils'
import type { Rows } from './rows'

/** Ids run from 1. Accounts by id modulo 4: customer, customer, supplier, both. */
export const COMPANY = {
  accounts: 5_000,
  movementsOfLargest: 20_000,
  movements: 200_000,
  cashRows: 200_000,
  products: 10_000,
  stockMovements: 100_000,
  checks: 5_000,
}
/**
 * It gets the first 20_000 of the 200_000 movements.
 */
export const LARGEST_ACCOUNT = 1

const SURNAMES = ['Yıldız', 'Öztürk', 'Demirtaş', 'Şahin', 'Çınar', 'Korkmaz', 'Aydın', 'Güneş', 'İpek', 'Ünal']
const TRADES = ['İnşaat', 'Gıda', 'Otomotiv', 'Tekstil', 'Ambalaj', 'Elektrik', 'Mobilya', 'Kırtasiye']

/** The ledgers of a busy shop, on which every area builds. */
export function fillBaseCompany(rows: Rows): void {
  fillAccounts(rows)
  fillMovements(rows)
  fillCashBook(rows)
  fillStock(rows)
  fillChecks(rows)
  setSetting('setup_completed', '1')
}

function fillAccounts({ into, next }: Rows): void {
  const account = into('cari_accounts')
  for (let id = 1; id <= COMPANY.accounts; id++) {
    // Id 1 has remainder 1 and is a customer, 2 a supplier, 3 both, and 4 has remainder 0, a
    // customer again.
    account({
      account_type: ['customer', 'customer', 'supplier', 'both'][id % 4],
      name: `${SURNAMES[next(SURNAMES.length)]} ${TRADES[next(TRADES.length)]} ${id}`,
      phone: `0532 ${id}`,
    })
  }
}

/** Every second movement is a collection, with its row in the cash book. */
function fillMovements({ into, next, anyDay }: Rows): void {
  const movement = into('cari_transactions')
  const cash = into('cash_transactions')
  for (let id = 1; id <= COMPANY.movements; id++) {
    // After the largest account's share, ids 2 to 5_000 take turns: movement 20_001 has remainder
    // 5 and goes to account 7. An account's turns lie 4_999 apart, an odd number, so its debts and
    // collections alternate; an even divisor would give it only one kind.
    const accountId = id <= COMPANY.movementsOfLargest ? LARGEST_ACCOUNT : 2 + (id % (COMPANY.accounts - 1))
    const transaction_date = anyDay()
    const amount_kurus = 1_00 + next(5_000_00)
    const isCollection = id % 2 === 0
    movement({
      cari_account_id: accountId,
      transaction_type: isCollection ? 'collection' : 'debt',
      amount_kurus,
      transaction_date,
      due_date: isCollection ? null : addDays(transaction_date, 30),
    })
    if (!isCollection) continue
    // The loop number serves as the id of the movement just written.
    cash({
      transaction_type: 'income',
      amount_kurus,
      category: 'collection',
      transaction_date,
      payment_type: 'transfer',
      cash_account_id: 1,
      related_cari_account_id: accountId,
      related_cari_transaction_id: id,
    })
  }
  for (let id = 1; id <= COMPANY.accounts; id++) recalculateSettlements(id)
}

function fillCashBook({ into, next, anyDay }: Rows): void {
  const cash = into('cash_transactions')
  // The collections have already put 100_000 rows into the cash book, so this loop adds only the
  // other 100_000.
  for (let id = COMPANY.movements / 2; id < COMPANY.cashRows; id++) {
    const isIncome = id % 3 > 0
    cash({
      transaction_type: isIncome ? 'income' : 'expense',
      amount_kurus: 1_00 + next(900_00),
      description: `Fiş ${id}`,
      category: isIncome ? 'sale' : 'expense',
      transaction_date: anyDay(),
      payment_type: 'cash',
      cash_account_id: 1,
    })
  }
}

function fillStock({ into, next, anyDay }: Rows): void {
  const product = into('products')
  for (let id = 1; id <= COMPANY.products; id++) {
    product({
      name: `Ürün ${id}`,
      unit: 'adet',
      sale_price_kurus: 1_00 + next(500_00),
      critical_stock_milliunit: 5_000,
    })
  }
  const movement = into('stock_movements')
  for (let id = 1; id <= COMPANY.stockMovements; id++) {
    // Products get ten movements each. Their ids lie 10_000 apart, which shifts the remainder by
    // three by one, so every product has both kinds.
    movement({
      product_id: 1 + (id % COMPANY.products),
      movement_type: id % 3 > 0 ? 'in' : 'out',
      quantity_milliunit: 1_000 + next(9_000),
      unit: 'adet',
      movement_date: anyDay(),
    })
  }
}

function fillChecks({ into, next, anyDay }: Rows): void {
  const check = into('checks')
  for (let id = 1; id <= COMPANY.checks; id++) {
    // Kept in a variable because the due date counts from it. For checks of the last weeks it lies
    // after today.
    const issue_date = anyDay()
    check({
      check_type: id % 2 ? 'received' : 'issued',
      amount_kurus: 1_00 + next(9_000_00),
      issue_date,
      due_date: addDays(issue_date, 60),
      status: 'pending',
    })
  }
}

import { getDatabase, inTransaction } from '../../src/main/database/db'
import { recalculateSettlements } from '../../src/main/services/cari/cariService'
import { setSetting } from '../../src/main/services/settings/settingsStore'
import { addDays, todayLocal } from '../../src/main/utils/dateUtils'

export const COMPANY = {
  accounts: 5_000,
  movementsOfLargest: 20_000,
  movements: 200_000,
  cashRows: 200_000,
  products: 10_000,
}

const YEARS_IN_DAYS = 3_650
const STOCK_MOVEMENTS = 100_000
const CHECKS = 5_000

/** Fills an empty database with the books of a busy shop, the same ones each time. */
export function createTenYearCompany(): void {
  const next = randomNumbers(20)
  const today = todayLocal()
  const anyDay = () => addDays(today, -next(YEARS_IN_DAYS))
  const now = new Date().toISOString()
  inTransaction(() => {
    const account = insertInto('cari_accounts', ['account_type', 'name', 'phone', 'created_at', 'updated_at'])
    for (let id = 1; id <= COMPANY.accounts; id++) {
      const kind = ['customer', 'customer', 'supplier', 'both'][id % 4]
      account(kind, `${SURNAMES[next(SURNAMES.length)]} ${TRADES[next(TRADES.length)]} ${id}`, `0532 ${id}`, now, now)
    }

    const movement = insertInto('cari_transactions', [
      'cari_account_id',
      'transaction_type',
      'amount_kurus',
      'description',
      'transaction_date',
      'due_date',
      'created_at',
      'updated_at',
    ])
    const cash = insertInto('cash_transactions', [
      'transaction_type',
      'amount_kurus',
      'description',
      'category',
      'transaction_date',
      'payment_type',
      'cash_account_id',
      'related_cari_account_id',
      'related_cari_transaction_id',
      'created_at',
      'updated_at',
    ])
    const others = COMPANY.accounts - 1
    for (let id = 1; id <= COMPANY.movements; id++) {
      const accountId = id <= COMPANY.movementsOfLargest ? 1 : 2 + (id % others)
      const day = anyDay()
      const kurus = 1_00 + next(5_000_00)
      const isCollection = id % 2 === 0
      movement(
        accountId,
        isCollection ? 'collection' : 'debt',
        kurus,
        null,
        day,
        isCollection ? null : addDays(day, 30),
        now,
        now,
      )
      if (isCollection) cash('income', kurus, null, 'collection', day, 'transfer', 1, accountId, id, now, now)
    }
    for (let id = COMPANY.movements / 2; id < COMPANY.cashRows; id++) {
      const isIncome = id % 3 > 0
      const category = isIncome ? 'sale' : 'expense'
      cash(
        isIncome ? 'income' : 'expense',
        1_00 + next(900_00),
        `Fiş ${id}`,
        category,
        anyDay(),
        'cash',
        1,
        null,
        null,
        now,
        now,
      )
    }

    const product = insertInto('products', [
      'name',
      'unit',
      'sale_price_kurus',
      'critical_stock_milliunit',
      'created_at',
      'updated_at',
    ])
    for (let id = 1; id <= COMPANY.products; id++) product(`Ürün ${id}`, 'adet', 1_00 + next(500_00), 5_000, now, now)
    const stock = insertInto('stock_movements', [
      'product_id',
      'movement_type',
      'quantity_milliunit',
      'unit',
      'movement_date',
      'created_at',
      'updated_at',
    ])
    for (let id = 1; id <= STOCK_MOVEMENTS; id++) {
      stock(1 + (id % COMPANY.products), id % 3 > 0 ? 'in' : 'out', 1_000 + next(9_000), 'adet', anyDay(), now, now)
    }

    const check = insertInto('checks', [
      'check_type',
      'amount_kurus',
      'issue_date',
      'due_date',
      'status',
      'created_at',
      'updated_at',
    ])
    for (let id = 1; id <= CHECKS; id++) {
      const day = anyDay()
      check(id % 2 ? 'received' : 'issued', 1_00 + next(9_000_00), day, addDays(day, 60), 'pending', now, now)
    }
    for (let id = 1; id <= COMPANY.accounts; id++) recalculateSettlements(id)
    setSetting('setup_completed', '1')
  })
}

const SURNAMES = ['Yıldız', 'Öztürk', 'Demirtaş', 'Şahin', 'Çınar', 'Korkmaz', 'Aydın', 'Güneş', 'İpek', 'Ünal']
const TRADES = ['İnşaat', 'Gıda', 'Otomotiv', 'Tekstil', 'Ambalaj', 'Elektrik', 'Mobilya', 'Kırtasiye']

function insertInto(table: string, columns: string[]): (...values: unknown[]) => void {
  const places = columns.map(() => '?').join(', ')
  const insert = getDatabase().prepare(`INSERT INTO ${table} (${columns.join(', ')}) VALUES (${places})`)
  return (...values) => void insert.run(...values)
}

/** A small generator, so that two runs measure the same books. */
function randomNumbers(seed: number): (below: number) => number {
  let state = seed
  return below => {
    state = (state * 48_271) % 2_147_483_647
    return state % below
  }
}

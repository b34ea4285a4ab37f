/*
 * Compares what the services report with sums made here from the raw rows: first the balance and
 * the settlement of each listed account, then the cash balances. After that, a table of queries
 * looks for rows that contradict each other, where any row found is a fault. Amounts are whole
 * kurus, so they are compared exactly. The first failed expectation throws, and the checks after
 * it don't run.
 */
import { expect } from 'vitest'
import type { CariAccount, CariTransaction } from '../../shared/api/cari'
import type { CashTransaction } from '../../shared/api/kasa'
import { statement } from '../database/db'
import { listCariAccounts } from '../services/cari/cariService'
import { listAllCashAccounts } from '../services/kasa/cashAccountService'
import { getCashBalance } from '../services/kasa/cashService'
import { TYPED, TYPED_WITH_CHOSEN_ITEM } from './userSteps'

/**
 * What must hold in any books, whatever users did to them. Everything is added up here once more, row by row and in
 * plain arithmetic, so that a mistake in a service's query can't confirm itself.
 */
export function checkBooks(): void {
  checkAccounts()
  checkCashBalances()
  // Comparing the whole list with an empty one makes the failure name all faults at once.
  expect(faults()).toEqual([])
}

/**
 * Debt counts as positive, like the `debt` rows in `checkAccounts`: a credit of 50_00 gives
 * -50_00.
 */
export function openingKurus({ opening_balance_type, opening_balance_kurus }: CariAccount): number {
  return { none: 0, debt: opening_balance_kurus, credit: -opening_balance_kurus }[opening_balance_type]
}

function checkAccounts(): void {
  const rows = all<CariTransaction>('SELECT * FROM cari_transactions')
  // A deleted or cancelled row must have given back whatever was settled on it.
  expect(rows.filter(row => !isLive(row) && row.settled_amount_kurus !== 0)).toEqual([])
  for (const account of listCariAccounts()) {
    // Dead rows stay in `own`, since a cancelled opening row matters below.
    const own = rows.filter(row => row.cari_account_id === account.id)
    const live = own.filter(isLive)
    const sum = (...types: string[]) => total(live.filter(row => types.includes(row.transaction_type)))
    // The opening comes from the card alone. `opening` rows are in neither sum, or it would count
    // twice. An opening debt of 100_00, a debt of 50_00 and a collection of 30_00 make 120_00.
    const netKurus = openingKurus(account) + sum('debt', 'adjustment', 'payment') - sum('collection', 'credit')
    expect(account.balance.netKurus, `balance of ${account.name}`).toBe(netKurus)

    // An item chosen by hand, or an opening row cancelled by hand, leaves an advance beside open items.
    const isOldestFirst = !own.some(
      row => row.description === TYPED_WITH_CHOSEN_ITEM || (row.transaction_type === 'opening' && row.is_cancelled),
    )
    // Collections settle debts and adjustments, payments settle credits.
    checkSettlement(live, account, ['debt', 'adjustment'], 'collection', isOldestFirst)
    checkSettlement(live, account, ['credit'], 'payment', isOldestFirst)
  }
}

function checkSettlement(
  live: CariTransaction[],
  account: CariAccount,
  itemTypes: string[],
  settler: 'collection' | 'payment',
  isOldestFirst: boolean,
): void {
  // The first of `itemTypes` doubles as the type of opening balance that belongs on this side, so
  // the order of that list matters.
  const openingIsItem = account.opening_balance_type === itemTypes[0]
  const items = live.filter(row =>
    row.transaction_type === 'opening' ? openingIsItem : itemTypes.includes(row.transaction_type),
  )
  for (const { settled_amount_kurus, amount_kurus } of items) {
    expect(settled_amount_kurus).toBeGreaterThanOrEqual(0)
    expect(settled_amount_kurus).toBeLessThanOrEqual(amount_kurus)
  }
  const settledKurus = items.reduce((sum, item) => sum + item.settled_amount_kurus, 0)
  const spreadKurus = total(live.filter(row => row.transaction_type === settler))
  const what = `settled by the ${settler}s of ${account.name}`
  // Settling goes as far as the money or the items reach: against debts of 100_00, collections of
  // 70_00 settle 70_00, and 120_00 settle 100_00 and leave 20_00 as an advance. With items chosen
  // by hand, only the upper limit is certain.
  if (isOldestFirst) expect(settledKurus, what).toBe(Math.min(spreadKurus, total(items)))
  else expect(settledKurus, what).toBeLessThanOrEqual(spreadKurus)
}

function checkCashBalances(): void {
  const rows = all<CashTransaction>('SELECT * FROM cash_transactions').filter(isLive)
  const balanceOf = (own: CashTransaction[]) =>
    total(own.filter(row => row.transaction_type === 'income')) -
    total(own.filter(row => row.transaction_type === 'expense'))
  let openingsKurus = 0
  for (const { id, opening_balance_kurus } of listAllCashAccounts()) {
    openingsKurus += opening_balance_kurus
    const own = rows.filter(row => row.cash_account_id === id)
    expect(getCashBalance(id).balanceKurus).toBe(opening_balance_kurus + balanceOf(own))
  }
  // Rows that match none of the listed accounts enter only this overall balance.
  expect(getCashBalance().balanceKurus).toBe(openingsKurus + balanceOf(rows))
}

/** A cheque counts on its account from the day it is written there until it turns out to pay nothing. */
const COUNTS = `checks.is_deleted = 0 AND status <> 'cancelled' AND NOT (status = 'bounced' AND check_type = 'issued')`

/**
 * Each key is the message, and each query must return a column `id`. In the cheque query,
 * `is_cancelled = (COUNTS)` is the fault, not the rule: both sides are 0 or 1, and a cheque that
 * counts needs a movement that isn't cancelled. The `IS NOT NULL` filters inside `NOT IN` are
 * needed, because one null in that list would keep the condition from ever being true, and the
 * query would find nothing. The LEFT JOIN lets an entry whose movement is missing show up as well.
 */
const FAULTS: Record<string, string> = {
  'an entry and its movement differ': `
    SELECT cash.id FROM cash_transactions cash
    LEFT JOIN cari_transactions movement ON movement.id = cash.related_cari_transaction_id
    WHERE cash.related_cari_account_id IS NOT NULL AND (
      movement.id IS NULL OR movement.cari_account_id <> cash.related_cari_account_id
      OR movement.amount_kurus <> cash.amount_kurus OR movement.is_cancelled <> cash.is_cancelled
      OR movement.transaction_type <> CASE cash.transaction_type WHEN 'income' THEN 'collection' ELSE 'payment' END)`,
  'an entry and the credit written with it differ': `
    SELECT cash.id FROM cash_transactions cash
    JOIN cari_transactions credit ON credit.related_cash_transaction_id = cash.id
    WHERE credit.is_cancelled <> cash.is_cancelled OR credit.amount_kurus <> cash.amount_kurus`,
  'a cheque and its movement differ': `
    SELECT checks.id FROM checks JOIN cari_transactions movement ON movement.id = checks.cari_transaction_id
    WHERE movement.is_cancelled = (${COUNTS}) OR movement.amount_kurus <> checks.amount_kurus
      OR movement.cari_account_id <> checks.cari_account_id`,
  'a bounced cheque and the debt it left differ': `
    SELECT checks.id FROM checks JOIN cari_transactions debt ON debt.id = bounce_cari_transaction_id
    WHERE debt.is_cancelled <> checks.is_deleted OR debt.amount_kurus <> checks.amount_kurus
      OR debt.cari_account_id <> checks.cari_account_id`,
  'a cheque and its money differ': `
    SELECT id FROM checks WHERE (status = 'cleared' AND is_deleted = 0) <> EXISTS (
      SELECT 1 FROM cash_transactions cash
      WHERE cash.id = checks.cash_transaction_id AND cash.is_cancelled = 0 AND cash.amount_kurus = checks.amount_kurus)`,
  'a movement that nothing accounts for': `
    SELECT id FROM cari_transactions
    WHERE is_cancelled = 0 AND is_deleted = 0 AND transaction_type <> 'opening'
      AND COALESCE(description, '') NOT IN ('${TYPED}', '${TYPED_WITH_CHOSEN_ITEM}')
      AND related_cash_transaction_id IS NULL AND id NOT IN (
        SELECT related_cari_transaction_id FROM cash_transactions WHERE related_cari_transaction_id IS NOT NULL
        UNION SELECT cari_transaction_id FROM checks WHERE cari_transaction_id IS NOT NULL
        UNION SELECT bounce_cari_transaction_id FROM checks WHERE bounce_cari_transaction_id IS NOT NULL)`,
  'an opening row that differs from its card': `
    SELECT movement.id FROM cari_transactions movement JOIN cari_accounts account ON account.id = cari_account_id
    WHERE transaction_type = 'opening' AND is_cancelled = 0 AND movement.is_deleted = 0
      AND (amount_kurus <> opening_balance_kurus OR opening_balance_type = 'none')`,
  'something live of a deleted account': `
    SELECT account.id FROM cari_accounts account WHERE is_deleted = 1 AND (
      EXISTS (SELECT 1 FROM checks WHERE cari_account_id = account.id AND is_deleted = 0 AND status = 'pending')
      OR EXISTS (SELECT 1 FROM cari_transactions
        WHERE cari_account_id = account.id AND is_deleted = 0 AND is_cancelled = 0 AND transaction_type <> 'opening'))`,
}

function faults(): string[] {
  const found = Object.entries(FAULTS).flatMap(([fault, sql]) =>
    all<{ id: number }>(sql).map(({ id }) => `${fault}: ${id}`),
  )
  return [
    ...found,
    ...all<{ table: string; rowid: number }>('PRAGMA foreign_key_check').map(
      row => `${row.table}: ${row.rowid} points nowhere`,
    ),
  ]
}

/**
 * The flags are numbers, 0 or 1; either one takes the row out of the sums.
 */
function isLive(row: { is_deleted: 0 | 1; is_cancelled: 0 | 1 }): boolean {
  return !row.is_deleted && !row.is_cancelled
}

function total(rows: readonly { amount_kurus: number }[]): number {
  return rows.reduce((sum, row) => sum + row.amount_kurus, 0)
}

/**
 * `Row` is only a promise to the compiler; nothing compares it with the columns that come back.
 */
function all<Row>(sql: string): Row[] {
  return statement<Row>(sql).all()
}

/*
 * Recomputes the balances of the books from their raw rows and compares them with what the account
 * and cash services report. For each listed account, the live rows must add up to its net balance,
 * and the settled amounts must fit the money that settles them: collections against what the
 * account owes, payments against what it is owed. Cash is then summed in the same way, and last
 * come queries for links between tables that contradict each other. It reads from the open
 * database and writes nothing, so a test can call it after any step.
 */
import { expect } from 'vitest'
import type { CariAccount, CariTransaction } from '../../shared/api/cari'
import type { CashTransaction } from '../../shared/api/kasa'
import { getDatabase } from '../database/db'
import { listCariAccounts } from '../services/cariService'
import { getCashBalance } from '../services/cashService'

/**
 * What must hold in any books, whatever was done to them. Everything is added up here once more, row by row and in
 * plain arithmetic, so that a mistake in a service's query can't confirm itself.
 *
 * `isOldestFirst`: nobody chose items by hand, so every collection and payment has gone as far as the items allow.
 */
export function checkBooks({ isOldestFirst = false } = {}): void {
  checkAccounts(isOldestFirst)
  checkCashBalance()
  expect(brokenLinks()).toEqual([])
}

function checkAccounts(isOldestFirst: boolean): void {
  const rows = all<CariTransaction>('SELECT * FROM cari_transactions')
  // A cancelled or deleted row must have given back all that was settled on it, or money would
  // stay tied to an item that no longer counts.
  expect(rows.filter(row => !isLive(row) && row.settled_amount_kurus !== 0)).toEqual([])
  for (const account of listCariAccounts()) {
    const live = rows.filter(row => isLive(row) && row.cari_account_id === account.id)
    const sum = (...types: string[]) => total(live.filter(row => types.includes(row.transaction_type)))
    // Amounts are stored without regard to direction, and the type decides the sign. An opening
    // debt of 1000, a debt of 500 and a collection of 700 give 800. Rows of type 'opening' are in
    // neither sum, as the account's own field already brings that amount in.
    const netKurus = openingKurus(account) + sum('debt', 'adjustment', 'payment') - sum('collection', 'credit')
    expect(account.balance.netKurus, `balance of ${account.name}`).toBe(netKurus)
    checkSide(live, account, ['debt', 'adjustment'], 'collection', isOldestFirst)
    checkSide(live, account, ['credit'], 'payment', isOldestFirst)
  }
}

function checkSide(
  live: CariTransaction[],
  account: CariAccount,
  itemTypes: string[],
  settler: 'collection' | 'payment',
  isOldestFirst: boolean,
): void {
  // Relies on the order of `itemTypes`: 'debt' or 'credit' has to come first. An opening balance
  // thus counts as an item on one side only, and with type 'none' on neither.
  const openingIsItem = account.opening_balance_type === itemTypes[0]
  const items = live.filter(row =>
    row.transaction_type === 'opening' ? openingIsItem : itemTypes.includes(row.transaction_type),
  )
  const settledKurus = items.reduce((sum, item) => sum + item.settled_amount_kurus, 0)
  const spreadKurus = total(live.filter(row => row.transaction_type === settler))
  for (const { settled_amount_kurus, amount_kurus } of items) {
    expect(settled_amount_kurus).toBeGreaterThanOrEqual(0)
    expect(settled_amount_kurus).toBeLessThanOrEqual(amount_kurus)
  }
  // Less is allowed, since a collection or payment may exceed the open items or be left partly
  // unassigned.
  expect(settledKurus, `${settler}s of ${account.name}`).toBeLessThanOrEqual(spreadKurus)
  // With items of 300 and 500, collections of 600 must settle exactly 600. Collections of 900
  // settle 800, and 100 stays over.
  if (isOldestFirst) expect(settledKurus).toBe(Math.min(spreadKurus, total(items)))
}

function checkCashBalance(): void {
  const rows = all<CashTransaction>('SELECT * FROM cash_transactions').filter(isLive)
  const opening = all<{ kurus: number }>(
    'SELECT opening_balance_kurus AS kurus FROM cash_accounts WHERE is_deleted = 0',
  )
  const income = total(rows.filter(row => row.transaction_type === 'income'))
  const expense = total(rows.filter(row => row.transaction_type === 'expense'))
  // Opening balances come from all accounts that aren't deleted, and the rows aren't split by
  // account, so this is one balance for all cash together.
  const balanceKurus = opening.reduce((sum, account) => sum + account.kurus, 0) + income - expense
  expect(getCashBalance().balanceKurus).toBe(balanceKurus)
}

/** The live movements that nothing accounts for: no entry, no cheque, no opening balance. */
export function unexplainedMovements(): number[] {
  return all<{ id: number }>(`
    SELECT id FROM cari_transactions
    WHERE is_cancelled = 0 AND is_deleted = 0 AND transaction_type <> 'opening'
      AND id NOT IN (SELECT related_cari_transaction_id FROM cash_transactions
        WHERE related_cari_transaction_id IS NOT NULL AND is_cancelled = 0)
      AND id NOT IN (SELECT cari_transaction_id FROM checks WHERE cari_transaction_id IS NOT NULL AND is_deleted = 0)
      AND id NOT IN (SELECT bounce_cari_transaction_id FROM checks
        WHERE bounce_cari_transaction_id IS NOT NULL AND is_deleted = 0)
      AND related_cash_transaction_id IS NULL`).map(({ id }) => id)
}

/** Rows whose partner is missing, cancelled or of another amount. */
function brokenLinks(): unknown[] {
  // Each query names its fault in the row, so a failed comparison with the empty list prints what
  // broke and where. In the cheque query, `<>` between two truth values means that exactly one
  // holds: cleared without matching money, or money without being cleared.
  return [
    ...all('PRAGMA foreign_key_check'),
    ...all(`
      SELECT 'a live cash row whose account movement is not live' AS fault, cash.id
      FROM cash_transactions cash JOIN cari_transactions movement ON movement.id = cash.related_cari_transaction_id
      WHERE cash.is_cancelled = 0 AND cash.is_deleted = 0
        AND (movement.is_cancelled = 1 OR movement.is_deleted = 1 OR movement.amount_kurus <> cash.amount_kurus
          OR movement.cari_account_id <> cash.related_cari_account_id)`),
    ...all(`
      SELECT 'a live movement of a cancelled cash row' AS fault, movement.id
      FROM cash_transactions cash JOIN cari_transactions movement
        ON movement.id = cash.related_cari_transaction_id OR movement.related_cash_transaction_id = cash.id
      WHERE cash.is_cancelled = 1 AND movement.is_cancelled = 0 AND movement.is_deleted = 0`),
    ...all(`
      SELECT 'a cheque whose money is missing or too much' AS fault, id FROM checks
      WHERE (status = 'cleared' AND is_deleted = 0) <> EXISTS (
        SELECT 1 FROM cash_transactions cash
        WHERE cash.id = checks.cash_transaction_id AND cash.is_cancelled = 0 AND cash.amount_kurus = checks.amount_kurus)`),
    ...all(`
      SELECT 'a cheque that paid nothing but still counts on its account' AS fault, checks.id
      FROM checks JOIN cari_transactions movement ON movement.id = checks.cari_transaction_id
      WHERE movement.is_cancelled = 0
        AND (checks.is_deleted = 1 OR status = 'cancelled' OR (status = 'bounced' AND check_type = 'issued'))`),
  ]
}

/**
 * Signed like `netKurus`: positive for a debt, negative for a credit.
 */
function openingKurus({ opening_balance_type, opening_balance_kurus }: CariAccount): number {
  return { none: 0, debt: opening_balance_kurus, credit: -opening_balance_kurus }[opening_balance_type]
}

function isLive(row: { is_deleted: 0 | 1; is_cancelled: 0 | 1 }): boolean {
  return !row.is_deleted && !row.is_cancelled
}

function total(rows: readonly { amount_kurus: number }[]): number {
  return rows.reduce((sum, row) => sum + row.amount_kurus, 0)
}

/**
 * `Row` is the caller's word for what the query selects; nothing checks it at run time.
 */
function all<Row>(sql: string): Row[] {
  return getDatabase().prepare<[], Row>(sql).all()
}

/*
 * Draws random user steps with fast-check and carries them out through the account, check, cash
 * and template services. A step holds positions instead of ids, and takeUserStep turns them into
 * records only when it runs, so a drawn step can be taken whatever the earlier ones left behind.
 * Some steps also assert their outcome on the spot. Such a failure is thrown just like a refusal
 * by a service, so a caller that tolerates refusals has to tell the two apart.
 */
import assert from 'node:assert/strict'
import fc from 'fast-check'
import type { CashEntryInput } from '../../shared/api/kasa'
import { statement } from '../database/db'
import {
  bulkDeleteCariAccounts,
  cancelCariTransaction,
  createCariAccount,
  createCariTransaction,
  getOpenCariItems,
  updateCariAccount,
} from '../services/cari/cariService'
import {
  createCheck,
  getCheckById,
  listChecks,
  softDeleteCheck,
  updateCheck,
  updateCheckStatus,
} from '../services/cek/checkService'
import {
  bulkCancelCashTransactions,
  cancelCashTransaction,
  createCariLinkedCashTransaction,
  createCashTransaction,
  getCashTransactionById,
  updateCashTransaction,
} from '../services/kasa/cashService'
import {
  createTemplate,
  deleteTemplate,
  generateFromTemplates,
  getPendingTemplates,
} from '../services/kasa/recurringService'
import { addDays, todayLocal } from '../utils/dateUtils'

/** What users do to their books, for tests that do it in any order. */

/** Equal amounts are common, so that balances often come out even. */
const amount = fc.oneof(
  { weight: 2, arbitrary: fc.constantFrom(50_00, 100_00) },
  { weight: 1, arbitrary: fc.integer({ min: 1, max: 500_00 }) },
)
/** Picks among the records that a screen shows when the step is taken, often the newest live one. */
const pick = fc.oneof({ weight: 2, arbitrary: fc.constant(0) }, { weight: 3, arbitrary: fc.nat({ max: 30 }) })
const picks = fc.array(pick, { minLength: 1, maxLength: 5 })
/**
 * The offset becomes a date when the value is drawn, not when the step is taken. Dates reach 30
 * days into the future.
 */
const day = fc.integer({ min: -90, max: 30 }).map(days => addDays(todayLocal(), days))
const opening = {
  opening_balance_kurus: fc.constantFrom(100_00, 50_00, 0),
  opening_balance_type: fc.constantFrom('debt', 'credit', 'none'),
} as const
/**
 * Shared by entering and editing, so that an edit can change each of these fields. A value listed
 * twice is drawn twice as often: 'cek' has two of the six places. The account is null in some
 * draws, which means an entry without one.
 */
const cashEntry = {
  transaction_type: fc.constantFrom('income', 'expense'),
  amount_kurus: amount,
  transaction_date: day,
  payment_type: fc.constantFrom('cash', 'cek', 'card', 'cek', 'transfer', null),
  account: fc.option(pick),
} as const

/**
 * The keys become the names in a step's "do" field, and the types below are derived from them. A
 * new entry is drawn at once, but the switch in takeUserStep has no default: until it has a case
 * there, the step passes without doing anything.
 */
const STEPS = {
  openAccount: fc.record({ ...opening, account_type: fc.constantFrom('customer', 'supplier', 'agency') }),
  changeOpening: fc.record({ account: pick, ...opening }),
  switchAccount: fc.record({ account: pick, is_active: fc.boolean() }),
  deleteAccounts: fc.record({ accounts: fc.array(pick, { minLength: 1, maxLength: 2 }) }),
  postMovement: fc.record({
    account: pick,
    transaction_type: fc.constantFrom('debt', 'credit', 'collection', 'payment', 'adjustment'),
    amount_kurus: amount,
    transaction_date: day,
  }),
  settleItem: fc.record({
    account: pick,
    side: fc.constantFrom('receivable', 'payable'),
    item: pick,
    amount_kurus: amount,
  }),
  cancelMovement: fc.record({ movement: pick }),
  enterCash: fc.record({ ...cashEntry, accrue_payable: fc.constantFrom(false, false, true) }),
  editCash: fc.record({ row: pick, ...cashEntry }),
  cancelCash: fc.record({ row: pick }),
  cancelManyCash: fc.record({ rows: picks }),
  enterCheck: fc.record({
    check_type: fc.constantFrom('received', 'issued'),
    source_type: fc.constantFrom('manual', 'manual', 'sale', 'purchase'),
    amount_kurus: amount,
    account: fc.option(pick),
  }),
  editCheck: fc.record({ check: pick, amount_kurus: fc.option(amount), account: fc.option(pick) }),
  moveCheck: fc.record({ check: pick, status: fc.constantFrom('cleared', 'bounced', 'cancelled') }),
  deleteCheck: fc.record({ check: pick }),
  createTemplate: fc.record({
    transaction_type: fc.constantFrom('income', 'expense'),
    amount_kurus: amount,
    account: fc.option(pick),
  }),
  postTemplate: fc.record({ template: pick }),
  deleteTemplate: fc.record({ template: pick }),
} as const

type Values = { [Name in keyof typeof STEPS]: (typeof STEPS)[Name] extends fc.Arbitrary<infer Value> ? Value : never }
/**
 * A union told apart by "do", so that each case of the switch sees just the values drawn for its
 * own step.
 */
export type UserStep = { [Name in keyof Values]: { do: Name } & Values[Name] }[keyof Values]

/** The steps on which the longest chains hang. */
const OFTEN: readonly string[] = ['enterCash', 'moveCheck']

/**
 * With 16 steps of weight 1 and two of weight 3, the weights add up to 22: enterCash comes in
 * about 3 of 22 draws, openAccount in 1 of 22.
 */
export const anyUserStep: fc.Arbitrary<UserStep> = fc.oneof(
  ...Object.entries(STEPS).map(([name, values]) => ({
    weight: OFTEN.includes(name) ? 3 : 1,
    arbitrary: (values as fc.Arbitrary<object>).map(chosen => ({ do: name, ...chosen }) as UserStep),
  })),
)

/** The descriptions of movements posted by hand, by which checkBooks knows them. */
export const TYPED = 'typed'
export const TYPED_WITH_CHOSEN_ITEM = 'typed, item chosen'

/** Takes the step as the screens do, with the guards for users, and throws what the program refuses. */
export function takeUserStep(step: UserStep): void {
  switch (step.do) {
    case 'openAccount':
      // Deleted accounts are not counted, so a name can come again: after one of three accounts is
      // deleted, the next is "Account 3" once more.
      createCariAccount({ ...step, name: `Account ${shown('cari_accounts').length + 1}` })
      return
    case 'changeOpening':
      updateCariAccount(nth('cari_accounts', step.account), step)
      return
    case 'switchAccount':
      updateCariAccount(nth('cari_accounts', step.account), { is_active: step.is_active })
      return
    case 'deleteAccounts':
      bulkDeleteCariAccounts(nths('cari_accounts', step.accounts), { guard: true })
      return
    case 'postMovement':
      createCariTransaction({ ...step, cari_account_id: nth('cari_accounts', step.account), description: TYPED })
      return
    case 'settleItem':
      settleItem(step)
      return
    case 'cancelMovement':
      cancelCariTransaction(nth('cari_transactions', step.movement), { rejectSourced: true })
      return
    case 'enterCash': {
      const entry = { ...entryOf(step), accrue_payable: step.accrue_payable }
      // The choice rests on the resolved account, not on the drawn position: a position drawn
      // while no account exists has become null and takes the plain way.
      if (entry.cari_account_id) createCariLinkedCashTransaction(entry, { rejectSourced: true })
      else createCashTransaction(entry, { rejectSourced: true })
      return
    }
    case 'editCash':
      editCash(step)
      return
    case 'cancelCash':
      cancelCashTransaction(nth('cash_transactions', step.row), { rejectSourced: true })
      return
    case 'cancelManyCash':
      bulkCancelCashTransactions(nths('cash_transactions', step.rows), { rejectSourced: true })
      return
    case 'enterCheck':
      createCheck({
        ...step,
        issue_date: todayLocal(),
        due_date: addDays(todayLocal(), 30),
        cari_account_id: optionalAccount(step.account),
      })
      return
    case 'editCheck': {
      const check = getCheckById(nth('checks', step.check))
      if (check) {
        // The two nulls differ here: a null amount keeps the check's amount, while a null account
        // takes the account off the check.
        updateCheck(check.id, {
          ...check,
          amount_kurus: step.amount_kurus ?? check.amount_kurus,
          cari_account_id: optionalAccount(step.account),
        })
      }
      return
    }
    case 'moveCheck': {
      const pending = listChecks({ status: 'pending' })
      // Without pending checks the remainder is NaN, which finds nothing, and the step does
      // nothing.
      const check = pending[step.check % pending.length]
      if (check) updateCheckStatus(check.id, step.status)
      return
    }
    case 'deleteCheck':
      softDeleteCheck(nth('checks', step.check))
      return
    case 'createTemplate':
      createTemplate({ ...step, name: 'Rent', day_of_month: 1, cari_account_id: optionalAccount(step.account) })
      return
    case 'postTemplate':
      postTemplate(nth('recurring_transactions', step.template))
      return
    case 'deleteTemplate':
      deleteTemplate(nth('recurring_transactions', step.template))
  }
}

/** How many records each ledger has, and how many of them were taken back. Nothing is removed, so both only grow. */
export function savedSoFar(): number[] {
  // Gives two numbers for each ledger, in the order of LEDGERS: all rows, then those marked. TOTAL
  // makes the second 0 for an empty ledger, so two results can be compared place by place.
  return Object.entries(LEDGERS).flatMap(([ledger, mark]) => {
    const counts = statement<{ all: number; takenBack: number }>(
      `SELECT COUNT(*) AS "all", TOTAL(${mark}) AS takenBack FROM ${ledger}`,
    ).get()!
    return [counts.all, counts.takenBack]
  })
}

function editCash({ row, ...entry }: Values['editCash']): void {
  const id = nth('cash_transactions', row)
  // Read before the update, since the row's former cash account can't be learned afterwards. An
  // edit may change the payment type, but the money has to stay in the account where it was
  // booked.
  const before = getCashTransactionById(id)
  const after = updateCashTransaction(id, entryOf(entry), { rejectSourced: true })
  assert.equal(after.cash_account_id, before?.cash_account_id, 'the money has moved to another cash account')
}

/** Pays half of an open item that the user chose in place of the oldest. */
function settleItem({ account, side, item, amount_kurus }: Values['settleItem']): void {
  const cari_account_id = nth('cari_accounts', account)
  const items = getOpenCariItems(cari_account_id, side)
  const chosen = items[item % items.length]
  if (!chosen) return
  // Rounded up, so that the last kurus can be settled too: of 1 kurus remaining, 1 is asked for,
  // not 0.
  const askedKurus = Math.ceil(chosen.remaining_kurus / 2)
  createCariTransaction({
    cari_account_id,
    transaction_type: side === 'receivable' ? 'collection' : 'payment',
    amount_kurus,
    description: TYPED_WITH_CHOSEN_ITEM,
    allocations: [{ transaction_id: chosen.id, amount_kurus: askedKurus }],
  })
  // An item missing from the list now counts as having nothing left.
  const left = getOpenCariItems(cari_account_id, side).find(({ id }) => id === chosen.id)
  // The item must fall by the smaller of the two amounts. With 60.00 remaining, 30.00 is asked
  // for: a payment of 100.00 lowers the item by 30.00 and no more, a payment of 20.00 by 20.00.
  assert.equal(chosen.remaining_kurus - (left?.remaining_kurus ?? 0), Math.min(amount_kurus, askedKurus))
}

function postTemplate(id: number): void {
  // Errors come back in the result here, so the first is thrown to make a refusal look like that
  // of the other steps.
  const { errors } = generateFromTemplates([id])
  if (errors[0]) throw new Error(errors[0].message)
  assert(
    getPendingTemplates().every(template => template.id !== id),
    'a month that was posted is due again',
  )
}

function entryOf({ account, ...entry }: Omit<Values['editCash'], 'row'>): CashEntryInput {
  return { ...entry, check_drawer: 'Yıldız İnşaat', cari_account_id: optionalAccount(account) }
}

function optionalAccount(index: number | null): number | null {
  // Turns the 0 that nth gives for an empty ledger into null, so that an entry never names an
  // account that does not exist.
  return index === null ? null : nth('cari_accounts', index) || null
}

/** Each ledger, with the mark of a record that was taken back. */
export const LEDGERS = {
  cari_accounts: 'is_deleted',
  cari_transactions: 'is_cancelled',
  cash_transactions: 'is_cancelled',
  checks: 'is_deleted',
  recurring_transactions: 'is_deleted',
}
type Ledger = keyof typeof LEDGERS

/** 0, which no record has, while there is none. */
function nth(ledger: Ledger, index: number): number {
  const ids = shown(ledger)
  // The position wraps around: with three records, 7 picks the second. In an empty ledger the
  // remainder is NaN, and the lookup falls back to 0.
  return ids[index % ids.length] ?? 0
}

function nths(ledger: Ledger, indexes: readonly number[]): number[] {
  // Different positions can meet at one record: with two records, 0 and 2 both pick the first. The
  // bulk services may thus get the same id twice.
  return indexes.map(index => nth(ledger, index))
}

function shown(ledger: Ledger): number[] {
  // Unmarked records come first, then the newest, so position 0 is the newest live one. Cancelled
  // movements and cash rows stay in the list behind them, so steps can also try to change what was
  // already cancelled. Deleted records are left out altogether.
  const rows = statement<{ id: number }>(
    `SELECT id FROM ${ledger} WHERE is_deleted = 0 ORDER BY ${LEDGERS[ledger]}, id DESC`,
  ).all()
  return rows.map(({ id }) => id)
}

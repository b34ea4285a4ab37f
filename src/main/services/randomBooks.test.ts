/*
 * Plays random sequences of user actions against the bookkeeping services and checks the books
 * after each accepted step. `steps` describes the actions as data, `take` carries one out, and
 * `keepBooks` runs a sequence, demands that a refused step changes nothing, and finally cancels
 * everything to see the balances return to their openings. A step holds indexes rather than ids,
 * which are resolved against the records there at that moment, so a sequence still makes sense
 * when fast-check shortens it. Each run happens inside a transaction that is rolled back.
 */
import fc from 'fast-check'
import { expect, it } from 'vitest'
import type { Check } from '../../shared/api/cek'
import type { CashEntryInput, CashTransaction } from '../../shared/api/kasa'
import { getDatabase, statement } from '../database/db'
import { checkBooks, unexplainedMovements } from '../testing/checkBooks'
import { useTestDatabase } from '../testing/testDatabase'
import { addDays, todayLocal } from '../utils/dateUtils'
import {
  cancelCariTransaction,
  createCariAccount,
  createCariTransaction,
  getOpenCariItems,
  listCariAccounts,
  softDeleteCariAccount,
  updateCariAccount,
} from './cariService'
import {
  bulkCancelCashTransactions,
  cancelCashTransaction,
  createCariLinkedCashTransaction,
  createCashTransaction,
  updateCashTransaction,
} from './cashService'
import { createCheck, softDeleteCheck, updateCheck, updateCheckStatus } from './checkService'
import { createTemplate, deleteTemplate, generateFromTemplates, getPendingTemplates } from './recurringService'

useTestDatabase()

const amount = fc.integer({ min: 1, max: 500_00 })
/** Picks a record among those that exist when the step runs. */
const pick = fc.nat({ max: 30 })
/**
 * From 90 days back to 30 days ahead. fast-check shrinks the number towards 0, so a failing
 * sequence is simplified towards today.
 */
const day = fc.integer({ min: -90, max: 30 }).map(days => addDays(todayLocal(), days))
const cashEntry = fc.record({
  transaction_type: fc.constantFrom('income', 'expense'),
  amount_kurus: amount,
  transaction_date: day,
  payment_type: fc.constantFrom(null, 'cash', 'card', 'transfer', 'cek', 'other'),
  check_drawer: fc.constantFrom('Yıldız İnşaat', ''),
})

/**
 * The key is the name that `take` switches on, the value says how to draw the rest of the step. A
 * new kind of step needs an entry here and a case there.
 */
const steps = {
  openAccount: fc.record({
    opening_balance_kurus: fc.constantFrom(0, 100_00),
    opening_balance_type: fc.constantFrom('none', 'debt', 'credit'),
    account_type: fc.constantFrom('customer', 'supplier', 'agency'),
  }),
  changeOpening: fc.record({
    account: pick,
    opening_balance_kurus: fc.constantFrom(0, 50_00, 100_00),
    opening_balance_type: fc.constantFrom('none', 'debt', 'credit'),
  }),
  deleteAccount: fc.record({ account: pick }),
  postMovement: fc.record({
    account: pick,
    transaction_type: fc.constantFrom('debt', 'credit', 'collection', 'payment', 'adjustment'),
    amount_kurus: amount,
    transaction_date: day,
    /** Settles this open item first instead of the oldest. */
    chosenItem: fc.oneof({ weight: 9, arbitrary: fc.constant(null) }, { weight: 1, arbitrary: pick }),
  }),
  cancelMovement: fc.record({ movement: pick }),
  enterCash: fc.record({ entry: cashEntry, account: fc.option(pick), accrue_payable: fc.boolean() }),
  editCash: fc.record({ row: pick, entry: cashEntry, account: fc.option(pick) }),
  cancelCash: fc.record({ row: pick }),
  cancelManyCash: fc.record({ rows: fc.array(pick, { minLength: 1, maxLength: 5 }) }),
  enterCheck: fc.record({
    check_type: fc.constantFrom('received', 'issued'),
    amount_kurus: amount,
    account: fc.option(pick),
  }),
  editCheck: fc.record({ check: pick, amount_kurus: amount }),
  moveCheck: fc.record({ check: pick, status: fc.constantFrom('cleared', 'bounced', 'cancelled') }),
  deleteCheck: fc.record({ check: pick }),
  postTemplate: fc.record({
    amount_kurus: amount,
    account: fc.option(pick),
    transaction_type: fc.constantFrom('income', 'expense'),
  }),
} as const

/**
 * Reads the type of the drawn values back out of each arbitrary, so that the steps are described
 * only once.
 */
type Steps = { [Name in keyof typeof steps]: (typeof steps)[Name] extends fc.Arbitrary<infer Value> ? Value : never }
/**
 * A union with one member for each kind, told apart by `do`, which lets the `switch` in `take`
 * narrow the fields.
 */
type Step = { [Name in keyof Steps]: { do: Name } & Steps[Name] }[keyof Steps]

/**
 * Each kind is equally likely. The casts are needed because `Object.entries` loses the link
 * between a name and the type of its values.
 */
const anyStep = fc.oneof(
  ...Object.entries(steps).map(([name, arbitrary]) =>
    (arbitrary as fc.Arbitrary<object>).map(values => ({ do: name, ...values }) as Step),
  ),
)

/** What a sequence did by hand. */
interface Session {
  /**
   * Ids of movements entered directly on an account. They have no other record behind them, so
   * `keepBooks` lets them appear among the unexplained ones.
   */
  typedMovements: Set<number>
  /** Items chosen by hand, and an opening row cancelled by hand, leave advances beside open items. */
  isOldestFirst: boolean
}

/** Throws what the services refuse. */
function take(step: Step, session: Session): void {
  switch (step.do) {
    case 'openAccount':
      createCariAccount({ ...step, name: `Account ${listCariAccounts().length + 1}` })
      return
    case 'changeOpening':
      updateCariAccount(accountId(step.account), step)
      return
    case 'deleteAccount':
      softDeleteCariAccount(accountId(step.account), { guard: true })
      return
    case 'postMovement': {
      // Only a payment looks for its item among the payables; the other four types look among the
      // receivables.
      const side = step.transaction_type === 'payment' ? 'payable' : 'receivable'
      const cari_account_id = accountId(step.account)
      // Without open items `nth` answers undefined, and the movement is then posted without
      // allocations, as if nothing had been chosen.
      const item = step.chosenItem === null ? undefined : nth(getOpenCariItems(cari_account_id, side), step.chosenItem)
      const allocations = item && [{ transaction_id: item.id, amount_kurus: item.remaining_kurus }]
      // The session changes only after the service has accepted the movement. A refusal throws
      // first and leaves the session as true as the books.
      session.typedMovements.add(createCariTransaction({ ...step, cari_account_id, allocations }).id)
      if (allocations) session.isOldestFirst = false
      return
    }
    case 'cancelMovement': {
      const id = idOf('cari_transactions', step.movement)
      cancelCariTransaction(id, { rejectSourced: true })
      // Movements that come from another record are rejected above, so one that was not typed here
      // is an opening row.
      if (!session.typedMovements.has(id)) session.isOldestFirst = false
      return
    }
    case 'enterCash':
      enterCash({ ...entryOf(step), accrue_payable: step.accrue_payable })
      return
    case 'editCash':
      updateCashTransaction(idOf('cash_transactions', step.row), entryOf(step), { rejectSourced: true })
      return
    case 'cancelCash':
      cancelCashTransaction(idOf('cash_transactions', step.row), { rejectSourced: true })
      return
    case 'cancelManyCash':
      // Two picks may hit the same row: with three rows, 0 and 3 both give the first. The list can
      // therefore hold an id twice.
      bulkCancelCashTransactions(
        step.rows.map(row => idOf('cash_transactions', row)),
        { rejectSourced: true },
      )
      return
    case 'enterCheck':
      createCheck({ ...step, ...checkDates, cari_account_id: optionalAccountId(step.account) })
      return
    case 'editCheck': {
      const id = idOf('checks', step.check)
      // The stored row goes back with only its amount changed. When there are no checks the id is
      // 0, and spreading the missing row adds no fields.
      updateCheck(id, {
        ...statement<Check>('SELECT * FROM checks WHERE id = ?').get(id)!,
        amount_kurus: step.amount_kurus,
      })
      return
    }
    case 'moveCheck':
      updateCheckStatus(idOf('checks', step.check), step.status)
      return
    case 'deleteCheck':
      softDeleteCheck(idOf('checks', step.check))
      return
    case 'postTemplate': {
      const template = createTemplate({
        ...step,
        name: 'Rent',
        day_of_month: 1,
        cari_account_id: optionalAccountId(step.account),
      })
      // Posts what is pending, after which the template is deleted, so that later steps don't post
      // it again.
      generateFromTemplates(getPendingTemplates().map(({ id }) => id))
      deleteTemplate(template.id)
    }
  }
}

/**
 * Set once when the module loads, before the test calls `take`, so the place below that function
 * does no harm.
 */
const checkDates = { issue_date: todayLocal(), due_date: addDays(todayLocal(), 30) }

/**
 * The two kinds of entry have services of their own; an entry without an account takes the plain
 * one.
 */
function enterCash(entry: CashEntryInput): void {
  if (entry.cari_account_id) createCariLinkedCashTransaction(entry, { rejectSourced: true })
  else createCashTransaction(entry, { rejectSourced: true })
}

/**
 * Puts an account id in place of the index that was drawn, looked up at the time of the step.
 */
function entryOf({ entry, account }: { entry: Steps['enterCash']['entry']; account: number | null }): CashEntryInput {
  return { ...entry, cari_account_id: optionalAccountId(account) }
}

/**
 * 0 when all accounts are deleted. The step still reaches the service, with an id that belongs to
 * no listed account.
 */
function accountId(index: number): number {
  return nth(listCariAccounts(), index)?.id ?? 0
}

/**
 * `|| null` turns the 0 for a missing account into no account at all, so that such a step goes on
 * without one.
 */
function optionalAccountId(index: number | null): number | null {
  return index === null ? null : accountId(index) || null
}

/**
 * Newest first, so index 0, towards which fast-check shrinks, is the latest record. Cancelled and
 * deleted rows are included, which also tries the services on records that are already closed. The
 * table name goes into the SQL as it is, and the parameter's type limits it to these three.
 */
function idOf(table: 'cari_transactions' | 'cash_transactions' | 'checks', index: number): number {
  return nth(statement<{ id: number }>(`SELECT id FROM ${table} ORDER BY id DESC`).all(), index)?.id ?? 0
}

/**
 * The remainder keeps the index in range: 7 among 3 items picks index 1. For an empty list it is
 * NaN, which finds nothing and gives undefined.
 */
function nth<Item>(items: readonly Item[], index: number): Item | undefined {
  return items[index % items.length]
}

/** Every row of the ledgers, to see that a refusal changed none. */
function ledgers(): string {
  const tables = ['cari_accounts', 'cari_transactions', 'cash_transactions', 'checks', 'recurring_transactions']
  return JSON.stringify(tables.map(table => statement(`SELECT * FROM ${table}`).all()))
}

/** Takes back all that can be taken back, each thing on the road that owns it. */
function cancelEverything(): void {
  // Checks go first, then cash rows, then movements. Each query runs after the step before it, so
  // it picks up only what that step has left standing. Opening rows are spared, because the
  // balances are compared with them at the end.
  for (const { id } of statement<{ id: number }>('SELECT id FROM checks WHERE is_deleted = 0').all())
    softDeleteCheck(id)
  const rows = statement<CashTransaction>('SELECT * FROM cash_transactions WHERE is_cancelled = 0').all()
  bulkCancelCashTransactions(rows.map(({ id }) => id))
  const movements = statement<{ id: number }>(
    `SELECT id FROM cari_transactions WHERE is_cancelled = 0 AND is_deleted = 0 AND transaction_type <> 'opening'`,
  ).all()
  for (const { id } of movements) cancelCariTransaction(id)
}

function keepBooks(sequence: Step[]): void {
  // Two accounts to begin with, so that the first steps already have something to work on; the
  // second also starts with a credit of 100_00.
  createCariAccount({ name: 'Customer', account_type: 'customer' })
  createCariAccount({
    name: 'Agency',
    account_type: 'agency',
    opening_balance_kurus: 100_00,
    opening_balance_type: 'credit',
  })
  const session: Session = { typedMovements: new Set(), isOldestFirst: true }
  for (const step of sequence) {
    // Taken before each step, because the comparison in the `catch` needs the books as they were.
    const before = ledgers()
    try {
      take(step, session)
    } catch (refusal) {
      // Thrown inside the `catch`, this error leaves the loop and fails the run, whereas a refusal
      // that changed nothing just moves on to the next step.
      if (ledgers() !== before) throw new Error(`A refused step changed the books: ${refusal}`, { cause: refusal })
      continue
    }
    checkBooks(session)
    // A movement without a source is accepted only if `postMovement` entered it by hand.
    expect(unexplainedMovements().filter(id => !session.typedMovements.has(id))).toEqual([])
  }
  cancelEverything()
  checkBooks()
  // With everything cancelled, only the opening may remain, a debt counting as positive and a
  // credit as negative. An agency opened with a credit of 100_00 must stand at -100_00.
  const left = listCariAccounts().filter(account => {
    const { opening_balance_type: type, opening_balance_kurus: kurus } = account
    return account.balance.netKurus !== { none: 0, debt: kurus, credit: -kurus }[type]
  })
  if (left.length > 0) throw new Error(`Balances that are not back at their openings: ${JSON.stringify(left)}`)
}

// `VELMO_BOOKS_RUNS=5000 npm test -- randomBooks` searches longer.
const numRuns = Number(process.env.VELMO_BOOKS_RUNS ?? 60)

it('keeps the books right through anything that users do', { timeout: 600_000 }, () => {
  // `size: 'max'` lets the sequences really grow towards 60 steps; by default fast-check keeps its
  // arrays much shorter.
  fc.assert(
    fc.property(fc.array(anyStep, { minLength: 1, maxLength: 60, size: 'max' }), sequence => {
      const database = getDatabase()
      // fast-check calls this function many times within one test, and again while shrinking. The
      // rollback in `finally` gives each call the same starting books, also after a failure.
      database.exec('BEGIN')
      try {
        keepBooks(sequence)
      } finally {
        database.exec('ROLLBACK')
      }
    }),
    { numRuns },
  )
})

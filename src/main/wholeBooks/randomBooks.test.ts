import fc from 'fast-check'
import { beforeEach, expect, it } from 'vitest'
import { getDatabase, statement } from '../database/db'
import { cancelCariTransaction, createCariAccount, listCariAccounts } from '../services/cari/cariService'
import { softDeleteCheck } from '../services/cek/checkService'
import { createCashAccount } from '../services/kasa/cashAccountService'
import { bulkCancelCashTransactions, getCashBalance } from '../services/kasa/cashService'
import { useTestDatabase } from '../testing/testDatabase'
import { checkBooks, openingKurus } from './checkBooks'
import { anyUserStep, LEDGERS, takeUserStep, type UserStep } from './userSteps'

const DISK_FULL = 'The disk is full'

// `VELMO_BOOKS_RUNS=5000 npm test -- randomBooks` searches longer.
const numRuns = Number(process.env.VELMO_BOOKS_RUNS ?? 40)

useTestDatabase()

/** How many more records can be written before the disk is full. */
let writesLeft = Number.POSITIVE_INFINITY

beforeEach(() => {
  const database = getDatabase()
  database.function('count_write', () => {
    if (writesLeft-- === 0) throw new Error(DISK_FULL)
    return null
  })
  for (const ledger in LEDGERS) {
    for (const write of ['INSERT', 'UPDATE']) {
      database.exec(
        `CREATE TEMP TRIGGER ${write}_${ledger} BEFORE ${write} ON main.${ledger} BEGIN SELECT count_write(); END`,
      )
    }
  }
  createCashAccount({ name: 'Bank', account_type: 'banka', opening_balance_kurus: 70_00 })
  createCariAccount({ name: 'Customer', account_type: 'customer' })
  createCariAccount({
    name: 'Agency',
    account_type: 'agency',
    opening_balance_kurus: 100_00,
    opening_balance_type: 'credit',
  })
})

it('keeps the books right through anything that users do', { timeout: 600_000 }, () => {
  // Without the bias most sequences would be too short to lead anywhere.
  const sequence = fc.noBias(
    fc.array(fc.tuple(anyUserStep, fc.option(fc.nat({ max: 8 }))), { minLength: 1, maxLength: 100, size: 'max' }),
  )
  fc.assert(
    fc.property(sequence, steps => {
      const database = getDatabase()
      database.exec('BEGIN')
      try {
        for (const [step, writesUntilDiskIsFull] of steps) {
          // Half of a step must never stay. The user makes room and tries again.
          if (takeOrLeave(step, writesUntilDiskIsFull)?.includes(DISK_FULL)) takeOrLeave(step)
          checkBooks()
        }
        cancelEverything()
      } finally {
        database.exec('ROLLBACK')
      }
    }),
    { numRuns },
  )
})

/** Answers why the program refused the step, after seeing that the refusal has changed nothing. */
function takeOrLeave(step: UserStep, writesUntilDiskIsFull: number | null = null): string | undefined {
  const before = ledgers()
  writesLeft = writesUntilDiskIsFull ?? Number.POSITIVE_INFINITY
  try {
    takeUserStep(step)
    return undefined
  } catch (refusal) {
    const { message } = refusal as Error
    if (ledgers() !== before) throw new Error(`This failed, but the books have changed: ${message}`, { cause: refusal })
    return message
  } finally {
    writesLeft = Number.POSITIVE_INFINITY
  }
}

function ledgers(): string {
  return JSON.stringify(Object.keys(LEDGERS).map(ledger => statement(`SELECT * FROM ${ledger}`).all()))
}

/** Takes back all that can be taken back, each thing on the road that owns it; only the opening balances are left. */
function cancelEverything(): void {
  for (const id of idsOf('checks WHERE is_deleted = 0')) softDeleteCheck(id)
  bulkCancelCashTransactions(idsOf('cash_transactions'))
  for (const id of idsOf(`cari_transactions WHERE is_deleted = 0 AND transaction_type <> 'opening'`)) {
    cancelCariTransaction(id)
  }
  checkBooks()
  const cash = getCashBalance()
  expect(cash.balanceKurus).toBe(cash.openingKurus)
  for (const account of listCariAccounts()) {
    expect(account.balance.netKurus - openingKurus(account), `balance of ${account.name}`).toBe(0)
  }
}

function idsOf(rows: string): number[] {
  return statement<{ id: number }>(`SELECT id FROM ${rows}`)
    .all()
    .map(({ id }) => id)
}

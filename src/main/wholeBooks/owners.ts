import assert from 'node:assert/strict'
import fc from 'fast-check'
import type { CashEntryInput, CashTransaction } from '../../shared/api/kasa'
import { getDatabase } from '../database/db'
import { addDays } from '../utils/dateUtils'
import { type Area, type Change, type Claim, SHARED_LEDGERS, type SharedLedger, step } from './area'
import { AREAS } from './areas'
import { all, chosen, idsOf, pick, shown } from './choices'
import { isAccepted, page } from './page'

/** A live row of a shared ledger has one owner or none, and the ledger's own screen leaves it to that owner. */

/** One request of a ledger's own screen, aimed at a row that has an owner. */
interface Attempt {
  ledger: SharedLedger
  id: number
  claim: Claim
  change: Change
  send(): Promise<unknown>
}

/** Each changes one thing. The form has nothing to offer where the answer is null. */
const EDITS: Record<Exclude<Change, 'cancel'>, (row: CashTransaction) => Partial<CashEntryInput> | null> = {
  amount: row => ({ amount_kurus: row.amount_kurus + 1 }),
  type: row => ({ transaction_type: row.transaction_type === 'income' ? 'expense' : 'income' }),
  category: row => ({ category: row.category ? null : 'commission' }),
  date: row => ({ transaction_date: addDays(row.transaction_date, -20) }),
  description: row => ({ description: `${row.description ?? 'Checked'}!` }),
  paymentType: row => ({ payment_type: row.payment_type === 'card' ? 'cash' : 'card' }),
  cashAccount: row => ({ cash_account_id: shown('cash_accounts').find(id => id !== row.cash_account_id) }),
  account: row => relink('cari_account_id', row.related_cari_account_id, 'cari_accounts'),
  tour: row => relink('tour_id', row.tour_id, 'tours'),
  property: row =>
    row.payment_type === 'cek' ? null : relink('property_id', row.property_id, 'real_estate_properties'),
  rentMonth: row => (row.property_id ? { rent_period: row.rent_period === '2020-01' ? '2020-02' : '2020-01' } : null),
}

const CANCELS: Record<SharedLedger, ((id: number) => Promise<unknown>)[]> = {
  cash_transactions: [page.kasa.cancel, id => page.kasa.bulkCancel([id])],
  cari_transactions: [page.cari.cancelTransaction],
  stock_movements: [page.stok.movements.cancel],
}

/** What an owner allows is done for good here, so that its own rules are tried on the outcome. */
export const owners: Area = {
  steps: {
    changeOwnedRow: step({ row: pick, change: fc.nat() }, async ({ row, change }) => {
      const open = SHARED_LEDGERS.flatMap(ownedRows).filter(({ claim }) => claim.allows)
      const newestFirst = open.sort((a, b) => b.id - a.id)
      await chosen(attemptsOn(chosen(newestFirst, row)).filter(isAllowed), change).send()
    }),
  },
}

export function ownerFaults(): string[] {
  return SHARED_LEDGERS.flatMap(ledger => {
    const rowsById = Map.groupBy(ownedRows(ledger), row => row.id)
    // A cash row or a stock movement that nobody owns was entered by hand; an account's movement says so itself.
    const fewest = ledger === 'cari_transactions' ? 1 : 0
    return shown(ledger, 'is_cancelled = 0')
      .map(id => ({ id, count: rowsById.get(id)?.length ?? 0 }))
      .filter(({ count }) => count < fewest || count > 1)
      .map(({ id, count }) => `${ledger}: ${id} has ${count} owners`)
  })
}

/** Tries every edit and every cancel on every owned row. Just what its owner allows must get through. */
export async function checkOwnedRows(): Promise<void> {
  for (const attempt of SHARED_LEDGERS.flatMap(ownedRows).flatMap(attemptsOn)) {
    const { ledger, id, change, claim } = attempt
    const fault = isAllowed(attempt) ? 'is refused' : 'gets past its owner'
    assert.equal(
      await wouldChangeRow(attempt),
      isAllowed(attempt),
      `${ledger} ${id}: ${change} ${fault}: ${claim.rows}`,
    )
  }
}

export function claimsOn(ledger: SharedLedger): Claim[] {
  return Object.values(AREAS).flatMap(area => area.owns?.[ledger] ?? [])
}

export function ownedRows(ledger: SharedLedger) {
  const live = new Set(shown(ledger, 'is_cancelled = 0'))
  return claimsOn(ledger).flatMap(claim =>
    idsOf(claim.rows)
      .filter(id => live.has(id))
      .map(id => ({ ledger, id, claim })),
  )
}

function attemptsOn(owned: Omit<Attempt, 'change' | 'send'>): Attempt[] {
  const { ledger, id } = owned
  const cancels = CANCELS[ledger].map(cancel => ({ ...owned, change: 'cancel' as const, send: () => cancel(id) }))
  // Movements of accounts and of stock have no edit.
  if (ledger !== 'cash_transactions') return cancels
  const row = storedRow(owned) as CashTransaction
  const form = { ...row, cari_account_id: row.related_cari_account_id }
  const edits = Object.entries(EDITS).flatMap(([change, edit]) => {
    const edited = edit(row)
    return edited
      ? { ...owned, change: change as Change, send: () => page.kasa.update(id, { ...form, ...edited }) }
      : []
  })
  return [...cancels, ...edits]
}

function isAllowed({ claim, change }: Attempt): boolean {
  return claim.allows?.includes(change) ?? false
}

/** Tries it and takes it back. A request may also be accepted and leave the row as it is. */
async function wouldChangeRow(attempt: Attempt): Promise<boolean> {
  const content = () => JSON.stringify({ ...storedRow(attempt), updated_at: null })
  const before = content()
  getDatabase().exec('BEGIN')
  try {
    return (await isAccepted(attempt.send)) && content() !== before
  } finally {
    getDatabase().exec('ROLLBACK')
  }
}

function storedRow({ ledger, id }: { ledger: SharedLedger; id: number }): object {
  return all<object>(`SELECT * FROM ${ledger} WHERE id = ?`, id)[0]!
}

/** Takes a link away, or sets one where there is none. */
function relink(field: keyof CashEntryInput, linkedId: number | null, table: string) {
  const id = linkedId ? null : shown(table)[0]
  return id === undefined ? null : { [field]: id }
}

import type {
  BalanceType,
  CariTransactionType,
  OpenCariItem,
  SettlementAllocation,
  SettlementSide,
} from '../../../shared/api/cari'
import type { Done, DoneMany } from '../../../shared/api/contract'
import { inTransaction, statement } from '../../database/db'
import { t } from '../../i18n'
import { LIVE } from './balances'

interface Side {
  items: readonly CariTransactionType[]
  settler: CariTransactionType
  /** The opening balance is an item of the side that the account's card names. */
  opening: BalanceType
}

const SIDES = ['receivable', 'payable'] as const
const SETTLEMENT_SIDES: Readonly<Record<SettlementSide, Side>> = {
  receivable: { items: ['debt', 'adjustment'], settler: 'collection', opening: 'debt' },
  payable: { items: ['credit'], settler: 'payment', opening: 'credit' },
}

export const SIDE_BY_SETTLER: { readonly [type in CariTransactionType]?: SettlementSide } = {
  collection: 'receivable',
  payment: 'payable',
}

/** Oldest first. The opening row leads whatever its date, which is only the moment it was written. */
const SETTLEMENT_ORDER = `transaction_type = 'opening' DESC, transaction_date, id`

interface Movement {
  id: number
  transaction_type: CariTransactionType
  amount_kurus: number
  settled_amount_kurus: number
}

let accountsToSettle: Set<number> | null = null

/**
 * Runs a bulk action in one transaction and settles each account it touched once, at its end, instead of after every
 * cancelled movement. The settlement at the end is oldest first, so allocations chosen by hand don't survive it.
 */
export function settleAccountsOnce<T>(work: () => T): T {
  if (accountsToSettle) return work()
  const touched = new Set<number>()
  return inTransaction(() => {
    accountsToSettle = touched
    let result: T
    try {
      result = work()
    } finally {
      accountsToSettle = null
    }
    for (const accountId of touched) rebuild(accountId)
    return result
  })
}

/** A bulk action on records, as one transaction. */
export function allOrNone(ids: readonly number[] | null | undefined, action: (id: number) => unknown): DoneMany {
  settleAccountsOnce(() => {
    for (const id of ids ?? []) action(id)
  })
  return { success: true, count: ids?.length ?? 0 }
}

/** Settles the whole account again from scratch, oldest first. */
export function recalculateSettlements(cariAccountId: number): Done {
  if (accountsToSettle) accountsToSettle.add(cariAccountId)
  else inTransaction(() => rebuild(cariAccountId))
  return { success: true }
}

export function getOpenCariItems(cariAccountId: number, side: SettlementSide = 'receivable'): OpenCariItem[] {
  if (!Object.hasOwn(SETTLEMENT_SIDES, side)) throw new Error(t('errCore.cari_match_side_invalid'))
  return statement<OpenCariItem>(`
    SELECT id, transaction_type, transaction_date, due_date, description, amount_kurus, settled_amount_kurus,
      amount_kurus - settled_amount_kurus AS remaining_kurus
    FROM cari_transactions
    WHERE cari_account_id = ? AND ${LIVE} AND ${isItemOf(side)} AND amount_kurus > settled_amount_kurus
    ORDER BY ${SETTLEMENT_ORDER}`).all(cariAccountId)
}

/** Spreads a new collection or payment over the chosen items, or over the oldest ones when none were chosen. */
export function applySettlement(
  cariAccountId: number,
  side: SettlementSide,
  amountKurus: number,
  allocations?: readonly SettlementAllocation[] | null,
): void {
  const openItems = getOpenCariItems(cariAccountId, side)
  const addSettled = statement(
    'UPDATE cari_transactions SET settled_amount_kurus = settled_amount_kurus + ? WHERE id = ?',
  )
  let pool = amountKurus
  for (const { item, capKurus } of settlementTargets(openItems, allocations)) {
    if (pool === 0) break
    const part = Math.min(pool, capKurus, item.remaining_kurus)
    if (part === 0) continue
    addSettled.run(part, item.id)
    item.remaining_kurus -= part
    pool -= part
  }
}

/** A new item is closed by what was paid in advance on its side; earlier allocations stay as they are. */
export function absorbAdvanceIntoNewItem(
  cariAccountId: number,
  type: CariTransactionType,
  transactionId: number,
  amountKurus: number,
): void {
  const side = SIDES.find(name => SETTLEMENT_SIDES[name].items.includes(type))
  if (!side) return
  const { advanceKurus } = statement<{ advanceKurus: number }>(`
    SELECT SUM(CASE
      WHEN transaction_type = '${SETTLEMENT_SIDES[side].settler}' THEN amount_kurus
      WHEN ${isItemOf(side)} THEN -settled_amount_kurus
      ELSE 0
    END) AS advanceKurus
    FROM cari_transactions WHERE cari_account_id = ? AND ${LIVE}`).get(cariAccountId)!
  if (advanceKurus > 0) setSettled(transactionId, Math.min(advanceKurus, amountKurus))
}

function settlementTargets(
  openItems: OpenCariItem[],
  allocations: readonly SettlementAllocation[] | null | undefined,
): { item: OpenCariItem; capKurus: number }[] {
  if (!allocations?.length) return openItems.map(item => ({ item, capKurus: item.remaining_kurus }))
  return allocations.flatMap(({ transaction_id, amount_kurus }) => {
    const item = openItems.find(({ id }) => id === Number(transaction_id))
    if (!item) return []
    const askedKurus = Number(amount_kurus)
    const isAmount = Number.isInteger(askedKurus) && askedKurus > 0
    return [{ item, capKurus: isAmount ? askedKurus : item.remaining_kurus }]
  })
}

function rebuild(cariAccountId: number): void {
  const movements = statement<Movement>(`
    SELECT id, transaction_type, amount_kurus, settled_amount_kurus
    FROM cari_transactions WHERE cari_account_id = ? AND ${LIVE} ORDER BY ${SETTLEMENT_ORDER}`).all(cariAccountId)
  const settled = settleOldestFirst(movements, openingSideOf(cariAccountId))
  statement(`
    UPDATE cari_transactions SET settled_amount_kurus = 0
    WHERE cari_account_id = ? AND settled_amount_kurus <> 0 AND NOT (${LIVE})`).run(cariAccountId)
  for (const { id, settled_amount_kurus: storedKurus } of movements) {
    const settledKurus = settled.get(id) ?? 0
    if (settledKurus !== storedKurus) setSettled(id, settledKurus)
  }
}

/** What each item has closed when every collection and payment goes to the oldest open items of its side. */
function settleOldestFirst(
  movements: readonly Movement[],
  openingSide: SettlementSide | undefined,
): Map<number, number> {
  const settled = new Map<number, number>()
  for (const side of SIDES) {
    const { items, settler } = SETTLEMENT_SIDES[side]
    let pool = 0
    for (const { transaction_type, amount_kurus } of movements) if (transaction_type === settler) pool += amount_kurus
    for (const { id, transaction_type, amount_kurus } of movements) {
      if (pool === 0) break
      const isItem = transaction_type === 'opening' ? side === openingSide : items.includes(transaction_type)
      if (!isItem) continue
      const part = Math.min(pool, amount_kurus)
      settled.set(id, part)
      pool -= part
    }
  }
  return settled
}

function openingSideOf(cariAccountId: number): SettlementSide | undefined {
  const account = statement<{ opening: BalanceType }>(
    'SELECT opening_balance_type AS opening FROM cari_accounts WHERE id = ?',
  ).get(cariAccountId)
  return SIDES.find(side => SETTLEMENT_SIDES[side].opening === account?.opening)
}

function setSettled(transactionId: number, settledKurus: number): void {
  statement('UPDATE cari_transactions SET settled_amount_kurus = ? WHERE id = ?').run(settledKurus, transactionId)
}

/** The condition under which a row of cari_transactions is an item of the side. */
function isItemOf(side: SettlementSide): string {
  const { items, opening } = SETTLEMENT_SIDES[side]
  return `(transaction_type IN (${items.map(type => `'${type}'`).join(', ')}) OR (transaction_type = 'opening' AND
    (SELECT opening_balance_type FROM cari_accounts WHERE id = cari_account_id) = '${opening}'))`
}

import assert from 'node:assert/strict'
import fc from 'fast-check'
import type { CariAccount, CariTransaction } from '../../../shared/api/cari'
import { type Area, step } from '../area'
import {
  all,
  amount,
  chosen,
  chosenOrNone,
  dayIn,
  daysFromToday,
  isLive,
  pick,
  shown,
  shownRows,
  totalKurus,
} from '../choices'
import { page } from '../page'

/** The descriptions by which movements posted by hand are known. */
const TYPED = 'typed'
const TYPED_WITH_CHOSEN_ITEM = 'typed, item chosen'
const IS_TYPED = `description IN ('${TYPED}', '${TYPED_WITH_CHOSEN_ITEM}')`

const opening = {
  opening_balance_kurus: fc.constantFrom(100_00, 50_00, 0),
  opening_balance_type: fc.constantFrom('debt', 'credit', 'none'),
} as const

export function accountAt(index: number): number {
  return chosen(shown('cari_accounts'), index)
}

export function accountOrNone(index: number | null): number | null {
  return chosenOrNone(shown('cari_accounts'), index)
}

export const cari: Area = {
  ledgers: { cari_accounts: 'is_deleted', cari_transactions: 'is_cancelled' },

  async prepare() {
    await page.cari.create({ name: 'Customer', account_type: 'customer' })
    await page.cari.create({
      name: 'Agency',
      account_type: 'agency',
      opening_balance_kurus: 100_00,
      opening_balance_type: 'credit',
    })
  },

  steps: {
    openAccount: step({ ...opening, account_type: fc.constantFrom('customer', 'supplier', 'agency') }, card =>
      page.cari.create({ ...card, name: `Account ${shown('cari_accounts').length + 1}` }),
    ),
    changeOpening: step({ account: pick, ...opening }, ({ account, ...card }) =>
      page.cari.update(accountAt(account), card),
    ),
    switchAccount: step({ account: pick, is_active: fc.boolean() }, ({ account, is_active }) =>
      page.cari.update(accountAt(account), { is_active }),
    ),
    deleteAccounts: step({ accounts: fc.array(pick, { minLength: 1, maxLength: 2 }) }, ({ accounts }) =>
      accounts.length === 1 ? page.cari.delete(accountAt(accounts[0]!)) : page.cari.bulkDelete(accounts.map(accountAt)),
    ),
    postMovement: step(
      {
        account: pick,
        transaction_type: fc.constantFrom('debt', 'credit', 'collection', 'payment', 'adjustment'),
        amount_kurus: amount,
        days: daysFromToday,
        daysToPay: fc.constantFrom(null, 0, 30, 45),
      },
      ({ account, days, daysToPay, ...movement }) =>
        page.cari.createTransaction({
          ...movement,
          cari_account_id: accountAt(account),
          transaction_date: dayIn(days),
          due_date: daysToPay === null ? null : dayIn(days + daysToPay),
          description: TYPED,
        }),
    ),
    /** Pays half of an open item that the user chose in place of the oldest. */
    settleItem: step(
      { account: pick, side: fc.constantFrom('receivable', 'payable'), item: pick, amount_kurus: amount },
      async ({ account, side, item, amount_kurus }) => {
        const cari_account_id = accountAt(account)
        const open = chosen(await page.cari.listOpenItems(cari_account_id, side), item)
        const askedKurus = Math.ceil(open.remaining_kurus / 2)
        await page.cari.createTransaction({
          cari_account_id,
          transaction_type: side === 'receivable' ? 'collection' : 'payment',
          amount_kurus,
          description: TYPED_WITH_CHOSEN_ITEM,
          allocations: [{ transaction_id: open.id, amount_kurus: askedKurus }],
        })
        const left = (await page.cari.listOpenItems(cari_account_id, side)).find(({ id }) => id === open.id)
        assert.equal(open.remaining_kurus - (left?.remaining_kurus ?? 0), Math.min(amount_kurus, askedKurus))
      },
    ),
    cancelMovement: step({ movement: pick }, ({ movement }) =>
      page.cari.cancelTransaction(chosen(shownRows('cari_transactions'), movement)),
    ),
  },

  owns: {
    cari_transactions: [
      { rows: `SELECT id FROM cari_transactions WHERE transaction_type = 'opening'` },
      { rows: `SELECT id FROM cari_transactions WHERE ${IS_TYPED}`, allows: ['cancel'] },
    ],
  },

  faults: {
    'a movement taken back that is still settled': `
      SELECT id FROM cari_transactions WHERE (is_cancelled = 1 OR is_deleted = 1) AND settled_amount_kurus <> 0`,
    'an item settled beyond its amount': `
      SELECT id FROM cari_transactions WHERE settled_amount_kurus NOT BETWEEN 0 AND amount_kurus`,
    'an opening row that differs from its card': `
      SELECT movement.id FROM cari_transactions movement JOIN cari_accounts account ON account.id = cari_account_id
      WHERE transaction_type = 'opening' AND is_cancelled = 0 AND movement.is_deleted = 0
        AND (amount_kurus <> opening_balance_kurus OR opening_balance_type = 'none')`,
    'a live movement of a deleted account': `
      SELECT movement.id FROM cari_transactions movement JOIN cari_accounts account ON account.id = cari_account_id
      WHERE account.is_deleted = 1 AND movement.is_deleted = 0 AND is_cancelled = 0 AND transaction_type <> 'opening'`,
  },

  async check() {
    const rows = all<CariTransaction>('SELECT * FROM cari_transactions')
    for (const account of await page.cari.list({})) {
      const own = rows.filter(row => row.cari_account_id === account.id)
      const live = own.filter(isLive)
      const sum = (...types: string[]) => totalKurus(live.filter(row => types.includes(row.transaction_type)))
      const netKurus = openingKurus(account) + sum('debt', 'adjustment', 'payment') - sum('collection', 'credit')
      assert.equal(account.balance.netKurus, netKurus, `balance of ${account.name}`)

      // An item chosen by hand leaves an advance beside open items.
      const isOldestFirst = !own.some(row => row.description === TYPED_WITH_CHOSEN_ITEM)
      checkSettlement(live, account, ['debt', 'adjustment'], 'collection', isOldestFirst)
      checkSettlement(live, account, ['credit'], 'payment', isOldestFirst)
    }
  },

  async takeBack() {
    for (const id of shown('cari_transactions', `is_cancelled = 0 AND transaction_type <> 'opening'`)) {
      await page.cari.cancelTransaction(id)
    }
    for (const account of await page.cari.list({})) {
      assert.equal(account.balance.netKurus - openingKurus(account), 0, `balance of ${account.name}`)
    }
  },
}

function openingKurus({ opening_balance_type, opening_balance_kurus }: CariAccount): number {
  return { none: 0, debt: opening_balance_kurus, credit: -opening_balance_kurus }[opening_balance_type]
}

function checkSettlement(
  live: CariTransaction[],
  account: CariAccount,
  itemTypes: string[],
  settler: 'collection' | 'payment',
  isOldestFirst: boolean,
): void {
  const openingIsItem = account.opening_balance_type === itemTypes[0]
  const items = live.filter(row =>
    row.transaction_type === 'opening' ? openingIsItem : itemTypes.includes(row.transaction_type),
  )
  const settledKurus = items.reduce((sum, item) => sum + item.settled_amount_kurus, 0)
  const spreadKurus = totalKurus(live.filter(row => row.transaction_type === settler))
  const what = `settled by the ${settler}s of ${account.name}`
  if (isOldestFirst) assert.equal(settledKurus, Math.min(spreadKurus, totalKurus(items)), what)
  else assert(settledKurus <= spreadKurus, what)
}

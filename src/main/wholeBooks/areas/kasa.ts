import assert from 'node:assert/strict'
import fc from 'fast-check'
import type { CashEntryInput, CashTransaction } from '../../../shared/api/kasa'
import { t } from '../../i18n'
import { type Area, DETAILS, step } from '../area'
import {
  all,
  amount,
  chosen,
  chosenOrNone,
  dayIn,
  daysFromToday,
  isLive,
  optionalPick,
  pick,
  picks,
  shown,
  shownRows,
  totalKurus,
} from '../choices'
import { DISK_FULL } from '../disk'
import { page, Refusal } from '../page'
import { accountOrNone } from './cari'

const money = {
  transaction_type: fc.constantFrom('income', 'expense'),
  amount_kurus: amount,
  account: optionalPick,
  cashAccount: fc.option(pick, { freq: 2 }),
} as const
const entry = fc.record({
  ...money,
  days: daysFromToday,
  payment_type: fc.constantFrom('cash', 'cek', 'card', 'cek', 'transfer', null),
})
type Entry = typeof entry extends fc.Arbitrary<infer Values> ? Values : never

export function cashAccountOrNone(index: number | null): number | null {
  return chosenOrNone(shown('cash_accounts', 'is_active = 1'), index)
}

export const kasa: Area = {
  mixesWith: ['cari'],
  ledgers: { cash_transactions: 'is_cancelled', recurring_transactions: 'is_deleted' },

  async prepare() {
    await page.kasa.accounts.create({ name: 'Bank', account_type: 'banka', opening_balance_kurus: 70_00 })
  },

  steps: {
    enterCash: step(
      { entry, accrue_payable: fc.constantFrom(false, false, true) },
      async ({ entry, accrue_payable }) => {
        const input = { ...inputOf(entry), accrue_payable }
        const saved = await (input.cari_account_id ? page.kasa.createLinked(input) : page.kasa.create(input))
        const isPosted = 'related_cari_transaction_id' in saved && saved.related_cari_transaction_id !== null
        assert.equal(isPosted, input.cari_account_id !== null, 'an entry is posted to the account that it names')
        if (input.cash_account_id) assert.equal(saved.cash_account_id, input.cash_account_id)
      },
      { weight: 4 },
    ),
    editCash: step({ row: pick, entry }, async ({ row, entry }) => {
      const before = (await page.kasa.get(rowAt(row)))!
      const input = inputOf(entry)
      const after = await page.kasa.update(before.id, input)
      assert.equal(after.cash_account_id, input.cash_account_id ?? before.cash_account_id, 'where the money lies')
    }),
    cancelCash: step({ row: pick }, ({ row }) => page.kasa.cancel(rowAt(row))),
    cancelManyCash: step({ rows: picks }, ({ rows }) => page.kasa.bulkCancel(rows.map(rowAt))),
    createTemplate: step(money, ({ account, cashAccount, ...template }) =>
      page.kasa.recurring.create({
        ...template,
        name: 'Rent',
        day_of_month: 1,
        cari_account_id: accountOrNone(account),
        cash_account_id: cashAccountOrNone(cashAccount),
      }),
    ),
    postTemplate: step({ template: pick }, ({ template }) => postTemplate(template)),
    deleteTemplate: step({ template: pick }, ({ template }) =>
      page.kasa.recurring.delete(chosen(shown('recurring_transactions'), template)),
    ),
  },

  owns: {
    cash_transactions: [
      // An expense that was written together with an agency's credit.
      {
        rows: 'SELECT related_cash_transaction_id FROM cari_transactions',
        allows: ['cancel', ...DETAILS, 'date', 'tour', 'property', 'rentMonth'],
      },
    ],
    cari_transactions: [
      { rows: 'SELECT related_cari_transaction_id FROM cash_transactions' },
      { rows: 'SELECT id FROM cari_transactions WHERE related_cash_transaction_id IS NOT NULL' },
    ],
  },

  faults: {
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
  },

  async check() {
    const rows = all<CashTransaction>('SELECT * FROM cash_transactions').filter(isLive)
    const balanceOf = (own: CashTransaction[]) =>
      totalKurus(own.filter(row => row.transaction_type === 'income')) -
      totalKurus(own.filter(row => row.transaction_type === 'expense'))
    let openingsKurus = 0
    for (const { id, name, opening_balance_kurus } of await page.kasa.accounts.listAll()) {
      openingsKurus += opening_balance_kurus
      const own = rows.filter(row => row.cash_account_id === id)
      const { balanceKurus } = await page.kasa.balance(id)
      assert.equal(balanceKurus, opening_balance_kurus + balanceOf(own), `balance of ${name}`)
    }
    assert.equal((await page.kasa.balance()).balanceKurus, openingsKurus + balanceOf(rows), 'balance of all cash')
  },

  async takeBack() {
    const rows = shown('cash_transactions')
    if (rows.length > 0) await page.kasa.bulkCancel(rows)
    const { balanceKurus, openingKurus } = await page.kasa.balance()
    assert.equal(balanceKurus, openingKurus)
  },
}

function rowAt(index: number): number {
  return chosen(shownRows('cash_transactions'), index)
}

function inputOf({ account, cashAccount, days, ...entry }: Entry): CashEntryInput {
  return {
    ...entry,
    transaction_date: dayIn(days),
    check_drawer: 'Yıldız İnşaat',
    cari_account_id: accountOrNone(account),
    cash_account_id: cashAccountOrNone(cashAccount),
  }
}

async function postTemplate(index: number): Promise<void> {
  const template = chosen(await page.kasa.recurring.list({}), index)
  const { errors, items } = await page.kasa.recurring.generate([template.id])
  for (const { message } of errors) {
    // The answer words every failure alike, so the ones that may happen are named here.
    assert(
      [DISK_FULL, t('errCore.kasa_cari_not_found')].some(reason => message.includes(reason)),
      message,
    )
    throw new Refusal(message)
  }
  for (const { cash_transaction_id } of items) {
    const row = await page.kasa.get(cash_transaction_id)
    if (template.cash_account_id) assert.equal(row?.cash_account_id, template.cash_account_id)
  }
  const due = await page.kasa.recurring.pending()
  assert(!due.some(({ id }) => id === template.id), 'a month that was posted is due again')
}

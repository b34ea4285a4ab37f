import { describe, expect, it, vi } from 'vitest'
import type { CariTransactionType, SettlementAllocation } from '../../../shared/api/cari'
import { statement } from '../../database/db'
import { setLanguage, t } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import {
  bulkDeleteCariAccounts,
  cancelCariTransaction,
  createCariAccount,
  createCariTransaction,
  getCariAccountById,
  getCariBalance,
  getOpenCariItems,
  listCariAccounts,
  listCariTransactions,
  settleAccountsOnce,
  softDeleteCariAccount,
  updateCariAccount,
} from './cariService'

useTestDatabase()

/** An account and a short way to post to it; the day is one of May 2026. */
function openAccount(card: Partial<Parameters<typeof createCariAccount>[0]> = {}) {
  const { id } = createCariAccount({ name: 'Yıldız Market', ...card })
  const post = (
    transaction_type: CariTransactionType,
    amount_kurus: number,
    day = 1,
    allocations?: SettlementAllocation[],
  ) =>
    createCariTransaction({
      cari_account_id: id,
      transaction_type,
      amount_kurus,
      transaction_date: `2026-05-${String(day).padStart(2, '0')}`,
      allocations,
    }).id
  /** [amount, settled] of every live item and settler, in the order written. */
  const settled = () =>
    listCariTransactions(id, { status: 'active' })
      .sort((a, b) => a.id - b.id)
      .map(row => [row.amount_kurus, row.settled_amount_kurus])
  return { id, post, settled, net: () => getCariBalance(id).netKurus }
}

describe('settlement', () => {
  it('closes the oldest items first and opens them again when the collection is cancelled', () => {
    const { post, settled, net } = openAccount()
    post('debt', 500, 10)
    post('debt', 1000, 1)
    const collection = post('collection', 1200, 11)
    expect(settled()).toEqual([
      [500, 200],
      [1000, 1000],
      [1200, 0],
    ])
    expect(net()).toBe(300)
    cancelCariTransaction(collection)
    expect(settled()).toEqual([
      [500, 0],
      [1000, 0],
    ])
    expect(net()).toBe(1500)
  })

  it('gives a chosen item its part, keeps the rest as an advance for the next one, and forgets choices on a rebuild', () => {
    const { post, settled } = openAccount()
    post('debt', 1000)
    const chosen = post('debt', 500, 10)
    post('collection', 600, 11, [{ transaction_id: chosen, amount_kurus: 500 }])
    const next = post('debt', 400, 12)
    expect(settled()).toEqual([
      [1000, 0],
      [500, 500],
      [600, 0],
      [400, 100],
    ])
    cancelCariTransaction(next)
    expect(settled()).toEqual([
      [1000, 600],
      [500, 0],
      [600, 0],
    ])
  })

  it.each([
    ['an item named twice takes only what it has open', (item: number) => [item, item].map(id => [id, 300]), 300],
    ['an amount that is none means the whole item', (item: number) => [[item, 0.5]], 300],
    ['a smaller amount is kept', (item: number) => [[item, 120]], 120],
    ['an unknown item leaves everything an advance', () => [[999, 300]], 0],
  ])('with chosen items: %s', (_, choose, expected) => {
    const { post, settled } = openAccount()
    const item = post('debt', 300)
    const allocations = choose(item).map(([transaction_id, amount_kurus]) => ({
      transaction_id: transaction_id!,
      amount_kurus,
    }))
    post('collection', 500, 2, allocations)
    expect(settled()).toEqual([
      [300, expected],
      [500, 0],
    ])
  })

  it('keeps what we owe apart from what we are owed', () => {
    const { id, post, net } = openAccount()
    post('credit', 1000)
    post('debt', 700)
    post('payment', 400)
    expect(getOpenCariItems(id, 'payable').map(item => item.remaining_kurus)).toEqual([600])
    expect(getOpenCariItems(id, 'receivable').map(item => item.remaining_kurus)).toEqual([700])
    expect(net()).toBe(100)
  })

  it('settles the opening balance before older debts and moves it to the other side with the card', () => {
    const { id, post, settled, net } = openAccount({ opening_balance_kurus: 800, opening_balance_type: 'debt' })
    post('debt', 300)
    post('collection', 900)
    expect(settled()).toEqual([
      [800, 800],
      [300, 100],
      [900, 0],
    ])
    expect(net()).toBe(200)

    updateCariAccount(id, { opening_balance_type: 'credit' })
    expect(settled()).toEqual([
      [800, 0],
      [300, 300],
      [900, 0],
    ])
    expect(getOpenCariItems(id, 'payable').map(item => item.remaining_kurus)).toEqual([800])
    expect(net()).toBe(-1400)
    post('payment', 1000)
    expect(settled()[0]).toEqual([800, 800])
  })

  it('settles each account once after a bulk action, and not at all when the action fails', () => {
    const { post, settled } = openAccount()
    post('debt', 1000)
    const collections = [post('collection', 300), post('collection', 400), post('collection', 200)]
    const cancelTwo = () => {
      for (const id of collections.slice(0, 2)) cancelCariTransaction(id)
    }
    expect(() =>
      settleAccountsOnce(() => {
        cancelTwo()
        throw new Error('stop')
      }),
    ).toThrow('stop')
    expect(settled()[0]).toEqual([1000, 900])

    settleAccountsOnce(cancelTwo)
    expect(settled()).toEqual([
      [1000, 200],
      [200, 0],
    ])
    cancelCariTransaction(collections[2]!)
    expect(settled()).toEqual([[1000, 0]])
  })
})

describe('account card', () => {
  const openingRows = (id: number) =>
    statement(
      'SELECT amount_kurus, description, is_deleted FROM cari_transactions WHERE cari_account_id = ? ORDER BY id',
    ).all(id)

  it('shows the opening balance as one row that follows the card and never counts twice', () => {
    setLanguage('en')
    const { id, net } = openAccount({ opening_balance_kurus: 150_000, opening_balance_type: 'debt' })
    expect(net()).toBe(150_000)
    updateCariAccount(id, { opening_balance_kurus: 90_000, opening_balance_type: 'credit' })
    expect(getCariBalance(id)).toEqual({ netKurus: -90_000, amountKurus: 90_000, type: 'credit' })
    expect(openingRows(id)).toEqual([{ amount_kurus: 90_000, description: 'Opening balance', is_deleted: 0 }])
    const opening = listCariTransactions(id)[0]!.id
    expect(() => cancelCariTransaction(opening, { byUser: true })).toThrow(t('errCore.cari_opening_cancel'))
    updateCariAccount(id, { opening_balance_kurus: 0 })
    expect(getCariBalance(id).type).toBe('none')
    expect(openingRows(id)).toEqual([{ amount_kurus: 90_000, description: 'Opening balance', is_deleted: 1 }])
  })

  it.each([
    ['cari_name_required', { name: '  ' }],
    ['cari_type_invalid', { account_type: 'friend' as never }],
    ['cari_opening_type_invalid', { opening_balance_type: 'both' as never }],
    ['cari_opening_amount_invalid', { opening_balance_kurus: -1, opening_balance_type: 'debt' }],
    ['cari_opening_amount_invalid', { opening_balance_kurus: 4111_1111_1111_1111 * 100, opening_balance_type: 'debt' }],
    ['cari_opening_type_required', { opening_balance_kurus: 100 }],
  ] as const)('refuses with %s on create and update', (key, fields) => {
    expect(() => createCariAccount({ name: 'Ada', ...fields })).toThrow(t(`errCore.${key}`))
    const { id } = createCariAccount({ name: 'Ada' })
    expect(() => updateCariAccount(id, fields)).toThrow(t(`errCore.${key}`))
  })

  it('changes only the fields it is given; emptied ones become null', () => {
    const { id } = openAccount({ phone: '0555', email: 'a@b.c' })
    expect(updateCariAccount(id, { is_active: false })).toMatchObject({ phone: '0555', email: 'a@b.c', is_active: 0 })
    expect(updateCariAccount(id, { phone: '' })).toMatchObject({ phone: null, email: 'a@b.c', is_active: 0 })
    // A card from before the side was asked for can still be renamed.
    statement('UPDATE cari_accounts SET opening_balance_kurus = 500 WHERE id = ?').run(id)
    expect(updateCariAccount(id, { name: ' Ay ' }).name).toBe('Ay')
    expect(() => updateCariAccount(id, { opening_balance_kurus: 500 })).toThrow(t('errCore.cari_opening_type_required'))
  })

  it('can be deleted by the user only when nothing depends on it, several at once or none', () => {
    const free = openAccount({ name: 'Free' })
    free.post('debt', 100)
    cancelCariTransaction(listCariTransactions(free.id)[0]!.id)
    const busy = openAccount({ name: 'Busy' })
    busy.post('debt', 100)
    busy.post('collection', 100)
    const refusal = t('errCore.cari_delete_blocked', { name: 'Busy', reason: t('errCore.cari_blocker_transactions') })
    expect(() => bulkDeleteCariAccounts([free.id, busy.id], { guard: true })).toThrow(refusal)
    expect(getCariAccountById(free.id)).not.toBeNull()
    softDeleteCariAccount(free.id, { guard: true })
    expect(getCariAccountById(free.id)).toBeNull()
    expect(() => getCariBalance(free.id)).toThrow(t('errCore.cari_cari_not_found'))
  })
})

describe('account list', () => {
  it('finds accounts by name, state and creation day with their balances, newest first', () => {
    vi.useFakeTimers({ now: new Date('2026-05-01T22:30:00Z') })
    const first = openAccount({ name: 'IŞIK Gıda', opening_balance_kurus: 50, opening_balance_type: 'credit' })
    vi.useRealTimers()
    first.post('debt', 200)
    first.post('adjustment', 7)
    cancelCariTransaction(first.post('payment', 1000))
    const second = openAccount({ name: '100% Işık', is_active: false })
    const found = (filters: Parameters<typeof listCariAccounts>[0]) => listCariAccounts(filters).map(({ id }) => id)
    expect(found({ search: 'ışık' })).toEqual([second.id, first.id])
    expect(found({ search: '%' })).toEqual([second.id])
    expect(found({ is_active: true })).toEqual([first.id])
    expect(found({ date_from: '2026-05-02', date_to: '2026-05-02' })).toEqual([first.id])
    expect(found({ date_to: '2026-05-01' })).toEqual([])
    expect(listCariAccounts()[1]!.balance).toEqual({ netKurus: 157, amountKurus: 157, type: 'debt' })
  })
})

describe('movement', () => {
  it.each([0, -5, 1.5, 2 ** 53, 'abc'])('refuses %s as an amount', amount => {
    const { post } = openAccount()
    expect(() => post('debt', amount as number)).toThrow(t('errCore.cari_amount_number'))
  })

  it('belongs to the record it was written for and is cancelled by the user only without one', () => {
    const { id, post } = openAccount()
    const movement = post('debt', 100)
    const now = '2026-05-01T00:00:00.000Z'
    const { lastInsertRowid: sale } = statement(`
      INSERT INTO sales (sale_no, cari_account_id, related_cari_transaction_id, sale_date, payment_type, created_at, updated_at)
      VALUES ('SAT-000001', ?, ?, '2026-05-01', 'cari', ?, ?)`).run(id, movement, now, now)
    const source = t('errCore.cari_source_sale', { no: 'SAT-000001' })
    expect(() => cancelCariTransaction(movement, { byUser: true })).toThrow(
      t('errCore.cari_sourced_cancel', { source }),
    )
    statement('UPDATE sales SET is_cancelled = 1 WHERE id = ?').run(sale)
    cancelCariTransaction(movement, { byUser: true })
    expect(listCariTransactions(id, { status: 'active' })).toEqual([])
  })

  it('of a rent month is free as long as nothing is collected for the month', () => {
    const { post } = openAccount()
    const movement = post('debt', 100)
    const now = '2026-05-01T00:00:00.000Z'
    const { lastInsertRowid: property } = statement(`
      INSERT INTO real_estate_properties (title, property_type, transaction_status, created_at, updated_at)
      VALUES ('Daire 3', 'daire', 'kiralandi', ?, ?)`).run(now, now)
    statement(`
      INSERT INTO real_estate_rent_periods (property_id, rent_period, period_total_kurus, cari_transaction_id, created_at)
      VALUES (?, '2026-05', 100, ?, ?)`).run(property, movement, now)
    const refusal = t('errCore.cari_sourced_cancel', { source: t('errCore.cari_source_emlak') })
    const cancel = () => cancelCariTransaction(movement, { byUser: true })
    const { lastInsertRowid: receipt } = statement(`
      INSERT INTO cash_transactions (transaction_type, amount_kurus, category, transaction_date, property_id, created_at, updated_at)
      VALUES ('income', 50, 'emlak_kira', '2026-05-09', ?, ?, ?)`).run(property, now, now)
    expect(cancel).toThrow(refusal)
    statement('UPDATE cash_transactions SET is_cancelled = 1 WHERE id = ?').run(receipt)
    expect(cancel()).toEqual({ success: true })
  })
})

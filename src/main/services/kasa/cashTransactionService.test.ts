import { describe, expect, it } from 'vitest'
import type { CashEntryInput } from '../../../shared/api/kasa'
import { getDatabase } from '../../database/db'
import { setLanguage, t } from '../../i18n'
import { insert } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { todayLocal } from '../../utils/dateUtils'
import { createCariAccount, createCariTransaction, getCariBalance, listCariTransactions } from '../cari/cariService'
import { createCheck, getCheckById, updateCheckStatus } from '../cek/checkService'
import { createCashAccount } from './cashAccountService'
import {
  bulkCancelCashTransactions,
  cancelCashTransaction,
  createCariLinkedCashTransaction,
  createCashTransaction,
  getCashBalance,
  getCashTransactionById,
  listCashTransactions,
  updateCashTransaction,
} from './cashService'
import { listCashPage } from './lists'

useTestDatabase()
setLanguage('en')

const USER = { byUser: true }
const INCOME = { transaction_type: 'income', amount_kurus: 12_550, transaction_date: '2026-03-10' } as const
const EXPENSE = { ...INCOME, transaction_type: 'expense' } as const
const CHEQUE = { payment_type: 'cek', check_drawer: 'Ali Veli' } as const

const balanceKurus = () => getCashBalance().balanceKurus
const record = (table: string, row: Record<string, unknown>) => insert(getDatabase(), table, row)
/** The account's movements as they were written: type, amount, settled amount, and whether they still count. */
const movements = (cariId: number) =>
  listCariTransactions(cariId)
    .sort((a, b) => a.id - b.id)
    .map(row => [
      row.transaction_type,
      row.amount_kurus,
      row.settled_amount_kurus,
      row.is_cancelled ? 'cancelled' : 'live',
    ])
const account = (type: 'customer' | 'agency' = 'customer') =>
  createCariAccount({ name: 'Deniz', account_type: type }).id
const live = (id: number) => getCashTransactionById(id)?.is_cancelled === 0

describe('a new entry', () => {
  it('lands in the account that its payment type leads to', () => {
    const terminal = createCashAccount({ name: 'POS', account_type: 'pos' }).id
    createCashAccount({ name: 'POS 2', account_type: 'pos' })
    const bank = createCashAccount({ name: 'Banka', account_type: 'banka' }).id
    const accountOf = (data: CashEntryInput) => createCashTransaction(data).cash_account_id
    expect([
      accountOf({ ...INCOME, payment_type: 'card' }),
      accountOf({ ...INCOME, payment_type: 'transfer' }),
      accountOf({ ...INCOME, payment_type: 'cash' }),
      accountOf({ ...EXPENSE, payment_type: 'card' }),
      accountOf({ ...INCOME, payment_type: 'card', cash_account_id: bank }),
    ]).toEqual([terminal, bank, 1, 1, bank])
  })

  it('stays in its account until an edit names another one', () => {
    const bank = createCashAccount({ name: 'Banka', account_type: 'banka' }).id
    const { id } = createCashTransaction(INCOME)
    const balances = () => [1, bank].map(cashAccount => getCashBalance(cashAccount).balanceKurus)
    updateCashTransaction(id, { ...INCOME, cash_account_id: bank }, USER)
    expect(balances()).toEqual([0, 12_550])
    updateCashTransaction(id, INCOME, USER)
    expect(balances()).toEqual([0, 12_550])
  })

  it('keeps no more than the last four digits of a card', () => {
    const cardNos = ['4543 6000-1234 5678', '12', 'no digits'].map(
      card_no => createCashTransaction({ ...INCOME, card_no }).id,
    )
    expect(cardNos.map(id => getCashTransactionById(id)?.card_no)).toEqual(['5678', '12', null])
  })

  it.each<[string, Partial<Record<keyof CashEntryInput, unknown>>, Parameters<typeof t>[0]]>([
    ['another type', { transaction_type: 'gift' }, 'errCore.kasa_type_invalid'],
    ['half a kuruş', { amount_kurus: 10.5 }, 'errCore.kasa_amount_number'],
    ['no date', { transaction_date: '' }, 'errCore.kasa_date_required'],
    ['a property that is not there', { property_id: 9 }, 'errCore.kasa_property_not_found'],
    ['a rent receipt', { category: 'emlak_kira' }, 'errCore.kasa_emlak_category_use_emlak'],
    ['a cheque for a tour', { ...CHEQUE, tour_id: 1 }, 'errCore.kasa_cek_ref_unsupported'],
    ['a cheque without drawer', { payment_type: 'cek' }, 'errCore.cek_drawer_required'],
    ['an agency receipt', { category: 'turizm_acenta' }, 'errTravel.payment_use_agency'],
  ])('refuses %s and writes nothing', (_, data, key) => {
    expect(() => createCashTransaction({ ...INCOME, ...data } as CashEntryInput, USER)).toThrow(t(key))
    expect(listCashTransactions()).toEqual([])
  })
})

describe('an entry linked to an account', () => {
  it('settles the oldest debt, is replaced by an edit and gives everything back when cancelled', () => {
    const cari = account()
    createCariTransaction({ cari_account_id: cari, transaction_type: 'debt', amount_kurus: 20_000 })
    const { id } = createCariLinkedCashTransaction({ ...INCOME, cari_account_id: cari }, USER)
    expect(movements(cari)).toEqual([
      ['debt', 20_000, 12_550, 'live'],
      ['collection', 12_550, 0, 'live'],
    ])

    const edited = updateCashTransaction(id, { ...INCOME, amount_kurus: 5_000, cari_account_id: cari }, USER)
    expect(movements(cari)).toEqual([
      ['debt', 20_000, 5_000, 'live'],
      ['collection', 12_550, 0, 'cancelled'],
      ['collection', 5_000, 0, 'live'],
    ])
    expect(edited.related_cari_transaction_id).toBe(Math.max(...listCariTransactions(cari).map(row => row.id)))
    expect([balanceKurus(), getCariBalance(cari).netKurus]).toEqual([5_000, 15_000])

    cancelCashTransaction(id, USER)
    expect(cancelCashTransaction(id, USER)).toEqual({ success: true })
    expect([balanceKurus(), getCariBalance(cari).netKurus]).toEqual([0, 20_000])
    expect(() => updateCashTransaction(id, INCOME, USER)).toThrow(t('errCore.kasa_movement_cancelled_edit'))
  })

  it('gets its movement with the first edit when it was written without one, and loses it with its account', () => {
    const cari = account()
    const { id } = createCashTransaction({ ...EXPENSE, related_cari_account_id: cari })
    expect(movements(cari)).toEqual([])
    updateCashTransaction(id, { ...EXPENSE, cari_account_id: cari }, USER)
    expect(movements(cari)).toEqual([['payment', 12_550, 0, 'live']])
    expect(updateCashTransaction(id, EXPENSE, USER)).toMatchObject({
      related_cari_account_id: null,
      related_cari_transaction_id: null,
    })
    expect(movements(cari)).toEqual([['payment', 12_550, 0, 'cancelled']])
  })

  it('owes an agency its fee before paying it, and keeps the two together', () => {
    const agency = account('agency')
    const fee = { ...EXPENSE, cari_account_id: agency }
    const { id } = createCariLinkedCashTransaction({ ...fee, accrue_payable: true }, USER)
    expect(movements(agency)).toEqual([
      ['credit', 12_550, 12_550, 'live'],
      ['payment', 12_550, 0, 'live'],
    ])
    expect(() => updateCashTransaction(id, { ...fee, amount_kurus: 1 }, USER)).toThrow(t('errCore.kasa_accrual_edit'))
    updateCashTransaction(id, { ...fee, transaction_date: '2026-04-02', description: 'Komisyon' }, USER)
    expect(
      listCariTransactions(agency, { status: 'active' }).map(row => [row.transaction_date, row.description]),
    ).toEqual([
      ['2026-04-02', 'Komisyon'],
      ['2026-04-02', 'Komisyon'],
    ])
    expect(getCariBalance(agency).netKurus).toBe(0)
    cancelCashTransaction(id, USER)
    expect(listCariTransactions(agency, { status: 'active' })).toEqual([])
  })

  it('settles the fee after another payable once it is dated behind it', () => {
    const agency = account('agency')
    const fee = { ...EXPENSE, cari_account_id: agency }
    const { id } = createCariLinkedCashTransaction({ ...fee, accrue_payable: true }, USER)
    createCariTransaction({
      cari_account_id: agency,
      transaction_type: 'credit',
      amount_kurus: 10_000,
      transaction_date: '2026-03-20',
    })
    updateCashTransaction(id, { ...fee, transaction_date: '2026-04-02' }, USER)
    expect(movements(agency).filter(([type]) => type === 'credit')).toEqual([
      ['credit', 12_550, 2_550, 'live'],
      ['credit', 10_000, 10_000, 'live'],
    ])
  })

  it.each([
    ['income', 'agency', undefined, 'errCore.kasa_accrual_expense_only'],
    ['expense', 'customer', undefined, 'errCore.kasa_accrual_agency_only'],
    ['expense', 'agency', 'cek', 'errCore.kasa_cek_ref_unsupported'],
  ] as const)('refuses an accrual on an %s of a %s account paid by %s', (transaction_type, type, payment_type, key) => {
    const cari = account(type)
    const data = { ...INCOME, transaction_type, payment_type, cari_account_id: cari, accrue_payable: true }
    expect(() => createCariLinkedCashTransaction(data, USER)).toThrow(t(key))
    expect(movements(cari)).toEqual([])
  })
})

describe('an entry paid by cheque', () => {
  it('waits in the cheque register until the cheque is cleared', () => {
    const cari = account()
    const bank = createCashAccount({ name: 'Banka', account_type: 'banka' }).id
    const check = createCariLinkedCashTransaction(
      { ...INCOME, ...CHEQUE, cari_account_id: cari, cash_account_id: bank, category: 'sale' },
      USER,
    )
    expect(getCheckById(check.id)).toMatchObject({ check_type: 'received', status: 'pending', due_date: '2026-03-10' })
    expect(movements(cari)).toEqual([['collection', 12_550, 0, 'live']])
    expect(balanceKurus()).toBe(0)

    updateCheckStatus(check.id, 'cleared')
    expect(listCashTransactions()).toMatchObject([
      {
        amount_kurus: 12_550,
        category: 'sale',
        cash_account_id: bank,
        transaction_date: todayLocal(),
        check_sourced: 1,
      },
    ])
    expect(movements(cari)).toHaveLength(1)
  })

  it('leaves no collection behind when the cheque is refused', () => {
    const cari = account()
    const data = { ...INCOME, payment_type: 'cek', cari_account_id: cari } as const
    expect(() => createCariLinkedCashTransaction(data, USER)).toThrow(t('errCore.cek_drawer_required'))
    expect(movements(cari)).toEqual([])
  })

  it('lets the user change only the description of the money it brought', () => {
    const check = createCheck({
      check_type: 'issued',
      amount_kurus: 900,
      issue_date: '2026-03-01',
      due_date: '2026-03-02',
    })
    const id = updateCheckStatus(check.id, 'cleared').cash_transaction_id!
    // Rows of older releases carry no payment type.
    getDatabase().prepare('UPDATE cash_transactions SET payment_type = NULL WHERE id = ?').run(id)
    const [row] = listCashTransactions({ payment_type: 'cek' })
    expect(row).toMatchObject({ id, payment_type: 'cek' })
    const same = { ...row!, description: 'Kira çeki' }
    expect(updateCashTransaction(id, same, USER).description).toBe('Kira çeki')
    for (const change of [{ transaction_date: '2026-01-01' }, { amount_kurus: 1 }, { payment_type: 'cash' } as const]) {
      expect(() => updateCashTransaction(id, { ...same, ...change }, USER)).toThrow(
        t('errCore.kasa_check_sourced_edit'),
      )
    }
    expect(() => cancelCashTransaction(id, USER)).toThrow(t('errCore.kasa_check_sourced_cancel'))
  })
})

describe('rows that other records count on', () => {
  const sale = (cashId: number, sale_no: string | null = 'SAT-000007') =>
    record('sales', { sale_no, sale_date: '2026-03-10', payment_type: 'cash', related_cash_transaction_id: cashId })

  it('names the sale or the table and changes nothing, also in a bulk cancel', () => {
    const [free, sold, deposit] = [1, 2, 3].map(() => createCashTransaction(INCOME).id) as [number, number, number]
    sale(sold)
    const open_tab_id = record('open_tabs', { table_no: 'Bahçe 3', opened_at: '2026-03-10' })
    record('open_tab_payments', { open_tab_id, amount_kurus: 1, payment_type: 'cash', cash_transaction_id: deposit })
    const source = 'sale no. SAT-000007'
    expect(() => updateCashTransaction(sold, INCOME, USER)).toThrow(t('errCore.kasa_sourced_edit', { source }))
    expect(() => bulkCancelCashTransactions([free, sold], USER)).toThrow(t('errCore.kasa_sourced_cancel', { source }))
    expect(() => cancelCashTransaction(deposit, USER)).toThrow(
      t('errCore.kasa_tab_payment_sourced', { table: 'Bahçe 3' }),
    )
    expect([free, sold, deposit].every(live)).toBe(true)
    // The sale's own cancel comes without the user's option.
    expect(bulkCancelCashTransactions([free, sold, sold])).toEqual({ success: true, count: 3 })
    expect([free, sold, deposit].map(live)).toEqual([false, false, true])
  })

  it('lets a rent receipt move its date, but not a commission receipt', () => {
    const property_id = record('real_estate_properties', { title: 'Daire 4', property_type: 'daire' })
    const rent = { ...INCOME, category: 'emlak_kira', property_id, rent_period: '2026-03' }
    const commission = { ...INCOME, category: 'emlak_komisyon', property_id }
    const moved = { transaction_date: '2026-03-12' }
    const rentId = createCashTransaction(rent).id
    const { property_id: _, rent_period: __, ...form } = rent
    expect(updateCashTransaction(rentId, { ...form, ...moved }, USER)).toMatchObject({ ...rent, ...moved })
    const locked = t('errCore.kasa_emlak_row_locked')
    expect(() => updateCashTransaction(rentId, { ...rent, amount_kurus: 1 }, USER)).toThrow(locked)
    const commissionId = createCashTransaction(commission).id
    expect(() => updateCashTransaction(commissionId, { ...commission, ...moved }, USER)).toThrow(locked)
    const plainId = createCashTransaction(INCOME).id
    expect(() => updateCashTransaction(plainId, rent, USER)).toThrow(t('errCore.kasa_emlak_category_use_emlak'))
  })

  it('limits the payments of a travel record to what is due and keeps its status in line', () => {
    const hotel = record('hotel_reservations', {
      hotel_name: 'Deniz Otel',
      check_in_date: '2026-06-01',
      check_out_date: '2026-06-05',
      total_kurus: 20_000,
    })
    const status = () =>
      getDatabase().prepare('SELECT payment_status, paid_date FROM hotel_reservations WHERE id = ?').raw().get(hotel)
    const payment = { ...INCOME, hotel_reservation_id: hotel }
    const { id } = createCashTransaction(payment, USER)
    expect(status()).toEqual(['kismi', null])
    expect(() => createCashTransaction(payment, USER)).toThrow(t('errTravel.payment_exceeds_remaining'))
    createCashTransaction({ ...payment, amount_kurus: 7_450, transaction_date: '2026-03-11' }, USER)
    expect(status()).toEqual(['odendi', '2026-03-11'])
    expect(() => createCashTransaction(payment, USER)).toThrow(t('errTravel.payment_nothing_due'))
    expect(() => updateCashTransaction(id, { ...payment, amount_kurus: 1 }, USER)).toThrow(
      t('errTravel.payment_edit_locked'),
    )
    cancelCashTransaction(id, USER)
    expect(status()).toEqual(['kismi', null])
  })
})

it('lists what the filters ask for, newest first', () => {
  const cari = createCariAccount({ name: 'IŞIK İnşaat' }).id
  const ids = {
    march: createCashTransaction({ ...INCOME, transaction_date: '2026-03-31T23:10:00', passenger_name: 'İPEK ILGAZ' })
      .id,
    linked: createCariLinkedCashTransaction({ ...EXPENSE, cari_account_id: cari, description: '100% pamuk' }).id,
    cancelled: createCashTransaction({ ...INCOME, transaction_date: '2026-03-01' }).id,
    april: createCashTransaction({ ...INCOME, transaction_date: '2026-04-01', payment_type: 'cash' }).id,
  }
  cancelCashTransaction(ids.cancelled)
  const found = (filters: Parameters<typeof listCashTransactions>[0]) =>
    listCashTransactions(filters).map(row => Object.entries(ids).find(([, id]) => id === row.id)![0])
  expect(found({})).toEqual(['april', 'march', 'linked'])
  expect(found({ date_from: '2026-03-01', date_to: '2026-03-31', show_cancelled: true })).toEqual([
    'march',
    'linked',
    'cancelled',
  ])
  expect(found({ cari_account_id: 'none' })).toEqual(['april', 'march'])
  expect(found({ cari_account_id: cari })).toEqual(['linked'])
  expect(found({ search: 'ışık inş' })).toEqual(['linked'])
  expect(found({ search: '0%' })).toEqual(['linked'])
  expect(found({ passenger_name: 'ipek ılgaz' })).toEqual(['march'])
  expect(found({ payment_type: 'cash', transaction_type: 'income' })).toEqual(['april'])

  const pageOf = (offset: number, limit: number) => {
    const { rows, total } = listCashPage({}, { offset, limit, isOldestFirst: true })
    return [rows.map(row => row.id), total]
  }
  expect([pageOf(0, 2), pageOf(2, 2), pageOf(0, 9)]).toEqual([
    [[ids.linked, ids.march], 3],
    [[ids.april], 3],
    [[ids.linked, ids.march, ids.april], 3],
  ])
})

import { describe, expect, it } from 'vitest'
import { statement } from '../../database/db'
import { setLanguage, t } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import { addDays, todayLocal } from '../../utils/dateUtils'
import {
  createCariAccount,
  createCariTransaction,
  getCariBalance,
  getOpenCariItems,
  listCariTransactions,
  softDeleteCariAccount,
} from '../cari/cariService'
import { createCashAccount, deactivateCashAccount } from '../kasa/cashAccountService'
import { createCariLinkedCashTransaction, getCashBalance } from '../kasa/cashService'
import {
  assertSettledCheckUnchanged,
  type CheckInput,
  createCheck,
  getCheckById,
  getUpcomingChecks,
  softDeleteCheck,
  updateCheck,
  updateCheckStatus,
} from './checkService'

useTestDatabase()

const TODAY = todayLocal()
const FIELDS = { check_type: 'received', amount_kurus: 500, issue_date: '2026-05-01', due_date: '2026-06-01' } as const

/** A customer who owes 800 and a supplier whom we owe 800. */
function openParties() {
  const open = (name: string, transaction_type: 'debt' | 'credit') => {
    const { id } = createCariAccount({ name })
    createCariTransaction({ cari_account_id: id, transaction_type, amount_kurus: 800, transaction_date: '2026-05-01' })
    return id
  }
  return { customer: open('Customer', 'debt'), supplier: open('Supplier', 'credit') }
}

/** The road a cheque comes by decides what it posts; every road starts from a customer who owes 800 or a supplier owed 800. */
const ROADS = {
  'manual received': ({ customer }) => createCheck({ ...FIELDS, cari_account_id: customer }).id,
  'manual issued': ({ supplier }) => createCheck({ ...FIELDS, check_type: 'issued', cari_account_id: supplier }).id,
  'cash income': ({ customer }) => cashBornCheck('income', customer),
  'cash expense': ({ supplier }) => cashBornCheck('expense', supplier),
  'cash income, account named later': ({ customer }) => {
    const { id } = createCheck({ ...FIELDS, source_type: 'income' })
    return updateCheck(id, { ...FIELDS, cari_account_id: customer }).id
  },
  'cash expense, account named later': ({ supplier }) => {
    const issued = { ...FIELDS, check_type: 'issued' } as const
    const { id } = createCheck({ ...issued, source_type: 'expense' })
    return updateCheck(id, { ...issued, cari_account_id: supplier }).id
  },
  sale: ({ customer }) => createCheck({ ...FIELDS, source_type: 'sale', cari_account_id: customer }).id,
  purchase: ({ supplier }) =>
    createCheck({ ...FIELDS, check_type: 'issued', source_type: 'purchase', cari_account_id: supplier }).id,
} satisfies Record<string, (parties: ReturnType<typeof openParties>) => number>

function cashBornCheck(transaction_type: 'income' | 'expense', cari_account_id: number): number {
  return createCariLinkedCashTransaction({
    transaction_type,
    cari_account_id,
    amount_kurus: 500,
    transaction_date: '2026-05-01',
    payment_type: 'cek',
    check_drawer: 'Ali',
    check_due_date: '2026-06-01',
  }).id
}

describe('the roads of a cheque of 500', () => {
  // [account balance, open amount of its debt or credit, cash balance]
  it.each([
    ['manual received', 'pending', [800, 800, 0]],
    ['manual received', 'cleared', [300, 300, 500]],
    ['manual received', 'bounced', [1300, 1300, 0]],
    ['manual received', 'cancelled', [800, 800, 0]],
    ['manual issued', 'cleared', [-300, 300, -500]],
    ['manual issued', 'bounced', [-800, 800, 0]],
    ['cash income', 'pending', [300, 300, 0]],
    ['cash income', 'cleared', [300, 300, 500]],
    ['cash income', 'bounced', [800, 800, 0]],
    ['cash income', 'cancelled', [800, 800, 0]],
    ['cash income, account named later', 'cleared', [300, 300, 500]],
    ['cash income, account named later', 'bounced', [800, 800, 0]],
    ['cash expense', 'pending', [-300, 300, 0]],
    ['cash expense', 'cleared', [-300, 300, -500]],
    ['cash expense', 'bounced', [-800, 800, 0]],
    ['cash expense', 'cancelled', [-800, 800, 0]],
    ['cash expense, account named later', 'cleared', [-300, 300, -500]],
    ['sale', 'cleared', [800, 800, 500]],
    ['sale', 'bounced', [1300, 1300, 0]],
    ['purchase', 'cleared', [-800, 800, -500]],
    ['purchase', 'bounced', [-800, 800, 0]],
  ] as const)('%s, %s, and nothing of it left after its deletion', (road, status, expected) => {
    const parties = openParties()
    const id = ROADS[road](parties)
    const account = getCheckById(id)!.cari_account_id!
    const state = () => [
      getCariBalance(account).netKurus,
      getOpenCariItems(account, account === parties.customer ? 'receivable' : 'payable').reduce(
        (sum, item) => sum + item.remaining_kurus,
        0,
      ),
      getCashBalance().balanceKurus,
    ]
    expect(updateCheckStatus(id, status).status).toBe(status)
    expect(state()).toEqual(expected)

    softDeleteCheck(id)
    expect(state()).toEqual([account === parties.customer ? 800 : -800, 800, 0])
    expect(softDeleteCheck(id)).toEqual({ success: true })
    expect(getCheckById(id)).toBeNull()
  })
})

describe('clearing', () => {
  it('books the money and the collection of today, linked both ways', () => {
    setLanguage('en')
    const { customer } = openParties()
    const { id } = createCheck({ ...FIELDS, cari_account_id: customer })
    const check = updateCheckStatus(id, 'cleared')
    const description = `Check collection - #${id}`
    expect(statement('SELECT * FROM cash_transactions').all()).toEqual([
      expect.objectContaining({
        id: check.cash_transaction_id,
        transaction_type: 'income',
        amount_kurus: 500,
        description,
        category: 'collection',
        payment_type: 'cek',
        transaction_date: TODAY,
        related_cari_account_id: customer,
        related_cari_transaction_id: check.cari_transaction_id,
      }),
    ])
    expect(listCariTransactions(customer)[0]).toMatchObject({
      id: check.cari_transaction_id,
      transaction_type: 'collection',
      description,
      transaction_date: TODAY,
    })
  })

  it('happens once; a settled cheque keeps its status', () => {
    setLanguage('en')
    const { id } = createCheck(FIELDS)
    updateCheckStatus(id, 'cleared')
    updateCheckStatus(id, 'cleared')
    expect(getCashBalance().balanceKurus).toBe(500)
    expect(() => updateCheckStatus(id, 'bounced')).toThrow(
      'The check is already "cleared/paid"; it cannot be changed to "bounced".',
    )
  })

  it('goes to the default cash account when the chosen one was closed meanwhile', () => {
    const pos = createCashAccount({ name: 'POS' })
    const { id } = createCheck(FIELDS, { cash_account_id: pos.id, category: 'rent' })
    updateCheckStatus(createCheck(FIELDS, { cash_account_id: pos.id, category: 'rent' }).id, 'cleared')
    deactivateCashAccount(pos.id)
    updateCheckStatus(id, 'cleared')
    expect(statement('SELECT cash_account_id, category FROM cash_transactions').all()).toEqual([
      { cash_account_id: pos.id, category: 'rent' },
      { cash_account_id: 1, category: 'rent' },
    ])
  })

  it('leaves the cheque pending and the cash book empty when the account is gone', () => {
    const { customer } = openParties()
    const { id } = createCheck({ ...FIELDS, cari_account_id: customer })
    softDeleteCariAccount(customer)
    expect(() => updateCheckStatus(id, 'cleared')).toThrow(t('errCore.cari_cari_not_found'))
    expect(getCheckById(id)!.status).toBe('pending')
    expect(getCashBalance().balanceKurus).toBe(0)
  })
})

describe('register', () => {
  it.each<[string, Partial<CheckInput>]>([
    ['cek_type_invalid', { check_type: 'given' as never }],
    ['cek_amount_number', { amount_kurus: '100' as never }],
    ['cek_amount_number', { amount_kurus: 0 }],
    ['cek_dates_invalid', { due_date: '2026-02-31' }],
    ['cek_due_before_issue', { due_date: '2026-04-30' }],
  ])('refuses with %s', (key, fields) => {
    expect(() => createCheck({ ...FIELDS, ...fields })).toThrow(t(`errCore.${key}` as 'errCore.cek_type_invalid'))
  })

  it("takes a purchase's dates as they come", () => {
    expect(createCheck({ ...FIELDS, source_type: 'purchase', due_date: '2026-04-30' }).due_date).toBe('2026-04-30')
  })

  it('keeps account, amount and type where something else depends on them', () => {
    const { customer, supplier } = openParties()
    const moved = { ...FIELDS, cari_account_id: supplier }
    const cashBorn = cashBornCheck('income', customer)
    expect(() => updateCheck(cashBorn, moved)).toThrow(t('errCore.cek_cari_locked'))
    expect(() => updateCheck(cashBorn, { ...FIELDS, cari_account_id: customer, amount_kurus: 1 })).toThrow(
      t('errCore.cek_locked_edit'),
    )
    const sold = createCheck({ ...FIELDS, source_type: 'sale', cari_account_id: customer })
    expect(() => updateCheck(sold.id, FIELDS)).toThrow(t('errCore.cek_linked_cari_locked'))
    const bounced = createCheck({ ...FIELDS, cari_account_id: customer })
    updateCheckStatus(bounced.id, 'bounced')
    expect(() => updateCheck(bounced.id, moved)).toThrow(t('errCore.cek_settled_cari_locked'))
    const cleared = createCheck(FIELDS)
    updateCheckStatus(cleared.id, 'cleared')
    expect(() => updateCheck(cleared.id, moved)).toThrow(t('errCore.cek_settled_cari_locked'))

    const manual = createCheck({ ...FIELDS, notes: 'old' })
    expect(updateCheck(manual.id, { ...moved, amount_kurus: 900 })).toMatchObject({
      amount_kurus: 900,
      cari_account_name: 'Supplier',
      notes: null,
    })
    updateCheckStatus(manual.id, 'cancelled')
    expect(() => updateCheck(manual.id, moved)).toThrow(t('errCore.cek_locked_edit'))
    expect(updateCheck(manual.id, { ...moved, amount_kurus: 900, due_date: '2026-07-01' }).due_date).toBe('2026-07-01')

    const cancelled = createCheck({ ...FIELDS, source_type: 'income' })
    updateCheckStatus(cancelled.id, 'cancelled')
    expect(updateCheck(cancelled.id, { ...FIELDS, cari_account_id: customer })).toMatchObject({
      cari_account_name: 'Customer',
      cari_transaction_id: null,
    })
  })

  it('lets a sale keep its settled cheque only unchanged', () => {
    const { customer } = openParties()
    const { id } = createCheck({ ...FIELDS, check_no: 'A 1', source_type: 'sale', cari_account_id: customer })
    const edit = { payment_type: 'cek', cari_account_id: customer, check_no: ' A 1', check_due_date: '' }
    expect(assertSettledCheckUnchanged(id, edit, 500, customer)).toBe(false)
    updateCheckStatus(id, 'cleared')
    expect(assertSettledCheckUnchanged(id, edit, 500, customer)).toBe(true)
    const changes = [
      { check_no: 'A 2' },
      { payment_type: 'cash' },
      { cari_account_id: null },
      { check_due_date: TODAY },
    ]
    for (const change of changes) {
      expect(() => assertSettledCheckUnchanged(id, { ...edit, ...change }, 500, customer)).toThrow(
        t('errCore.cek_cleared_edit_locked'),
      )
    }
    expect(() => assertSettledCheckUnchanged(id, edit, 501, customer)).toThrow(t('errCore.cek_cleared_edit_locked'))
  })

  it('lists the pending cheques due from today to the last day, ten at most', () => {
    const due = (days: number) =>
      createCheck({ ...FIELDS, issue_date: '2020-01-01', due_date: addDays(TODAY, days) }).due_date
    due(-1)
    due(8)
    const expected = [due(0), due(7)]
    expect(getUpcomingChecks(7).map(check => check.due_date)).toEqual(expected)
    for (let i = 0; i < 10; i++) due(3)
    expect(getUpcomingChecks(7)).toHaveLength(10)
  })
})

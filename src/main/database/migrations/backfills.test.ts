import { describe, expect, test, vi } from 'vitest'
import { createVersion5File, insert, LONG_AGO } from '../../testing/oldDatabases'
import { useTestDatabase } from '../../testing/testDatabase'
import { todayLocal } from '../../utils/dateUtils'
import { closeDatabase, getDatabase } from '../db'
import { backfillBounceCariTransactions } from './bouncedChecks'

useTestDatabase()

const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {})

describe('settlements of a file that never had any', () => {
  type Movement = [type: string, date: string, amountKurus: number, row?: Record<string, unknown>]

  test.each<{ name: string; opening?: string; movements: Movement[]; settled: number[] }>([
    {
      name: 'the oldest debt first',
      movements: [
        ['debt', '2021-01-05', 10_000],
        ['debt', '2021-02-05', 5_000],
        ['collection', '2021-03-05', 12_000],
      ],
      settled: [10_000, 2_000, 0],
    },
    {
      name: 'by date, not by id; an advance settles later debts and its rest is recorded nowhere',
      movements: [
        ['debt', '2021-03-05', 4_000],
        ['adjustment', '2021-02-05', 5_000],
        ['collection', '2021-01-05', 20_000],
      ],
      settled: [4_000, 5_000, 0],
    },
    {
      name: 'both sides apart, cancelled and deleted movements left out',
      movements: [
        ['credit', '2021-01-05', 7_000],
        ['debt', '2021-01-05', 3_000],
        ['payment', '2021-01-06', 6_000],
        ['payment', '2021-01-06', 6_000, { is_cancelled: 1 }],
        ['collection', '2021-01-06', 1_000],
        ['collection', '2021-01-06', 1_000, { is_deleted: 1 }],
      ],
      settled: [6_000, 1_000, 0, 0, 0, 0],
    },
    {
      name: 'the opening balance before everything else',
      opening: 'debt',
      movements: [
        ['debt', '2021-01-05', 10_000],
        ['opening', '2021-02-05', 20_000],
        ['collection', '2021-03-05', 25_000],
      ],
      settled: [5_000, 20_000, 0],
    },
    {
      name: 'an opening balance of no side is no item',
      movements: [
        ['opening', '2021-01-01', 20_000],
        ['debt', '2021-01-05', 10_000],
        ['collection', '2021-03-05', 25_000],
      ],
      settled: [0, 10_000, 0],
    },
  ])('$name', ({ opening = 'none', movements, settled }) => {
    closeDatabase()
    createVersion5File(db => {
      const account = { account_type: 'both', name: 'Ayşe', opening_balance_type: opening }
      const cari_account_id = insert(db, 'cari_accounts', account)
      for (const [transaction_type, transaction_date, amount_kurus, row] of movements) {
        insert(db, 'cari_transactions', { cari_account_id, transaction_type, transaction_date, amount_kurus, ...row })
      }
    })
    expect(getDatabase().prepare('SELECT settled_amount_kurus FROM cari_transactions').pluck().all()).toEqual(settled)
  })
})

test('card numbers keep their last four digits', () => {
  closeDatabase()
  createVersion5File(db => {
    for (const card_no of ['5400 6100-1234 5678', '12', 'yok', '4321', null]) {
      const row = { transaction_type: 'income', amount_kurus: 1, transaction_date: '2021-03-04' }
      insert(db, 'cash_transactions', { ...row, card_no })
    }
  })
  const cards = getDatabase().prepare('SELECT card_no FROM cash_transactions').pluck().all()
  expect(cards).toEqual(['5678', '12', null, '4321', null])
})

describe('the debts of bounced cheques', () => {
  const bounced = (row: Record<string, unknown> = {}) =>
    insert(getDatabase(), 'checks', {
      check_type: 'received',
      status: 'bounced',
      amount_kurus: 900,
      issue_date: '2021-02-01',
      due_date: '2021-03-01',
      cari_account_id: 1,
      ...row,
    })
  const debt = (description: string, row: Record<string, unknown> = {}) =>
    insert(getDatabase(), 'cari_transactions', {
      cari_account_id: 1,
      transaction_type: 'debt',
      amount_kurus: 900,
      transaction_date: todayLocal(new Date(LONG_AGO)),
      description,
      ...row,
    })
  const links = () => getDatabase().prepare('SELECT bounce_cari_transaction_id FROM checks').pluck().all()
  const addAccount = () => insert(getDatabase(), 'cari_accounts', { account_type: 'customer', name: 'Ayşe' })

  test('are found by their text in either language, by number or by id', () => {
    addAccount()
    bounced({ check_no: 'A-$&1' })
    bounced()
    bounced({ check_no: 'C3' })
    const debts = [debt('Karşılıksız Çek - A-$&1'), debt('Bounced check - #2')]
    debt('Karşılıksız Çek - C3', { is_cancelled: 1 })
    debt('Karşılıksız Çek - C3', { transaction_date: '2021-03-06' })
    expect(backfillBounceCariTransactions(getDatabase())).toEqual({ matched: 2, ambiguous: 0, unmatched: 1 })
    expect(links()).toEqual([...debts, null])
    expect(backfillBounceCariTransactions(getDatabase())).toEqual({ matched: 0, ambiguous: 0, unmatched: 1 })
  })

  test('stay unlinked when two cheques or two debts fit', () => {
    addAccount()
    bounced({ check_no: 'A1' })
    bounced({ check_no: 'A1' })
    debt('Karşılıksız Çek - A1')
    bounced({ check_no: 'B2' })
    debt('Karşılıksız Çek - B2')
    debt('Bounced check - B2')
    bounced({ check_no: 'C3', updated_at: 'dün' })
    expect(backfillBounceCariTransactions(getDatabase())).toEqual({ matched: 0, ambiguous: 3, unmatched: 1 })
    expect(links()).toEqual([null, null, null, null])
    expect(warnings.mock.lastCall?.[0]).toContain('v22: 3 eski')
  })

  test('belong to the deleted cheque that already holds them', () => {
    addAccount()
    const held = debt('Karşılıksız Çek - A1')
    bounced({ check_no: 'A1', is_deleted: 1, bounce_cari_transaction_id: held })
    bounced({ check_no: 'A1' })
    expect(backfillBounceCariTransactions(getDatabase())).toEqual({ matched: 0, ambiguous: 0, unmatched: 1 })
  })
})

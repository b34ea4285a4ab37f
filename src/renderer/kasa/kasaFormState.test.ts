// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import type { CashAccount, CashListRow } from '../../shared/api/kasa'
import { setLanguage } from '../i18n'
import {
  cashAccountOf,
  checkNewEntry,
  emptyKasaForm,
  type KasaFormValues,
  toEntry,
  toKasaFormValues,
  toNewEntry,
} from './kasaFormState'

beforeEach(() => setLanguage('tr'))

const filled = (changes: Partial<KasaFormValues>): KasaFormValues => ({
  ...emptyKasaForm(),
  transaction_date: '2025-03-07',
  amount: '1.250,50',
  ...changes,
})
const stored = (changes: Partial<CashListRow>) =>
  ({ id: 7, transaction_type: 'income', amount_kurus: 5000, transaction_date: '2025-03-07', ...changes }) as CashListRow

test('an entry carries the details of its own payment and category only', () => {
  const details = {
    provider: 'other',
    provider_custom: ' Anadolu ',
    ticket_no: '235-1',
    passenger_name: ' ',
    card_holder: 'Selin Aydın',
    card_no: '4321',
    bank_name: 'Ziraat',
    iban: 'TR00',
    check_no: '0048127',
    check_drawer: 'Demirtaş',
    check_bank: '',
    check_due_date: '2025-04-07',
  }
  const none = Object.fromEntries(
    Object.keys(details)
      .filter(name => name !== 'provider_custom')
      .map(name => [name, null]),
  )
  const entry = {
    transaction_type: 'income',
    amount_kurus: 125050,
    transaction_date: '2025-03-07',
    description: null,
    category: null,
    payment_type: null,
    cash_account_id: 1,
    cari_account_id: null,
    tour_id: null,
    property_id: null,
    ...none,
  }
  for (const [chosen, sent] of [
    [{}, {}],
    [{ payment_type: 'card' }, { card_holder: 'Selin Aydın', card_no: '4321' }],
    [{ payment_type: 'transfer' }, { bank_name: 'Ziraat', iban: 'TR00' }],
    [{ payment_type: 'cek' }, { check_no: '0048127', check_drawer: 'Demirtaş', check_due_date: '2025-04-07' }],
    [{ category: 'airline_revenue' }, { provider: 'Anadolu', ticket_no: '235-1' }],
  ] as const) {
    expect(toNewEntry(filled({ ...details, ...chosen }), '1')).toEqual({ ...entry, ...chosen, ...sent })
  }
})

test('a cheque is linked to no property, whichever was chosen before', () => {
  const linked = (payment_type: 'cash' | 'cek') =>
    toNewEntry(filled({ property_id: '6', payment_type }), '1').property_id
  expect([linked('cash'), linked('cek')]).toEqual([6, null])
})

test('what cannot be saved is said at its field', () => {
  for (const amount of ['', '0,00', '-5', '12abc']) {
    expect(checkNewEntry(filled({ amount })).amount).toBe('Tutar geçerli bir sayı olmalıdır.')
  }
  expect(checkNewEntry(filled({ payment_type: 'cek', check_drawer: ' ' }))).toEqual({
    check_drawer: 'Çek için keşideci / lehdar zorunludur.',
    check_due_date: 'Çek için vade tarihi zorunludur.',
  })
})

test('the cash account follows the payment until the user picks one', () => {
  const [cash, bank, pos] = [
    { id: 1, account_type: 'kasa', is_default: 1 },
    { id: 2, account_type: 'banka', is_default: 0 },
    { id: 3, account_type: 'pos', is_default: 0 },
  ] as [CashAccount, CashAccount, CashAccount]
  const all = [cash, bank, pos]
  expect(cashAccountOf(filled({}), all)).toBe('1')
  expect(cashAccountOf(filled({ payment_type: 'card' }), all)).toBe('3')
  expect(cashAccountOf(filled({ payment_type: 'card', transaction_type: 'expense' }), all)).toBe('1')
  expect(cashAccountOf(filled({ payment_type: 'card', cash_account_id: '2' }), all)).toBe('2')

  // An entry of an account that has been closed since.
  const row = stored({ payment_type: 'transfer', cash_account_id: 9 })
  const values = toKasaFormValues(row)
  expect(cashAccountOf(values, all, row)).toBe('9')
  expect(cashAccountOf({ ...values, payment_type: 'card' }, all, row)).toBe('3')
  // With a single account the form has no field for it, so nobody would see the entry move.
  expect(cashAccountOf({ ...values, payment_type: 'card' }, [cash], row)).toBe('9')
})

test('an entry that is opened and saved stays as it was', () => {
  const details = {
    description: 'Bilet',
    category: 'airline_revenue',
    payment_type: 'card',
    cash_account_id: 3,
    related_cari_account_id: 12,
    tour_id: 4,
    property_id: 6,
    provider: 'Anadolu',
    ticket_no: '235-1',
    passenger_name: 'Selin Aydın',
    card_holder: null,
    card_no: '4321',
    bank_name: null,
    iban: null,
  } as const
  const row = stored(details)
  const { related_cari_account_id, ...rest } = details
  expect(toEntry(toKasaFormValues(row), '3')).toEqual({
    ...rest,
    transaction_type: 'income',
    amount_kurus: 5000,
    transaction_date: '2025-03-07',
    cari_account_id: related_cari_account_id,
  })
})

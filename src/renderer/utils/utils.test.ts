// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { foldTextAscii } from '../../shared/textFold'
import { type Language, setLanguage } from '../i18n'
import { isMatchingCashAccountMissing, suggestCashAccountId } from './cashAccountSuggest'
import { resolveDateRange } from './dateRangePresets'
import { formatDate, formatTimestamp } from './dates'
import {
  formatQuantity,
  isInvalidQuantity,
  normalizeQuantityInput,
  parseQuantityToMilliunit,
  quantityInputText,
} from './formatQuantity'
import { cashCategoryLabel, cashTransactionCategoryLabel, displayDescription, unitLabel } from './labels'
import { formatCurrency, formatKurus, isInvalidAmount, parseAmountToKurus, setCurrencyOverride } from './money'
import { userErrorMessage } from './userErrorMessage'

beforeEach(() => setLanguage('tr'))
afterEach(() => {
  setCurrencyOverride()
  vi.useRealTimers()
})

test.each<[Language, string, number | null]>([
  ['tr', '12,345', 1235],
  ['tr', '1.500', 150000],
  ['tr', '-0,125', -12],
  ['tr', '1.234,56 ₺', 123456],
  ['en', '12,345', 1234500],
  ['en', '$1,234.56', 123456],
  ['tr', '12abc', null],
  ['tr', '', null],
])('in %s the amount "%s" is %s kuruş', (language, text, kurus) => {
  setLanguage(language)
  expect(parseAmountToKurus(text)).toBe(kurus)
  expect(isInvalidAmount(text)).toBe(kurus === null && text !== '')
})

test('amounts are written in the language and currency of the user', () => {
  const shown = () => [123456, -500, -0, undefined].map(formatCurrency)
  expect(shown()).toEqual(['1.234,56 ₺', '-5,00 ₺', '0,00 ₺', '0,00 ₺'])
  setLanguage('en')
  expect(shown()).toEqual(['$1,234.56', '-$5.00', '$0.00', '$0.00'])
  setCurrencyOverride({ symbol: ' EUR ', code: 'EUR' })
  expect(shown()).toEqual(['EUR 1,234.56', '-EUR 5.00', 'EUR 0.00', 'EUR 0.00'])
  setCurrencyOverride({ symbol: '€', code: ' ' })
  expect(formatCurrency(0)).toBe('$0.00')
  expect(formatKurus(123456)).toBe('1,234.56')
})

describe.each<[Language]>([['tr'], ['en']])('quantities in %s', language => {
  beforeEach(() => setLanguage(language))

  test('what an input is filled with is read back as the same quantity, also after a change of its end', () => {
    for (const milliunit of [0, 1, 1500, 1500000, 1234567, -2500, 987654321]) {
      expect(parseQuantityToMilliunit(normalizeQuantityInput(quantityInputText(milliunit)))).toBe(milliunit)
    }
    expect(parseQuantityToMilliunit(normalizeQuantityInput(`${quantityInputText(1500000)}0`))).toBe(15000000)
  })

  test('either mark stands for the decimals, and a second one is refused', () => {
    expect(parseQuantityToMilliunit(normalizeQuantityInput('1.500'))).toBe(1500)
    expect(parseQuantityToMilliunit(normalizeQuantityInput('1,5'))).toBe(1500)
    expect(isInvalidQuantity(normalizeQuantityInput('1.234,5'))).toBe(true)
    expect(isInvalidQuantity(normalizeQuantityInput('1.234.567'))).toBe(true)
  })
})

test('a barcode scanned into a quantity is no quantity', () => {
  expect(isInvalidQuantity('9786050000009')).toBe(true)
})

test('quantities show up to three decimals', () => {
  expect([1500, 1000, 1234567].map(formatQuantity)).toEqual(['1,5', '1', '1.234,567'])
})

test('business dates are rearranged, time stamps show the local day, anything else is empty', () => {
  const moment = new Date(2024, 2, 5, 14, 7).toISOString()
  expect(['2024-03-05', '2024-02-31', moment, 'soon', '', null].map(formatDate)).toEqual([
    '05.03.2024',
    '31.02.2024',
    '05.03.2024',
    '',
    '',
    '',
  ])
  expect(formatTimestamp(moment)).toBe('05.03.2024 14:07')
  setLanguage('en')
  expect(formatDate('2024-03-05')).toBe('03/05/2024')
  expect(formatTimestamp(moment)).toMatch(/^03\/05\/2024, 02:07\sPM$/)
})

test.each([
  ['2024-03-05', 'last_7_days', '2024-02-28', '2024-03-05'],
  ['2024-03-05', 'last_30_days', '2024-02-05', '2024-03-05'],
  ['2024-03-05', 'this_month', '2024-03-01', '2024-03-05'],
  ['2024-03-05', 'this_year', '2024-01-01', '2024-12-31'],
  ['2024-03-05', 'last_year', '2023-01-01', '2023-12-31'],
  ['2025-01-03', 'last_7_days', '2024-12-28', '2025-01-03'],
  ['2025-01-03', 'custom', '2020-01-01', ''],
  ['2025-01-03', 'unknown', '', ''],
])('on %s the range %s is %s to %s', (today, preset, date_from, date_to) => {
  vi.useFakeTimers({ now: new Date(`${today}T12:00:00`) })
  expect(resolveDateRange(preset, '2020-01-01')).toEqual({ date_from, date_to })
})

test('labels of cash rows', () => {
  expect(cashCategoryLabel('sale')).toBe('Satış')
  expect(['Bahşiş', 'constructor'].map(cashCategoryLabel)).toEqual(['Bahşiş', 'constructor'])
  setLanguage('en')
  const participant = { category: 'turizm_katilimci', tour_id: 3, hotel_reservation_id: 7 }
  expect(cashTransactionCategoryLabel(participant)).toBe('Participant — Hotel')
  expect(cashTransactionCategoryLabel({ category: 'turizm_katilimci' })).toBe('Tour participant')
  expect([' Satış: SAT-7 ', 'Sale: SAT-000012 (extra)', null].map(displayDescription)).toEqual([
    '-',
    'Sale: SAT-000012 (extra)',
    '-',
  ])
  expect([' ADET ', 'Tepsi', null].map(unitLabel)).toEqual(['pcs', 'Tepsi', ''])
})

test('the cash account follows the way an income was paid', () => {
  const cash = { id: 1, account_type: 'kasa', is_default: 1 }
  const bank = { id: 2, account_type: 'banka', is_default: 0 }
  expect(suggestCashAccountId([cash, bank], 'transfer')).toBe('2')
  expect(suggestCashAccountId([cash, bank], 'card')).toBe('1')
  expect(isMatchingCashAccountMissing([cash, bank], 'card')).toBe(true)
  expect(isMatchingCashAccountMissing([cash, bank], 'card', 'expense')).toBe(false)
  expect(suggestCashAccountId(null, 'card')).toBe('')
})

test.each([
  ['Hesap kapalı.', 'Hesap kapalı.'],
  ["Error invoking remote method 'cari:create': Error: Ad zorunlu.", 'Ad zorunlu.'],
  ["Error invoking remote method 'cari:create': Error: ", 'fallback'],
  ['SQLITE_BUSY: database is locked', 'fallback'],
  ['Cannot read properties of undefined', 'fallback'],
])('the failure "%s" reads "%s"', (message, shown) => {
  expect(userErrorMessage(new Error(message), 'fallback')).toBe(shown)
})

test('a search without Turkish letters finds words with them', () => {
  expect(['ÇORBA', 'Şeker', 'Ağaç', 'kâr', 'IĞDIR'].map(foldTextAscii)).toEqual([
    'corba',
    'seker',
    'agac',
    'kâr',
    'igdir',
  ])
})

import { afterEach, expect, test } from 'vitest'
import { setLanguage } from '../../i18n'
import { useTestDatabase } from '../../testing/testDatabase'
import {
  formatMoneyWithLabel,
  getCurrency,
  localizeCatalogText,
  localizeCurrencyText,
  setCurrency,
} from './currencySettings'

useTestDatabase()
afterEach(() => setLanguage('tr'))

test('documents name the chosen currency, else the one of the language', () => {
  expect(formatMoneyWithLabel('1.375,00')).toBe('1.375,00 TL')
  expect(localizeCurrencyText('Tutar (TL)')).toBe('Tutar (TL)')
  setLanguage('en')
  expect(formatMoneyWithLabel('-1,375.00')).toBe('-$1,375.00')
  expect(localizeCurrencyText('Amount (TL)')).toBe('Amount ($)')
  setCurrency({ symbol: 'EUR', code: 'eur' })
  expect(formatMoneyWithLabel('1,375.00')).toBe('EUR 1,375.00')
  setLanguage('tr')
  expect(formatMoneyWithLabel('1.375,00')).toBe('1.375,00 EUR')
})

test('only texts of the catalogs change their currency, never the words of a user', () => {
  expect(['Borç (TL)', 'Banka (TL)', 'Borç (TL) notu'].map(text => localizeCatalogText(text, '$&'))).toEqual([
    'Borç ($&)',
    'Banka (TL)',
    'Borç (TL) notu',
  ])
})

test('a currency is stored whole or not at all, and can be given back', () => {
  const initial = { symbol: '₺', code: 'TRY', isDefault: true }
  expect(() => setCurrency({ symbol: '€', code: 'EU1' })).toThrow('3 harf')
  expect(() => setCurrency({ symbol: '<b>', code: 'EUR' })).toThrow('1 ile 5')
  expect(getCurrency()).toEqual(initial)
  expect(setCurrency({ symbol: ' € ', code: 'eur' })).toEqual({
    success: true,
    symbol: '€',
    code: 'EUR',
    isDefault: false,
  })
  expect(setCurrency({ reset: true })).toEqual({ success: true, ...initial })
})

/*
 * Tests the language switch, the lookup of words in both languages, unit labels and table captions
 * against the real texts. The language and the listeners live in the i18n module and outlast a
 * test: the language is reset before each one, but listeners stay registered.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import type { Language, TextKey } from '../shared/translator'
import { PAYMENT_TYPE_LABELS } from './constants'
import { getLanguage, onLanguageChange, setLanguage, t, tableCaption, translationsFor, unitLabel } from './i18n'

beforeEach(() => setLanguage('en'))

test('a switch reaches every listener once, whatever another one does, and every label that is read after it', () => {
  const heard: string[] = []
  onLanguageChange(() => {
    throw new Error('broken listener')
  })
  onLanguageChange(language => heard.push(language))

  // Starting from English, 'en' changes nothing, 'de' is not a known language, the first 'tr'
  // switches and the second is no change. That leaves one call.
  for (const code of ['en', 'de', 'tr', 'tr']) setLanguage(code)

  expect(heard).toEqual(['tr'])
  expect(getLanguage()).toBe('tr')
  expect(t('payment_type.cash')).toBe('Nakit')
  // The labels were imported while another language was set, so they have to be looked up on
  // reading, not on import.
  expect(PAYMENT_TYPE_LABELS.cash).toBe('Nakit')
})

test('the words of both languages are known, each once', () => {
  expect(translationsFor('payment_type.cash')).toEqual(['Nakit', 'Cash'])
  // Both languages write "kg" alike, and the duplicate is dropped.
  expect(translationsFor('unit.kg')).toEqual(['kg'])
  expect(translationsFor('no.such_text' as TextKey)).toEqual([])
})

// Trimming and lower case serve the lookup only: an unknown unit comes back with its spaces.
test.each([
  [' Paket ', 'pack'],
  ['KG', 'kg'],
  [' kutu ', ' kutu '],
  [undefined, ''],
  [5, 5],
])('the unit %j is shown as %j', (value, label) => {
  expect(unitLabel(value)).toBe(label)
})

describe('the caption of a restaurant table', () => {
  // "Tables 5" keeps the prefix because a letter follows "table". The name with `$&` would be
  // garbled if it were passed to `replace` as a string.
  test.each<[Language, Parameters<typeof tableCaption>[0], string | null, string]>([
    ['en', 'restoran.receipt_table', '5', 'Table: 5'],
    ['en', 'restoran.receipt_table', ' Table 5 ', 'Table 5'],
    ['en', 'restoran.receipt_table', 'TABLE 5', 'TABLE 5'],
    ['en', 'restoran.receipt_table', 'table5', 'table5'],
    ['en', 'restoran.receipt_table', 'Tables 5', 'Table: Tables 5'],
    ['en', 'restoran.receipt_table', null, 'Table: '],
    ['en', 'restoran.sale_description', "Table $& $'", "Table $& $'"],
    ['tr', 'restoran.tab_payment_description', 'Masa 3', 'Masa 3 (ara ödeme)'],
    ['tr', 'restoran.tab_payment_description', 'Bahçe 3', 'Masa: Bahçe 3 (ara ödeme)'],
  ])('%s %s for %j is %j', (language, key, tableNo, caption) => {
    setLanguage(language)
    expect(tableCaption(key, tableNo)).toBe(caption)
  })
})

// @vitest-environment happy-dom
import { beforeEach, describe, expect, test } from 'vitest'
import type { CariAccount } from '../../shared/api/cari'
import { setLanguage } from '../i18n'
import { checkCariForm, EMPTY_CARI_FORM, toAccountInput, toCariFormValues } from './cariFormState'

beforeEach(() => setLanguage('tr'))

describe('the opening balance', () => {
  const refusedFields = (opening_balance: string, opening_balance_type: 'none' | 'debt' | 'credit') => {
    const errors = checkCariForm({ ...EMPTY_CARI_FORM, name: 'Ege', opening_balance, opening_balance_type })
    return Object.entries(errors).flatMap(([field, error]) => (error ? [field] : []))
  }

  test.each([
    ['', 'none', []],
    ['', 'debt', []],
    ['0', 'credit', []],
    ['1.250,50', 'debt', []],
    ['1.250,50', 'none', ['opening_balance_type']],
    ['-5', 'debt', ['opening_balance']],
    ['0,00', 'none', ['opening_balance']],
    ['12abc', 'debt', ['opening_balance']],
    ['4111111111111111', 'debt', ['opening_balance']],
  ] as const)('%j with the direction %s is refused at %j', (amount, type, fields) => {
    expect(refusedFields(amount, type)).toEqual(fields)
  })

  test.each(['tr', 'en'] as const)('comes back from the form unchanged in %s', language => {
    setLanguage(language)
    const stored = { name: 'Ege', opening_balance_kurus: 123456789, opening_balance_type: 'credit' } as CariAccount
    expect(toAccountInput(toCariFormValues(stored))).toMatchObject(stored)
  })
})

test('a blank name and a wrong amount are reported together', () => {
  const errors = checkCariForm({ ...EMPTY_CARI_FORM, name: '  ', opening_balance: 'x' })
  expect(Object.keys(errors)).toEqual(['name', 'opening_balance'])
})

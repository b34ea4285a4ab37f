// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { setLanguage } from '../i18n'
import { booksWarning } from './booksWarning'

test('a question that deletes names the money that goes out of the books, if any', () => {
  setLanguage('en')
  expect(booksWarning({ cashKurus: 500_00, debtKurus: 0 })).toBe(
    'Cash entries cancelled as well: $500.00. Totals of past months may change. This action cannot be undone.',
  )
  expect(booksWarning({ cashKurus: 0 })).toBeUndefined()
})

import { afterEach, expect, test } from 'vitest'
import { ACCOUNT_TYPE_KEYS } from '../../../shared/labels'
import { setLanguage } from '../../i18n'
import {
  buildLabelMap,
  findHeaderIndex,
  isTemplateSampleRow,
  isTotalsRow,
  lookupByLabel,
  normalizeHeaderCell,
  parseImportNumber,
} from './importCells'

afterEach(() => setLanguage('tr'))

test('a column is found by its heading in any letter case, an exact one before a longer one', () => {
  const header = ['Açılış\nBakiyesi (TL) (+: Bize Borçlu)', ' TİP ', 'Bakiye'].map(normalizeHeaderCell)
  expect(findHeaderIndex(header, ['açılış bakiyesi'])).toBe(0)
  expect(findHeaderIndex(header, ['Açılış Bakiyesi', 'Bakiye'])).toBe(2)
  expect(findHeaderIndex(header, ['Tip'])).toBe(1)
  expect(findHeaderIndex(header, ['Not'])).toBe(-1)
})

test('stored values are known by their labels in every language, by themselves and by other words', () => {
  const types = buildLabelMap(ACCOUNT_TYPE_KEYS, { Satıcı: 'supplier' })
  const found = [' MÜŞTERİ ', 'customer', 'Supplier', 'SATICI', 'both', 'yok'].map(cell => lookupByLabel(types, cell))
  expect(found).toEqual(['customer', 'customer', 'supplier', 'supplier', 'both', undefined])
})

test('a sample row is known by its note wherever it stands', () => {
  const rows = [
    [1, 'ÖRNEK SATIR - İÇE AKTARILMAZ'],
    ['a', 'SAMPLE ROW - NOT IMPORTED (x)'],
    ['Aktarılmaz', 5],
  ]
  expect(rows.map(isTemplateSampleRow)).toEqual([true, true, false])
})

test('a row of totals is known by its first text, "total" alone only at the end', () => {
  const rows = [['', 'Genel TOPLAM:', 5], ['Toplam Gıda'], ['Total', 5]]
  expect(rows.map(row => isTotalsRow(row, false))).toEqual([true, false, false])
  expect(isTotalsRow(['Total', 5], true)).toBe(true)
})

test('numbers are read by the language’s rules; an empty cell is none', () => {
  const cells = ['1.500', '1,5', 1.234, 0, '', undefined, '  ', 'abc']
  expect(cells.map(parseImportNumber)).toEqual([1500, 1.5, 1.234, 0, null, null, Number.NaN, Number.NaN])
  setLanguage('en')
  expect(['1,500', '1.5'].map(parseImportNumber)).toEqual([1500, 1.5])
})

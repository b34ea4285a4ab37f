import { afterEach, expect, test } from 'vitest'
import type { PassedOverReason } from '../../../shared/api/files'
import { ACCOUNT_TYPE_KEYS } from '../../../shared/labels'
import { setLanguage } from '../../i18n'
import {
  buildLabelMap,
  findHeaderIndex,
  lookupByLabel,
  normalizeHeaderCell,
  parseImportNumber,
  reasonToPassOver,
} from './importCells'
import type { SheetValue } from './readWorkbook'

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

test.each<[SheetValue[], PassedOverReason | null]>([
  [[1, 'ÖRNEK SATIR - İÇE AKTARILMAZ'], 'samples'],
  [['a', 'SAMPLE ROW - NOT IMPORTED (x)'], 'samples'],
  [['Aktarılmaz', 5], null],
  [['', ' ', 'GENEL\u00a0 TOPLAM :', 5], 'totals'],
  [['Total', 5], 'totals'],
  [['Toplam: 12 kayıt', 5], 'totals'],
  [['Toplam Gıda', 5], null],
  [['Ali', 'Toplam'], null],
  [[' ', '\u00a0\n'], 'blank'],
  [['', 0], null],
])('of the row %j it is known whether it is passed over, and why', (row, reason) => {
  expect(reasonToPassOver(row)).toBe(reason)
})

test('numbers are read by the language’s rules; an empty cell is none', () => {
  const cells = ['1.500', '1,5', 1.234, 0, '', undefined, '  ', 'abc']
  expect(cells.map(parseImportNumber)).toEqual([1500, 1.5, 1.234, 0, null, null, Number.NaN, Number.NaN])
  setLanguage('en')
  expect(['1,500', '1.5'].map(parseImportNumber)).toEqual([1500, 1.5])
})

import { expect, test } from 'vitest'
import { foldText } from './textFold'

test.each([
  ['İNCİR', 'incir'],
  ['Incir', 'incir'],
  ['ıncır', 'incir'],
  ['INFO', 'info'],
  ['Iced Tea', 'iced tea'],
  ['ŞİŞLİ', 'şişli'],
  [null, ''],
  [120, '120'],
])('%j is searched as %j', (value, folded) => {
  expect(foldText(value)).toBe(folded)
})

/*
 * Pins down how names and search texts are folded and how a picker orders its matches.
 */
import { expect, test } from 'vitest'
import { beginningFirst, foldText } from './textFold'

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

test('names that begin with the text come first, each in their order', () => {
  const names = ['Kemal Aydın', 'Ayşe', 'Can Ay', 'AYLİN'].map(name => ({ name }))
  // 'Kemal Aydın' and 'Can Ay' hold "ay" without beginning with it, so they follow in their input
  // order.
  expect(beginningFirst(names, 'ay').map(({ name }) => name)).toEqual(['Ayşe', 'AYLİN', 'Kemal Aydın', 'Can Ay'])
})

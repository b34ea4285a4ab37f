import { describe, expect, test } from 'vitest'
import { parseLocaleNumber } from './parseNumber'

describe('a typed number', () => {
  test.each([
    ['1.500', 1500],
    ['1,5', 1.5],
    ['1.234,56', 1234.56],
    ['0.500', 0.5],
    ['12.5', 12.5],
    ['1.500 TL', 1500],
    ['₺1.500', 1500],
    ['-12,5 ₺', -12.5],
    [1.234, 1234],
  ])('%j is %d to a Turkish reader', (typed, value) => {
    expect(parseLocaleNumber(typed, 'tr-TR')).toBe(value)
  })

  test.each([
    ['1,500', 1500],
    ['1.5', 1.5],
    ['1,234.56', 1234.56],
    ['0,500', 0.5],
    ['12,50', 12.5],
    ['USD 12.5', 12.5],
    ['12.5 usd', 12.5],
  ])('%j is %d to an English reader', (typed, value) => {
    expect(parseLocaleNumber(typed, 'en-US')).toBe(value)
  })

  describe.each(['tr-TR', 'en-US'])('in any language (%s)', locale => {
    test.each([
      ['1.234.567', 1234567],
      ['1,23,456', 123456],
      ['1 234,5', 1234.5],
      ['1\u00a0234,5\u202f₺', 1234.5],
      ["1'234.5", 1234.5],
      ['1,2.5', 12.5],
      ['+5', 5],
      ['- 5', -5],
      ['\u22125', -5],
      ['₺ -5', -5],
    ])('%j is %d', (typed, value) => {
      expect(parseLocaleNumber(typed, locale)).toBe(value)
    })

    test.each([
      ...['', '   ', 'TL', '-', '--5', '+-5', '5-', '1,5,5', '1.234.', ',5', '5,', '1.234,56,7', '1O0', '12abc34'],
      null,
    ])('%j is no number', typed => {
      expect(parseLocaleNumber(typed, locale)).toBeNull()
    })
  })
})

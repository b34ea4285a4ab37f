// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { type Language, setLanguage } from '../i18n'
import { formatDate, formatMonth } from './dates'
import { readDate } from './readDate'

const TODAY = '2026-05-04'

test.each<[Language, string[]]>([
  [
    'tr',
    ['1.3.2026', '01/03/2026', '1-3-26', '1,3,26', '1 3', '1. 3.', '0103', '0103.', '010326', '01032026', '2026-03-01'],
  ],
  [
    'en',
    [
      '3/1/2026',
      '03.01.2026',
      '3-1-26',
      '3,1,26',
      '3 1',
      '3/ 1/',
      '0301',
      '0301/',
      '030126',
      '03012026 ',
      '2026-03-01',
    ],
  ],
])('in %s, 1 March can be typed as %j', (language, texts) => {
  setLanguage(language)
  expect(texts.filter(text => readDate(text, TODAY) !== '2026-03-01')).toEqual([])
})

test.each<[Language, string[]]>([
  [
    'tr',
    ['31.2.2026', '29.2', '3/15/2026', '0.3', '5', '112', '11226', '1.3.202', '1.3.1899', '1.3.2100', '1.3.2026.1'],
  ],
  ['en', ['2/31/2026', '15.3.2026', '1a', 'March 1', '8690000000028', '12/27/20263/1', '/']],
])('in %s, no date is any of %j', (language, texts) => {
  setLanguage(language)
  expect(texts.filter(text => readDate(text, TODAY) !== null)).toEqual([])
})

test.each([
  ['31.12', '2027-01-02', undefined, '2026-12-31'],
  ['15.3', '2026-12-27', undefined, '2027-03-15'],
  ['15.3', '2026-12-27', '2026-12-27', '2026-03-15'],
  ['2.1', '2026-12-27', undefined, '2027-01-02'],
  ['29.2', '2027-06-01', undefined, '2028-02-29'],
  ['15.3.85', TODAY, undefined, '2085-03-15'],
  ['15.3.85', TODAY, TODAY, '1985-03-15'],
  ['1.3.00', TODAY, TODAY, '2000-03-01'],
  ['4.5.26', TODAY, TODAY, '2026-05-04'],
  ['5.5.26', TODAY, TODAY, '1926-05-05'],
  ['5.5.2026', TODAY, TODAY, '2026-05-05'],
  ['3.2026', '2026-05', undefined, '2026-03'],
  ['03/26', '2026-05', undefined, '2026-03'],
  ['032026', '2026-05', undefined, '2026-03'],
  ['2026-03', '2026-05', undefined, '2026-03'],
  ['3', '2026-05', undefined, '2026-03'],
  ['12', '2027-01', undefined, '2026-12'],
  ['13', '2026-05', undefined, null],
])('"%s" typed over %s, with %s as the last day, is %s', (text, near, max, meant) => {
  setLanguage('tr')
  expect(readDate(text, near, max)).toBe(meant)
})

test.each<[Language, string, string]>([
  ['tr', '01.03.2026', '03.2026'],
  ['en', '03/01/2026', '03/2026'],
])('what the field shows in %s is read back as the same', (language, day, month) => {
  setLanguage(language)
  expect([formatDate('2026-03-01'), formatMonth('2026-03'), formatMonth('')]).toEqual([day, month, ''])
  expect([readDate(day, TODAY), readDate(month, '2020-05')]).toEqual(['2026-03-01', '2026-03'])
})

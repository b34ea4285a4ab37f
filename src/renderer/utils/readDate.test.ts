// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { type Language, setLanguage } from '../i18n'
import { formatDate, formatMonth, shortlyBefore } from './dates'
import { type DateSurroundings, readDate } from './readDate'

const TODAY = '2026-05-04'
const DAY = { unit: 'date', since: '2025-11-03' } as const
const MONTH = { unit: 'month', since: '2025-11-01' } as const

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
  expect(texts.filter(text => readDate(text, DAY) !== '2026-03-01')).toEqual([])
})

test.each<[Language, string[]]>([
  [
    'tr',
    ['31.2.2026', '29.2', '3/15/2026', '0.3', '5', '112', '11226', '1.3.202', '1.3.1899', '1.3.2100', '1.3.2026.1'],
  ],
  ['en', ['2/31/2026', '15.3.2026', '1a', 'March 1', '8690000000028', '12/27/20263/1', '/']],
])('in %s, no date is any of %j', (language, texts) => {
  setLanguage(language)
  expect(texts.filter(text => readDate(text, DAY) !== null)).toEqual([])
})

test.each<[string, DateSurroundings, string | null]>([
  ['28.1', { ...DAY, since: '2026-01-28' }, '2026-01-28'],
  ['27.1', { ...DAY, since: '2026-01-28' }, '2027-01-27'],
  ['29.2', { ...DAY, since: '2027-06-01' }, '2028-02-29'],
  ['1.3', { ...DAY, since: '2026-06-28', max: '2026-12-27' }, null],
  ['15.3.85', DAY, '2085-03-15'],
  ['15.3.85', { ...DAY, max: TODAY }, '1985-03-15'],
  ['1.3.00', { ...DAY, max: TODAY }, '2000-03-01'],
  ['4.5.26', { ...DAY, max: TODAY }, '2026-05-04'],
  ['5.5.2026', { ...DAY, max: TODAY }, '2026-05-05'],
  ['3.2026', MONTH, '2026-03'],
  ['03/26', MONTH, '2026-03'],
  ['032026', MONTH, '2026-03'],
  ['2026-03', MONTH, '2026-03'],
  ['3', MONTH, '2026-03'],
  ['13', MONTH, null],
  [' ', DAY, ''],
])('"%s" with %j is %s', (text, surroundings, meant) => {
  setLanguage('tr')
  expect(readDate(text, surroundings)).toBe(meant)
})

test.each<[Language, string, string]>([
  ['tr', '01.03.2026', '03.2026'],
  ['en', '03/01/2026', '03/2026'],
])('what the field shows in %s is read back as the same', (language, day, month) => {
  setLanguage(language)
  expect([formatDate('2026-03-01'), formatMonth('2026-03'), formatMonth('')]).toEqual([day, month, ''])
  expect([readDate(day, DAY), readDate(month, { ...MONTH, since: '2020-05-01' })]).toEqual(['2026-03-01', '2026-03'])
})

test("a due date that lies shortly before its record is late, not next year's", () => {
  setLanguage('tr')
  const surroundings = { unit: 'date', since: shortlyBefore('2026-12-27') } as const
  const read = ['20.12', '15.7', '27.11'].map(text => readDate(text, surroundings))
  expect(read).toEqual(['2026-12-20', '2027-07-15', '2027-11-27'])
})

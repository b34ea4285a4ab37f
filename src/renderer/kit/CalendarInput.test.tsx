// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { type ComponentProps, useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { setLanguage } from '../i18n'
import { CalendarInput } from './CalendarInput'
import { DateRangeInput } from './inputs'

afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

function startOn(today: string) {
  setLanguage('tr')
  vi.useFakeTimers({ now: new Date(`${today}T12:00`), toFake: ['Date'] })
}

/** What the field makes of a text. */
function read(label: string, text: string): string {
  const field = screen.getByLabelText<HTMLInputElement>(label)
  fireEvent.change(field, { target: { value: text } })
  fireEvent.keyDown(field, { key: 'Enter' })
  return field.value
}

test.each<[string, Partial<ComponentProps<typeof CalendarInput>>, string, string]>([
  // Over a date that the program put there: December's receipts in January, last March's in December.
  ['2027-01-02', { value: '2027-01-02' }, '31.12', '31.12.2026'],
  ['2026-12-27', { value: '2026-12-27' }, '1.3', '01.03.2026'],
  ['2026-12-27', { value: '2026-12-27' }, '27.1', '27.01.2027'],
  ['2026-12-27', { value: '2026-12-27' }, '28.1', '28.01.2026'],
  ['2026-12-31', { type: 'month', value: '2026-12' }, '1', '01.2027'],
  ['2026-12-31', { type: 'month', value: '2026-12' }, '2', '02.2026'],
  // A stored date that is put right or put off, at any time of the year.
  ['2026-12-27', { value: '2026-12-26' }, '28.12', '28.12.2026'],
  ['2026-12-27', { value: '2026-12-20' }, '5.1', '05.01.2027'],
  ['2026-12-27', { value: '2026-12-26', ahead: 274 }, '15.3', '15.03.2027'],
  ['2026-05-12', { value: '2026-05-10', ahead: 274 }, '20.5', '20.05.2026'],
  // But not in doubt: a digit of the month was missing, a stay is put off to summer, an old entry is moved over New Year, a
  // lease is renewed or extended, a cheque is due earlier, a birthday.
  ['2026-12-27', { value: '2026-12-31', since: '2026-01-02' }, '31.12', '31.12'],
  ['2026-12-27', { value: '2026-12-31', since: '2026-01-02' }, '31.12.27', '31.12.2027'],
  ['2026-12-27', { value: '2026-12-31', since: '2026-01-02' }, '31.12.26', '31.12.2026'],
  ['2026-12-27', { value: '2026-02-20' }, '20.12', '20.12'],
  ['2026-12-27', { value: '2026-12-29', ahead: 274 }, '15.7', '15.7'],
  ['2026-12-27', { value: '2025-12-30' }, '2.1', '2.1'],
  ['2026-12-27', { value: '2026-12-27', since: '2025-12-29' }, '31.1', '31.1'],
  ['2026-12-27', { value: '2027-10-30', since: '2026-11-30' }, '30.1', '30.1'],
  ['2026-12-27', { value: '1985-06-30', max: '2026-12-27' }, '1.3', '1.3'],
  ['2026-12-27', { value: '1985-06-30', max: '2026-12-27' }, '1.3.85', '01.03.1985'],
  ['2026-12-27', { value: '', max: '2026-12-27' }, '28.12', '28.12.2025'],
  // A summer's stay that is booked in winter, and put off; an end, also after its start was moved.
  ['2026-12-27', { value: '', ahead: 274 }, '15.7', '15.07.2027'],
  ['2026-12-27', { value: '', since: '2026-12-27' }, '30.6', '30.06.2027'],
  ['2026-12-27', { value: '2026-12-31', since: '2027-01-01' }, '31.12', '31.12.2027'],
  // What an old data file may hold.
  ['2026-12-27', { value: 'Mart' }, '1.3', '01.03.2026'],
])('on %s, a field with %j reads %s as %s', (today, field, text, meant) => {
  startOn(today)
  function Example() {
    const [value, setValue] = useState(field.value!)
    return <CalendarInput aria-label="Tarih" type="date" {...field} value={value} onChange={setValue} />
  }
  render(<Example />)
  expect(read('Tarih', text)).toBe(meant)
})

test('the dates between which something is looked for lie behind, one search after the other', () => {
  startOn('2026-12-27')
  function Example() {
    const [{ from, to }, setPeriod] = useState({ from: '', to: '' })
    return (
      <DateRangeInput
        {...{ from, to }}
        fromLabel="Baş"
        toLabel="Son"
        onChange={(from, to) => setPeriod({ from, to })}
      />
    )
  }
  render(<Example />)
  const typed = [
    // An end alone may be that of this month.
    ['Son', '31.12', '31.12.2026'],
    ['Son', '30.6', '30.06.2026'],
    ['Baş', '1.1', '01.01.2026'],
    ['Son', '15.1', '15.01.2026'],
    ['Baş', '1.12', '01.12.2026'],
    ['Son', '31.12', '31.12.2026'],
    ['Son', '31.3', '31.03.2026'],
    ['Baş', '1.3', '01.03.2026'],
    ['Baş', '1.1.2025', '01.01.2025'],
    ['Son', '31.1', '31.01.2025'],
    ['Baş', '1.2', '01.02.2025'],
    ['Son', '28.2', '28.02.2025'],
  ] as const
  expect(typed.map(([label, text]) => [label, text, read(label, text)])).toEqual(typed)
})

import { type ComponentPropsWithRef, type KeyboardEvent, type MouseEvent, useRef, useState } from 'react'
import { useLanguage, useT } from '../i18n'
import { Calendar, type CalendarUnit, moveInCalendar, startOfCalendar } from './Calendar'

interface CalendarInputProps extends Omit<ComponentPropsWithRef<'input'>, 'value' | 'onChange'> {
  type: CalendarUnit
  value: string
  onChange: (value: string) => void
}

/** The calendar's sign at the field's end, as the styles draw it. */
const SIGN_WIDTH = 26

/** The browser's field for typing a date or a month, with the program's own words. See `DateInput` and `MonthInput`. */
export function CalendarInput({ type, value, onChange, ...rest }: CalendarInputProps) {
  // Without one, more than four digits could be typed for the year.
  const { max = type === 'date' ? '9999-12-31' : '9999-12' } = rest
  const t = useT()
  const language = useLanguage()
  const field = useRef<HTMLInputElement>(null)
  /** Null while the calendar is closed. */
  const [marked, setMarked] = useState<string | null>(null)

  const toggle = (input: HTMLInputElement) => {
    field.current = input
    setMarked(marked === null ? startOfCalendar(type, value) : null)
  }
  const choose = (chosen: string) => {
    // Half a date is no value either, so the value alone would not wipe it.
    if (chosen === '') field.current!.value = ''
    setMarked(null)
    onChange(chosen)
  }
  // Whoever types "26" means 2026, or 1926 where the date can't lie ahead, but the browser takes it for the year 26.
  const completeYear = () => {
    const inThisCentury = `20${value.slice(2)}`
    if (value.startsWith('00')) onChange(inThisCentury > String(max) ? `19${value.slice(2)}` : inThisCentury)
  }
  // It knows no year 0 either, and makes a 1 of "00" when the year is left.
  const lastDigit = useRef('')
  const withYearAsTyped = (date: string) =>
    value === '' && lastDigit.current === '0' ? date.replace(/^0001/, '2000') : date

  const onClick = (event: MouseEvent<HTMLInputElement>) => {
    const isOnSign = event.clientX > event.currentTarget.getBoundingClientRect().right - SIGN_WIDTH
    if (isOnSign || marked !== null) toggle(event.currentTarget)
  }
  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    const { key } = event
    if (/^\d$/.test(key)) lastDigit.current = key
    const moved = marked && moveInCalendar(type, marked, key)
    if (marked && (key === 'Enter' || key === ' ')) choose(marked)
    else if (key === ' ' || (key === 'F4' && !event.altKey) || (key === 'ArrowDown' && event.altKey))
      toggle(event.currentTarget)
    else if (marked && key === 'Escape') setMarked(null)
    else if (moved) setMarked(moved)
    else {
      setMarked(null)
      if (key === 'Enter') {
        // Ends the typing of the year: until then the browser has no value for "00", and the form would be refused.
        event.currentTarget.focus()
        completeYear()
      }
      return
    }
    event.preventDefault()
  }

  return (
    <>
      <input
        // The language must stand on the field itself: React fills it before it is part of the page, and it would show
        // its first date in the browser's language.
        lang={language}
        type={type}
        data-blank={type === 'date' && value === '' ? t('components.date_blank') : undefined}
        {...rest}
        max={max}
        value={value}
        onChange={event => onChange(withYearAsTyped(event.target.value))}
        onClick={onClick}
        onKeyDown={onKeyDown}
        onBlur={event => {
          setMarked(null)
          completeYear()
          rest.onBlur?.(event)
        }}
      />
      {marked && (
        <Calendar unit={type} field={field} value={value} marked={marked} onMark={setMarked} onChoose={choose} />
      )}
    </>
  )
}

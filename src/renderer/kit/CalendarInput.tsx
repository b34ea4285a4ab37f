import { type ComponentPropsWithRef, type KeyboardEvent, type MouseEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useT } from '../i18n'
import { formatDate, formatMonth } from '../utils/dates'
import { readDate } from '../utils/readDate'
import { Calendar, type CalendarUnit, moveInCalendar, startOfCalendar } from './Calendar'
import { useTypeOver } from './useTypeOver'

interface CalendarInputProps extends Omit<ComponentPropsWithRef<'input'>, 'value' | 'onChange'> {
  type: CalendarUnit
  value: string
  onChange: (value: string) => void
}

interface Typed {
  text: string
  /** The date that it was typed over. */
  over: string
  /** What `onChange` was told of it so far. */
  told: string
  isLeft?: boolean
}

/** The calendar's sign at the field's end, as the styles draw it. */
const SIGN_WIDTH = 26

/** A text field that reads dates or months as people type them. See `DateInput` and `MonthInput`. */
export function CalendarInput({ type, value, onChange, max, ...rest }: CalendarInputProps) {
  const t = useT()
  const field = useRef<HTMLInputElement>(null)
  /** Null while the calendar is closed. */
  const [marked, setMarked] = useState<string | null>(null)
  const [lastTyped, setTyped] = useState<Typed | null>(null)
  // Any other value has come since, and is shown instead.
  const typed = lastTyped && [lastTyped.over, lastTyped.told].includes(value) ? lastTyped : null
  const text = typed?.text ?? (type === 'date' ? formatDate(value) : formatMonth(value))

  const over = typed?.over ?? value
  const read = (text: string) => (text.trim() ? readDate(text, startOfCalendar(type, over), max?.toString()) : '')
  /** Null for a text that is none. */
  const date = read(text)

  const change = (text: string) => {
    const date = read(text)
    // It can't become another one, and a filter need not wait for the next field.
    const isWhole = date !== null && text.includes(date.slice(0, 4))
    setTyped({ text, over, told: isWhole ? date : value })
    if (isWhole) onChange(date)
  }
  const leave = () => {
    setMarked(null)
    if (!typed) return
    const told = date ?? ''
    setTyped(date === null ? { ...typed, told, isLeft: true } : null)
    if (told !== value) onChange(told)
  }
  /** The next date is typed over this one. */
  const finish = (act: () => void) => {
    flushSync(act)
    field.current!.select()
  }
  const choose = (chosen: string) =>
    finish(() => {
      setMarked(null)
      setTyped(null)
      onChange(chosen)
    })
  const toggle = () => finish(() => setMarked(marked === null ? startOfCalendar(type, date) : null))

  const typeOver = useTypeOver()
  const isOnSign = (event: MouseEvent) => event.clientX > field.current!.getBoundingClientRect().right - SIGN_WIDTH
  const onMouseDown = (event: MouseEvent<HTMLInputElement>) => {
    typeOver.onMouseDown(event)
    // It is no place for the cursor.
    if (isOnSign(event)) event.preventDefault()
  }
  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    const { key } = event
    const moved = marked && moveInCalendar(type, marked, key)
    const step = { ArrowUp: 'ArrowRight', ArrowDown: 'ArrowLeft' }[key]
    const next = step && date && moveInCalendar(type, date, step)
    if (marked && (key === 'Enter' || key === ' ')) choose(marked)
    // Between two numbers, a blank is a mark.
    else if ((key === ' ' && !typed) || (key === 'F4' && !event.altKey) || (key === 'ArrowDown' && event.altKey))
      toggle()
    else if (marked && key === 'Escape') setMarked(null)
    else if (moved) setMarked(moved)
    else if (next) choose(next)
    else {
      setMarked(null)
      // Before the form is sent.
      if (key === 'Enter') finish(leave)
      return
    }
    event.preventDefault()
  }

  return (
    <>
      <input
        autoComplete="off"
        inputMode="numeric"
        placeholder={type === 'date' ? t('components.date_blank') : undefined}
        {...rest}
        {...typeOver}
        ref={field}
        // A form isn't saved with a text that is no date.
        data-calendar={date === null ? 'unread' : ''}
        aria-invalid={(typed?.isLeft && date === null) || rest['aria-invalid']}
        value={text}
        onChange={event => change(event.target.value)}
        onMouseDown={onMouseDown}
        onClick={event => (isOnSign(event) || marked !== null) && toggle()}
        onKeyDown={onKeyDown}
        onBlur={leave}
      />
      {marked && (
        <Calendar unit={type} field={field} value={date ?? ''} marked={marked} onMark={setMarked} onChoose={choose} />
      )}
    </>
  )
}

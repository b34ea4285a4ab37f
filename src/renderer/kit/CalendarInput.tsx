import {
  type ComponentPropsWithRef,
  type KeyboardEvent,
  type MouseEvent,
  useId,
  useImperativeHandle,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { useT } from '../i18n'
import { daysFrom, formatDate, formatMonth } from '../utils/dates'
import { readDate } from '../utils/readDate'
import { Calendar, type CalendarUnit, moveInCalendar, nowIn } from './Calendar'
import { useSubmitGuard } from './useSubmitGuard'

interface CalendarInputProps extends Omit<ComponentPropsWithRef<'input'>, 'value' | 'onChange'> {
  type: CalendarUnit
  value: string
  onChange: (value: string) => void
  /** How many days ahead a date may lie that is typed without its year: it is the last such day until then. 0 in a search. */
  ahead?: number
  /** Or it is the first such day since this one, as an end follows its start. */
  since?: string
}

interface Typing {
  /** What was told last, and what stood there before, which a page may keep. Any other value replaces the text. */
  value: string
  before?: string
  /** What stood there before anybody typed, or what a stored date was corrected to. */
  start: string
  /** Null while nobody types. */
  text: string | null
  isRefused?: boolean
}

/** The calendar's sign at the field's end, as the styles draw it. */
const SIGN_WIDTH = 26

/**
 * A text field that reads dates or months as people type them. What is none stays in it to be mended, is told to nobody,
 * and keeps the form around it from being sent. See `DateInput` and `MonthInput`.
 *
 * Without its year, a date is the usual one of that day. Over a stored date it must also be the nearest one to that, since a
 * wrong year would go unseen: else the year has to be typed.
 */
export function CalendarInput({
  type,
  value,
  onChange,
  ahead = 31,
  since = '',
  max,
  ref,
  ...rest
}: CalendarInputProps) {
  const t = useT()
  const field = useRef<HTMLInputElement>(null)
  useImperativeHandle(ref, () => field.current!, [])
  const errorId = useId()
  /** Null while the calendar is closed. */
  const [marked, setMarked] = useState<string | null>(null)

  const today = nowIn(type)
  const begin = (): Typing => ({ value, start: value, text: null })
  const [typing, setTyping] = useState(begin)
  const isBeingTyped = typing.text !== null && !typing.isRefused
  // A new day may begin while a date is half typed.
  if (typing.value !== value && typing.before !== value && !isBeingTyped) setTyping(begin)

  const last = max?.toString()
  const usual = since || daysFrom(last || daysFrom(today, ahead), -364)
  // What the program has put there says nothing of a year. That is only ever today, and never an end.
  const isStored = ahead > 0 && typing.start !== '' && (typing.start !== today || since !== '')
  const nearest = [daysFrom(typing.start, -182), since].sort()[1] || usual
  const read = (text: string) => {
    const readSince = (first: string) => readDate(text, { unit: type, since: first, max: last })
    const date = readSince(usual)
    if (!isStored) return date
    // Whoever types the day that stands there already means another year.
    const isSame = date === typing.start
    return date === readSince(isSame ? daysFrom(date, 1) : nearest) ? date : null
  }
  /** Null for a text that is none. */
  const date = read(typing.text ?? value)

  const tell = (date: string, text: string | null) => {
    // It may be corrected step by step.
    setTyping({ value: date, before: value, start: isStored && date ? date : typing.start, text })
    if (date !== value) onChange(date)
  }
  const change = (text: string) => {
    const date = read(text)
    // A filter need not wait for the next field. Any other date may become another one: "1.3.20" on the way to "1.3.2026".
    const isWhole = date !== null && text.includes(date.slice(0, 4))
    tell(isWhole ? date : value, text)
  }
  const settle = (): boolean => {
    if (typing.text === null) return true
    if (date === null) setTyping({ ...typing, isRefused: true })
    else tell(date, null)
    return date !== null
  }
  useSubmitGuard(field, () => rest.disabled || settle())

  /** The next date is typed over this one. */
  const finish = (act: () => void) => {
    flushSync(act)
    field.current!.select()
  }
  const choose = (chosen: string) =>
    finish(() => {
      setMarked(null)
      tell(chosen, null)
    })
  const toggle = () => finish(() => setMarked(marked === null ? date || today : null))

  const isOnSign = (event: MouseEvent) => event.clientX > field.current!.getBoundingClientRect().right - SIGN_WIDTH
  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    const { key } = event
    const moved = marked && moveInCalendar(type, marked, key)
    const step = { ArrowUp: 'ArrowRight', ArrowDown: 'ArrowLeft' }[key]
    const next = step && date && moveInCalendar(type, date, step)
    if (marked && (key === 'Enter' || key === ' ')) choose(marked)
    // Between two numbers, a blank is a mark.
    else if (
      (key === ' ' && typing.text === null) ||
      (key === 'F4' && !event.altKey) ||
      (key === 'ArrowDown' && event.altKey)
    )
      toggle()
    else if (marked && key === 'Escape') setMarked(null)
    else if (moved) setMarked(moved)
    else if (next) choose(next)
    else {
      setMarked(null)
      if (key === 'Enter') finish(settle)
      return
    }
    event.preventDefault()
  }

  return (
    <span className="date">
      <input
        autoComplete="off"
        inputMode="numeric"
        placeholder={type === 'date' ? t('components.date_blank') : undefined}
        {...rest}
        ref={field}
        data-calendar={typing.isRefused ? 'unread' : typing.text && date ? 'read' : ''}
        aria-invalid={typing.isRefused || rest['aria-invalid']}
        aria-describedby={typing.isRefused ? errorId : rest['aria-describedby']}
        value={typing.text ?? (type === 'date' ? formatDate(value) : formatMonth(value))}
        onChange={event => change(event.target.value)}
        onClick={event => (isOnSign(event) || marked !== null) && toggle()}
        onKeyDown={onKeyDown}
        onBlur={() => {
          setMarked(null)
          // A look into another window leaves the text as it is.
          if (document.activeElement !== field.current) settle()
        }}
      />
      {typing.isRefused && (
        <span className="unread" id={errorId} role="alert">
          {t('common.date_invalid')}
        </span>
      )}
      {marked && (
        <Calendar unit={type} field={field} value={date ?? ''} marked={marked} onMark={setMarked} onChoose={choose} />
      )}
    </span>
  )
}

/** Goes to a date on the page that is none. An export or a print asks it first, since no form holds them back. */
export function goToUnreadDate(): boolean {
  const unread = document.querySelector<HTMLInputElement>('[data-calendar="unread"]')
  unread?.focus()
  return unread !== null
}

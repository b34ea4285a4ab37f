import { type RefObject, useRef } from 'react'
import { createPortal } from 'react-dom'
import { addDays, todayLocal } from '../../shared/dates'
import { getDateLocale, useT } from '../i18n'
import { useMenuOverEverything } from './useMenuOverEverything'

/** A calendar offers the days of a month, or the months of a year. Both are held as the field holds them. */
export type CalendarUnit = keyof typeof UNITS

const UNITS = {
  date: {
    now: todayLocal,
    nowLabel: 'components.calendar_today',
    columns: 7,
    step: addDays,
    turn: (day: string, pages: number) => `${addMonths(day, pages)}-01`,
    title: { month: 'long', year: 'numeric' },
    cell: { day: 'numeric' },
    cellsAround: weeksAround,
    pageOf: (day: string) => day.slice(0, 7),
  },
  month: {
    now: () => todayLocal().slice(0, 7),
    nowLabel: 'components.calendar_this_month',
    columns: 4,
    step: addMonths,
    turn: (month: string, pages: number) => addMonths(month, 12 * pages),
    title: { year: 'numeric' },
    cell: { month: 'short' },
    cellsAround: (month: string) =>
      Array.from({ length: 12 }, (_, index) => addMonths(`${month.slice(0, 4)}-01`, index)),
    pageOf: (month: string) => month.slice(0, 4),
  },
} as const

interface CalendarProps {
  unit: CalendarUnit
  /** It hangs under this field, which keeps the focus and passes the keys on. */
  field: RefObject<HTMLElement | null>
  value: string
  /** Where the keyboard stands; its page is the one shown. */
  marked: string
  onMark: (marked: string) => void
  onChoose: (value: string) => void
}

/** In place of the browser's own, which speaks the browser's language. */
export function Calendar({ unit, field, value, marked, onMark, onChoose }: CalendarProps) {
  const t = useT()
  const menu = useRef<HTMLDivElement>(null)
  useMenuOverEverything(menu, field, true)
  const { now, nowLabel, columns, turn, title, cell, cellsAround, pageOf } = UNITS[unit]
  const cells = cellsAround(marked)
  const pageTitle = formatter(title)(marked)
  const cellText = formatter(cell)
  const weekdayText = formatter({ weekday: 'short' })

  const button = (text: string, onClick: () => void, label?: string) => (
    <button type="button" className="btn quiet small" tabIndex={-1} aria-label={label} onClick={onClick}>
      {text}
    </button>
  )
  return createPortal(
    <div
      ref={menu}
      className="menu calendar"
      popover="manual"
      role="dialog"
      aria-label={pageTitle}
      // A press must leave the focus in the field.
      onMouseDown={event => event.preventDefault()}
    >
      <div className="bar">
        {button('‹', () => onMark(turn(marked, -1)), t('common.pagination_prev'))}
        <b>{pageTitle}</b>
        {button('›', () => onMark(turn(marked, 1)), t('common.pagination_next'))}
      </div>
      <div style={{ gridTemplateColumns: `repeat(${columns}, 1fr)` }}>
        {unit === 'date' && cells.slice(0, columns).map(day => <small key={day}>{weekdayText(day)}</small>)}
        {cells.map(each => (
          <button
            key={each}
            type="button"
            tabIndex={-1}
            className={each === marked ? 'marked' : pageOf(each) === pageOf(marked) ? undefined : 'muted'}
            aria-pressed={each === value}
            aria-current={each === now() ? 'date' : undefined}
            onClick={() => onChoose(each)}
          >
            {cellText(each)}
          </button>
        ))}
      </div>
      <div className="bar">
        {button(t('components.calendar_clear'), () => onChoose(''))}
        {button(t(nowLabel), () => onChoose(now()))}
      </div>
    </div>,
    document.body,
  )
}

/** Today, or this month. */
export function nowIn(unit: CalendarUnit): string {
  return UNITS[unit].now()
}

/** Where a key leads in the calendar; nothing for a key that doesn't move. */
export function moveInCalendar(unit: CalendarUnit, marked: string, key: string): string | undefined {
  const { step, turn, columns } = UNITS[unit]
  const steps = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns }[key]
  const pages = { PageUp: -1, PageDown: 1 }[key]
  return steps ? step(marked, steps) : pages ? turn(marked, pages) : undefined
}

/** Always six, so that the buttons stay where they are from month to month. */
function weeksAround(day: string): string[] {
  const first = `${day.slice(0, 7)}-01`
  const firstWeekday = getDateLocale() === 'en-US' ? 0 : 1
  const daysBefore = (new Date(first).getUTCDay() - firstWeekday + 7) % 7
  return Array.from({ length: 6 * 7 }, (_, index) => addDays(first, index - daysBefore))
}

/** Answers YYYY-MM, also for a day. */
function addMonths(from: string, count: number): string {
  const date = new Date(from.slice(0, 7))
  date.setUTCMonth(date.getUTCMonth() + count)
  return date.toISOString().slice(0, 7)
}

function formatter(options: Intl.DateTimeFormatOptions): (value: string) => string {
  const { format } = new Intl.DateTimeFormat(getDateLocale(), { ...options, timeZone: 'UTC' })
  return value => format(new Date(value))
}

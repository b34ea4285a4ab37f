import { type FocusEvent, type KeyboardEvent, type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { isFocusLost } from './focus'

const CONTROLS = 'button:not(:disabled), input:not(:disabled), select:not(:disabled)'

/** Where a control stood: in which row of a table's body, and as which of that row's controls. */
interface Place {
  body: Element
  row: number
  position: number
}

/** Arrow up and down lead to the same control of the neighbouring row. */
export function moveBetweenRows(event: KeyboardEvent): void {
  const target = event.target as HTMLElement
  if (
    (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') ||
    target.matches('select, textarea, input:not([type="checkbox"])')
  )
    return
  const row = target.closest('tr')
  const neighbour = event.key === 'ArrowDown' ? row?.nextElementSibling : row?.previousElementSibling
  if (!row || !neighbour) return
  event.preventDefault()
  focusInRow(neighbour, controlsOf(row).indexOf(target))
}

/**
 * A deleted row takes the focus with it, and so does a button that goes when it has done its work. The keyboard then
 * goes on in the row that stands in the same place, or from the table's `box` when no row is left or the
 * button stood in none. Answers the `onFocus` of the table's body and of the bar over the ticked rows.
 */
export function useFocusInRows(box: RefObject<HTMLElement | null>): (event: FocusEvent<HTMLElement>) => void {
  const last = useRef<{ control: HTMLElement; place: Place | null }>(null)

  useLayoutEffect(() => {
    const lost = last.current
    if (!lost || lost.control.isConnected) return
    last.current = null
    if (!isFocusLost()) return
    const { place } = lost
    const row = place && rowNear(place)
    if (row) focusInRow(row, place.position)
    else box.current?.focus()
  })

  return ({ target, currentTarget: body }) => {
    const row = target.closest('tr')
    const place = row && { body, row: [...body.children].indexOf(row), position: controlsOf(row).indexOf(target) }
    last.current = { control: target, place }
  }
}

/** Rows without a control can only be scrolled if their box is a stop of the Tab key; other boxes are passed over. */
export function useScrollingByKeyboard(box: RefObject<HTMLElement | null>): void {
  // After every drawing, since other rows may have other controls and still take the same room.
  useEffect(() => {
    const element = box.current!
    const hasControls = element.querySelector(`tbody :is(${CONTROLS}, tr[tabindex])`) !== null
    // Until the browser has laid out the rows and tells whether they scroll, the keyboard must not be shut out.
    element.tabIndex = hasControls ? -1 : 0
    if (hasControls) return
    const observer = new ResizeObserver(() => {
      const isScrolling = element.scrollHeight > element.clientHeight || element.scrollWidth > element.clientWidth
      element.tabIndex = isScrolling ? 0 : -1
    })
    observer.observe(element)
    observer.observe(element.firstElementChild!)
    return () => observer.disconnect()
  })
}

function rowNear({ body, row }: Place): Element | undefined {
  const hasControls = (row: Element) => controlsOf(row).length > 0
  const rows = [...body.children]
  return rows.slice(row).find(hasControls) ?? rows.findLast(hasControls)
}

function focusInRow(row: Element, position: number): void {
  const controls = controlsOf(row)
  ;(controls[position] ?? controls.at(-1))?.focus()
}

function controlsOf(row: Element): HTMLElement[] {
  const inside = row.querySelectorAll<HTMLElement>(CONTROLS)
  return (row as HTMLElement).tabIndex === 0 ? [row as HTMLElement, ...inside] : [...inside]
}

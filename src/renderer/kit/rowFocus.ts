import { type FocusEvent, type KeyboardEvent, type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

const CONTROLS = 'button:not(:disabled), input:not(:disabled), select:not(:disabled)'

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
 * goes on in the row that stands in the same place, or from the table's `box` when no row is left.
 * Answers the table body's `onFocus`.
 */
export function useFocusInRows(
  box: RefObject<HTMLElement | null>,
): (event: FocusEvent<HTMLTableSectionElement>) => void {
  const last = useRef<{ control: HTMLElement; body: Element; row: number; position: number }>(null)

  useLayoutEffect(() => {
    const lost = last.current
    if (!lost || lost.control.isConnected) return
    last.current = null
    if (document.activeElement !== document.body) return
    const hasControls = (row: Element) => controlsOf(row).length > 0
    const rows = [...lost.body.children]
    const row = rows.slice(lost.row).find(hasControls) ?? rows.findLast(hasControls)
    if (row) focusInRow(row, lost.position)
    else box.current?.focus()
  })

  return ({ target, currentTarget }) => {
    const row = target.closest('tr')!
    last.current = {
      control: target,
      body: currentTarget,
      row: [...currentTarget.children].indexOf(row),
      position: controlsOf(row).indexOf(target),
    }
  }
}

/** Rows without a control can only be scrolled if their box is a stop of the Tab key; other boxes are passed over. */
export function useScrollingByKeyboard(box: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const element = box.current!
    const update = () => {
      const isScrolling = element.scrollHeight > element.clientHeight || element.scrollWidth > element.clientWidth
      element.tabIndex = isScrolling && !element.querySelector(`tbody :is(${CONTROLS}, tr[tabindex])`) ? 0 : -1
    }
    element.tabIndex = -1
    const observer = new ResizeObserver(update)
    observer.observe(element)
    observer.observe(element.firstElementChild!)
    return () => observer.disconnect()
  }, [box])
}

function focusInRow(row: Element, position: number): void {
  const controls = controlsOf(row)
  ;(controls[position] ?? controls.at(-1))?.focus()
}

function controlsOf(row: Element): HTMLElement[] {
  const inside = row.querySelectorAll<HTMLElement>(CONTROLS)
  return (row as HTMLElement).tabIndex === 0 ? [row as HTMLElement, ...inside] : [...inside]
}

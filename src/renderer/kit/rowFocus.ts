import { type FocusEvent, type KeyboardEvent, useLayoutEffect, useRef } from 'react'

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
 * goes on in the row that stands in the same place. Answers the table body's `onFocus`.
 */
export function useFocusInRows(): (event: FocusEvent<HTMLTableSectionElement>) => void {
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

function focusInRow(row: Element, position: number): void {
  const controls = controlsOf(row)
  ;(controls[position] ?? controls.at(-1))?.focus()
}

function controlsOf(row: Element): HTMLElement[] {
  const inside = row.querySelectorAll<HTMLElement>('button, input, select')
  return (row as HTMLElement).tabIndex === 0 ? [row as HTMLElement, ...inside] : [...inside]
}

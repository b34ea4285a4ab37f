// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { type Column, DataTable } from './DataTable'

vi.mock('../api', () => import('../testing/fakeApi'))
afterEach(cleanup)

const COLUMNS: Column<{ id: number }>[] = [{ key: 'id', header: 'common.name', cell: row => `row ${row.id}` }]
const rows = Array.from({ length: 20_000 }, (_, index) => ({ id: index + 1 }))

/** The first thousand rows have one line, the others two. */
const heightOfRow = (id: number) => (id <= 1_000 ? 30 : 48)

test('every row of a whole list can be scrolled to, though few are drawn and their heights differ', () => {
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    return { height: heightOfRow(idOf(this)) } as DOMRect
  })
  const { rerender } = render(<DataTable isWhole height="fill" columns={COLUMNS} rows={rows} />)
  const table = screen.getByRole<HTMLTableElement>('table')
  const box = table.parentElement!
  const scrollTo = (top: number) => {
    box.scrollTop = top
    fireEvent.scroll(box)
  }
  const rowAtTop = () => {
    let bottom = Number.parseFloat(table.style.marginBlock)
    return [...table.querySelectorAll('tbody tr')].map(idOf).find(id => {
      bottom += heightOfRow(id)
      return bottom > box.scrollTop
    })
  }

  scrollTo(776 * 30)
  expect(rowAtTop()).toBe(777)
  // Up from the middle, through rows whose height was only guessed: no step skips or repeats any.
  scrollTo(300_000)
  for (let step = 0; step < 12; step++) {
    const before = rowAtTop()!
    scrollTo(box.scrollTop - 20 * 48)
    expect(rowAtTop()).toBe(before - 20)
  }
  scrollTo(1_000_000)
  expect(screen.getByText('row 20000')).toBeTruthy()
  expect(table.querySelectorAll('tr').length).toBeLessThan(300)

  // A filter leaves fewer rows than were scrolled past.
  rerender(<DataTable isWhole height="fill" columns={COLUMNS} rows={rows.slice(0, 3)} />)
  expect(screen.getByText('row 1')).toBeTruthy()
})

function idOf(row: Element): number {
  return Number(row.textContent!.slice('row '.length))
}

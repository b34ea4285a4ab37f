// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { type Column, DataTable } from './DataTable'

vi.mock('../api', () => import('../testing/fakeApi'))
afterEach(cleanup)

const COLUMNS: Column<{ id: number }>[] = [{ key: 'id', header: 'common.name', cell: row => `row ${row.id}` }]
const rows = Array.from({ length: 20_000 }, (_, index) => ({ id: index + 1 }))

test('every row of a whole list can be scrolled to, though few are drawn', () => {
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(30)
  const { rerender } = render(<DataTable isWhole height="fill" columns={COLUMNS} rows={rows} />)
  const table = screen.getByRole('table')
  for (const id of [1, 777, 10_000, 20_000]) {
    table.parentElement!.scrollTop = (id - 1) * 30
    fireEvent.scroll(table.parentElement!)
    expect(screen.getByText(`row ${id}`)).toBeTruthy()
    expect(screen.getAllByRole('row').length).toBeLessThan(300)
  }
  // A filter leaves fewer rows than were scrolled past.
  rerender(<DataTable isWhole height="fill" columns={COLUMNS} rows={rows.slice(0, 3)} />)
  expect(screen.getByText('row 1')).toBeTruthy()
})

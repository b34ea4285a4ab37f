// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { type Column, DataTable } from './DataTable'

interface Row {
  id: number
  isOpen: boolean
}

const COLUMNS: Column<Row>[] = [{ key: 'id', header: 'common.name', cell: row => row.id }]

afterEach(cleanup)

test('rows can be scrolled by keyboard as soon as none of them has a button left', () => {
  const table = (isOpen: boolean) => (
    <DataTable
      columns={COLUMNS}
      rows={[{ id: 1, isOpen }]}
      actions={[{ label: 'common.delete', onClick: () => {}, isHidden: row => !row.isOpen }]}
    />
  )
  const { container, rerender } = render(table(true))
  const box = container.querySelector<HTMLElement>('.table')!
  expect(box.tabIndex).toBe(-1)
  rerender(table(false))
  expect(box.tabIndex).toBe(0)
  rerender(table(true))
  expect(box.tabIndex).toBe(-1)
})

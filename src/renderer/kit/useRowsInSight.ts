import { type UIEvent, useState } from 'react'

/** Rows are drawn and dropped by so many; more than a tall window shows. */
const CHUNK = 50

interface RowsInSight<Row> {
  rows: readonly Row[]
  /** How many rows the table leaves out before and after these. */
  before: number
  after: number
  onScroll: (event: UIEvent<HTMLElement>) => void
}

/** Of a list with thousands of rows, only those around the visible part are drawn. All rows have the same height. */
export function useRowsInSight<Row>(all: readonly Row[], isWhole: boolean): RowsInSight<Row> {
  const [scrolledChunk, setScrolledChunk] = useState(0)
  const onScroll = ({ currentTarget }: UIEvent<HTMLElement>) => {
    const rowHeight = currentTarget.querySelector<HTMLElement>('tbody > tr')?.offsetHeight
    if (isWhole && rowHeight) setScrolledChunk(Math.floor(currentTarget.scrollTop / rowHeight / CHUNK))
  }
  if (!isWhole) return { rows: all, before: 0, after: 0, onScroll }

  const lastChunk = Math.max(0, Math.ceil(all.length / CHUNK) - 1)
  const before = Math.max(0, Math.min(scrolledChunk, lastChunk) - 1) * CHUNK
  const rows = all.slice(before, before + 4 * CHUNK)
  return { rows, before, after: all.length - before - rows.length, onScroll }
}

import { type RefObject, useLayoutEffect, useState } from 'react'

/** Rows are drawn and dropped by so many; more than a tall window shows. */
const CHUNK = 50
const DRAWN_CHUNKS = 4

interface RowsInSight<Row> {
  rows: readonly Row[]
  /** The pixels that the table leaves empty before and after these. */
  before: number
  after: number
  onScroll: () => void
}

/** The mean height of a row in each chunk that was drawn; the first stands in for those that never were. */
type RowHeights = readonly (number | undefined)[]

/** Of a list with thousands of rows, only those around the visible part of `box` are drawn. */
export function useRowsInSight<Row>(
  all: readonly Row[],
  isWhole: boolean,
  box: RefObject<HTMLElement | null>,
): RowsInSight<Row> {
  const [scrolledChunk, setScrolledChunk] = useState(0)
  const [rowHeights, setRowHeights] = useState<RowHeights>([])
  const isPartly = isWhole && all.length > DRAWN_CHUNKS * CHUNK
  const chunkCount = Math.ceil(all.length / CHUNK)
  const first = Math.max(0, Math.min(scrolledChunk, chunkCount - 1) - 1)
  const end = Math.min(first + DRAWN_CHUNKS, chunkCount)

  const rowHeightIn = (chunk: number) => rowHeights[chunk] ?? rowHeights[0] ?? 0
  const heightOf = (chunk: number) => rowHeightIn(chunk) * Math.min(CHUNK, all.length - chunk * CHUNK)
  const heightBetween = (from: number, to: number) => {
    let height = 0
    for (let chunk = from; chunk < to; chunk++) height += heightOf(chunk)
    return height
  }

  useLayoutEffect(() => {
    if (!isPartly) return
    const measured = measureChunks(box.current!)
    if (measured.every((height, index) => Math.abs(height - (rowHeights[first + index] ?? 0)) < 0.01)) return
    // The chunk above those in sight was only guessed at; what the guess missed must not move them.
    if (first < scrolledChunk && rowHeights[0]) box.current!.scrollTop += (measured[0]! - rowHeightIn(first)) * CHUNK
    const next = [...rowHeights]
    for (const [index, height] of measured.entries()) next[first + index] = height
    setRowHeights(next)
  }, [all, isPartly, first])

  const onScroll = () => {
    if (!isPartly) return
    let chunk = 0
    for (let rest = box.current!.scrollTop; chunk < chunkCount - 1 && rest >= heightOf(chunk); chunk++) {
      rest -= heightOf(chunk)
    }
    setScrolledChunk(chunk)
  }

  if (!isPartly) return { rows: all, before: 0, after: 0, onScroll }
  const rows = all.slice(first * CHUNK, end * CHUNK)
  return { rows, before: heightBetween(0, first), after: heightBetween(end, chunkCount), onScroll }
}

function measureChunks(box: HTMLElement): number[] {
  const heights = [...box.querySelector('tbody')!.children].map(row => row.getBoundingClientRect().height)
  return Array.from({ length: Math.ceil(heights.length / CHUNK) }, (_, chunk) => {
    const rows = heights.slice(chunk * CHUNK, (chunk + 1) * CHUNK)
    return rows.reduce((sum, height) => sum + height) / rows.length
  })
}

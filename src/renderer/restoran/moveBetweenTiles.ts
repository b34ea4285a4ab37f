import type { KeyboardEvent } from 'react'

/** For a grid's `onKeyDown`: the arrow keys lead to the neighbouring tile. */
export function moveBetweenTiles(event: KeyboardEvent<HTMLElement>): void {
  const grid = event.currentTarget
  const tiles = [...grid.querySelectorAll<HTMLElement>('.tile')]
  const position = tiles.indexOf(event.target as HTMLElement)
  const columns = getComputedStyle(grid).gridTemplateColumns.split(' ').length
  const step = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns }[event.key]
  if (position < 0 || step === undefined) return
  event.preventDefault()
  tiles[position + step]?.focus()
}

import type { MouseEvent } from 'react'

/** The core answers within a double click, whose second half would stop the server again or draw another PIN. */
export function singleClick(act: () => unknown): (event: MouseEvent) => void {
  return event => {
    if (event.detail <= 1) act()
  }
}

import { type Part, showParts } from './dom'
import { sheetMessage } from './sheet'

/** A tap was meant for what the screen showed a moment before. */

/** Longer than a double tap takes. */
const SEEN_AFTER_MS = 400
const SAME_SPOT_PX = 25

/** Lines that have moved under the finger, or an answer that changes what a booking would be. */
type Change = 'lines' | 'answer'

const changedAt: Record<Change, number> = { lines: Number.NEGATIVE_INFINITY, answer: Number.NEGATIVE_INFINITY }

export function noteChange(change: Change): void {
  changedAt[change] = performance.now()
}

/** False for a tap that follows at once on one of these changes. */
export function isTapMeant(...changes: Change[]): boolean {
  return changes.every(change => performance.now() - changedAt[change] >= SEEN_AFTER_MS)
}

/** The handler for a button of a line. */
export function lineTap(action: () => void): () => void {
  return () => {
    if (isTapMeant('lines')) action()
  }
}

const movedAt = new WeakMap<EventTarget, number>()

/** `showParts` for entries with buttons. A tap right after one of them has moved was meant for another. */
export function showEntries(parent: HTMLElement, parts: (Part | false)[]): HTMLElement[] {
  const before = [...parent.children]
  const entries = showParts(parent, parts)
  if (before.some((entry, place) => entry.isConnected && entry !== entries[place]))
    movedAt.set(parent, performance.now())
  return entries
}

function hasJustMoved(node: EventTarget): boolean {
  return performance.now() - (movedAt.get(node) ?? Number.NEGATIVE_INFINITY) < SEEN_AFTER_MS
}

/**
 * A double tap on a sheet's "Save" must not reach the "Send" that lay under it. On a product it means two pieces, also
 * when the first tap clears a message and the list moves.
 */
export function keepTapsOnTheirButton(): void {
  let first = { button: null as HTMLButtonElement | null, x: 0, y: 0 }
  let tappedAt = Number.NEGATIVE_INFINITY
  const onTap = (event: MouseEvent) => {
    // `detail` is 0 for a key. Beyond that it says nothing: phones call every tap the first.
    if (event.detail === 0) return
    const { clientX: x, clientY: y } = event
    const button = (event.target as Element).closest('button')
    const isSecond = performance.now() - tappedAt < SEEN_AFTER_MS && Math.hypot(x - first.x, y - first.y) < SAME_SPOT_PX
    if (isSecond ? button !== first.button : event.composedPath().some(hasJustMoved)) {
      event.stopPropagation()
      event.preventDefault()
      // Who sees no effect taps again at once, and must get through.
      if (!isSecond || !first.button?.isConnected || sheetMessage()) return
      first.button.click()
    } else if (!isSecond) first = { button, x, y }
    tappedAt = performance.now()
  }
  document.addEventListener('click', onTap, { capture: true })
}

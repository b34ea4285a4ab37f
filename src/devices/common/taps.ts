/** A tap was meant for what the screen showed a moment before. */

/** Longer than a double tap takes. */
const SEEN_AFTER_MS = 400
const SAME_SPOT_PX = 25

let changedAt = Number.NEGATIVE_INFINITY

/** Lines have moved under the finger, or the page says something that changes what a button would do. */
export function noteChangedScreen(): void {
  changedAt = performance.now()
}

/** False for a tap that follows at once. */
export function isTapMeant(): boolean {
  return performance.now() - changedAt >= SEEN_AFTER_MS
}

/** The handler for a button of a line. */
export function lineTap(action: () => void): () => void {
  return () => {
    if (isTapMeant()) action()
  }
}

/** A double tap on a sheet's "Save" must not reach the "Send" that lay under it. */
export function keepDoubleTapsOnTheirButton(): void {
  let first = { button: null as Element | null, x: 0, y: 0 }
  let tappedAt = Number.NEGATIVE_INFINITY
  const onTap = (event: MouseEvent) => {
    // `detail` is 0 for a key. Beyond that it says nothing: phones call every tap the first.
    if (event.detail === 0) return
    const { clientX: x, clientY: y } = event
    const button = (event.target as Element).closest('button')
    const isSecond = performance.now() - tappedAt < SEEN_AFTER_MS && Math.hypot(x - first.x, y - first.y) < SAME_SPOT_PX
    tappedAt = performance.now()
    if (!isSecond) first = { button, x, y }
    else if (button !== first.button) {
      event.stopPropagation()
      event.preventDefault()
    }
  }
  document.addEventListener('click', onTap, { capture: true })
}

/** A tap can make another button move under the finger. The tap that follows at once was not meant for that one. */

const SETTLE_MS = 300

let lineRemovedAt = Number.NEGATIVE_INFINITY

export function noteLineRemoved(): void {
  lineRemovedAt = performance.now()
}

/** The handler for a button of a line. */
export function lineTap(action: () => void): () => void {
  return () => {
    if (performance.now() - lineRemovedAt >= SETTLE_MS) action()
  }
}

/** A double tap on a sheet's "Save" must not reach the "Send" that lay under it. */
export function keepDoubleTapsOnTheirButton(): void {
  let firstButton: Element | null = null
  const onTap = (event: MouseEvent) => {
    const button = (event.target as Element).closest('button')
    if (event.detail <= 1) firstButton = button
    else if (button !== firstButton) {
      event.stopPropagation()
      event.preventDefault()
    }
  }
  document.addEventListener('click', onTap, { capture: true })
}

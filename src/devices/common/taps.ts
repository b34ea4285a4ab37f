/**
 * A finger takes a moment to arrive, and meanwhile an answer, a colleague or a message may have changed the page. So a tap
 * counts only on a button that has stood in its place for that moment. This watches all buttons; no list needs to care.
 */

/** Longer than a double tap takes. */
const SEEN_AFTER_MS = 400
const SAME_SPOT_PX = 25

interface Place {
  x: number
  y: number
  since: number
}

interface Tap {
  button: HTMLButtonElement
  x: number
  y: number
  at: number
}

let places = new Map<HTMLButtonElement, Place>()
/** The last one that counted. One that didn't must not keep the next from counting. */
let lastTap: Tap | null = null
let isTapUnderWay = false

export function ignoreStrayTaps(): void {
  const changes = {
    childList: true,
    characterData: true,
    attributeFilter: ['class', 'disabled', 'hidden'],
    subtree: true,
  }
  new MutationObserver(() => notePlaces()).observe(document.body, changes)
  window.addEventListener('resize', () => notePlaces())
  // Once it has come to rest: to measure a long list in every frame would make it stutter.
  let scrollTimer: number | undefined
  const onScroll = () => {
    clearTimeout(scrollTimer)
    scrollTimer = window.setTimeout(() => notePlaces({ isScroll: true }), 100)
  }
  document.addEventListener('scroll', onScroll, { capture: true, passive: true })
  document.addEventListener('click', onTap, { capture: true })
  document.addEventListener('click', () => {
    isTapUnderWay = false
  })
}

/** For a change of what the buttons stand for that moves none of them: whoever taps at once has not seen it. */
export function doubtNextTap(): void {
  for (const place of places.values()) place.since = performance.now()
}

function onTap(event: MouseEvent): void {
  const button = (event.target as Element).closest('button')
  // `detail` is 0 for a key, which has no place to miss.
  if (!button || event.detail === 0) return
  const tap = { button, x: event.clientX, y: event.clientY, at: performance.now() }
  if (isTapMeant(tap)) {
    lastTap = tap
    isTapUnderWay = true
  } else {
    event.stopPropagation()
    event.preventDefault()
  }
}

function isTapMeant({ button, x, y, at }: Tap): boolean {
  // A double tap on "Add items" must not order the dish that comes to lie there.
  const isSecond = lastTap && at - lastTap.at < SEEN_AFTER_MS && Math.hypot(x - lastTap.x, y - lastTap.y) < SAME_SPOT_PX
  if (isSecond && button !== lastTap?.button) return false
  return at - (places.get(button)?.since ?? at) >= SEEN_AFTER_MS
}

/**
 * Where every button stands that a finger can reach, and since when. One that was disabled or lay under a sheet starts
 * anew: the finger may still have been aiming at the sheet.
 */
function notePlaces({ isScroll = false } = {}): void {
  const now = performance.now()
  const before = places
  const sheet = document.querySelector('.sheet')
  const sheetTop = sheet?.getBoundingClientRect().top ?? Number.POSITIVE_INFINITY
  places = new Map()
  for (const button of document.querySelectorAll<HTMLButtonElement>('button:enabled')) {
    const { x, y, bottom } = button.getBoundingClientRect()
    const isInSheet = sheet?.contains(button)
    if (!isInSheet && bottom > sheetTop) continue
    const place = before.get(button)
    let since = now
    if (place && (isScroll || (place.x === x && place.y === y))) since = place.since
    // Who opens a question knows where its buttons will be.
    else if (!place && isInSheet && isTapUnderWay) since = Number.NEGATIVE_INFINITY
    places.set(button, { x, y, since })
  }
}

/**
 * A finger takes a moment to arrive, and meanwhile an answer, a colleague or a message may have changed the page. So a tap
 * counts for nothing where something else stood a moment ago: it was meant for that. This watches all buttons; no list
 * needs to care.
 */

/** Longer than a double tap takes. */
const MOMENT_MS = 400
const SAME_SPOT_PX = 25

/** Where everything stands that a finger aims at. */
type Layout = { node: Element; isEnabled: boolean; box: DOMRect }[]

let layout: Layout = []
let pastLayouts: { layout: Layout; endedAt: number }[] = []
/** When a tap has last changed the page. Whoever tapped knows what has come up, though not what that has pushed away. */
let tapChangedAt = Number.NEGATIVE_INFINITY
/** The last one that counted. One that didn't must not keep the next from counting. */
let lastTap: { button: Element; x: number; y: number; at: number } | null = null
/** While it is true, what changes has been asked for by a tap. */
let isAskedFor = false
let doubtedAt = Number.NEGATIVE_INFINITY

export function ignoreStrayTaps(): void {
  const changes = {
    childList: true,
    characterData: true,
    attributeFilter: ['class', 'disabled', 'hidden'],
    subtree: true,
  }
  new MutationObserver(noteChange).observe(document.body, changes)
  window.addEventListener('resize', noteChange)
  // Once it has come to rest: to measure a long list in every frame would make it stutter.
  let scrollTimer: number | undefined
  const onScroll = () => {
    clearTimeout(scrollTimer)
    scrollTimer = window.setTimeout(() => {
      layout = measure()
    }, 100)
  }
  document.addEventListener('scroll', onScroll, { capture: true, passive: true })
  document.addEventListener('click', onTap, { capture: true })
  document.addEventListener('click', () => {
    isAskedFor = false
  })
}

/** For a change that its tap didn't ask for: whoever taps at once has not seen it. */
export function doubtNextTap(): void {
  doubtedAt = performance.now()
}

/** For a view that is drawn next, with the answer to a tap: whoever tapped waits for what is on it. */
export function expectChange(): void {
  isAskedFor = true
  setTimeout(() => {
    isAskedFor = false
  })
}

function onTap(event: MouseEvent): void {
  const button = (event.target as Element).closest('button')
  // `detail` is 0 for a key, which has no place to miss.
  if (!button || event.detail === 0) return
  const { clientX: x, clientY: y } = event
  if (isTapMeant(button, x, y)) {
    lastTap = { button, x, y, at: performance.now() }
    isAskedFor = true
  } else {
    event.stopPropagation()
    event.preventDefault()
  }
}

function isTapMeant(button: Element, x: number, y: number): boolean {
  if (isRecent(doubtedAt)) return false
  // A double tap on "Add items" must not order the dish that comes to lie there.
  const isSecond = lastTap && isRecent(lastTap.at) && Math.hypot(x - lastTap.x, y - lastTap.y) < SAME_SPOT_PX
  if (isSecond && button !== lastTap?.button) return false
  return pastLayouts.every(({ layout, endedAt }) => {
    const isNew = !layout.some(({ node }) => node === button)
    if (!isRecent(endedAt) || (isNew && endedAt <= tapChangedAt)) return true
    const there = layout.filter(({ box }) => x >= box.left && x < box.right && y >= box.top && y < box.bottom)
    return there.length === 0 || there.some(({ node, isEnabled }) => node === button && isEnabled)
  })
}

function noteChange(): void {
  const now = performance.now()
  pastLayouts = pastLayouts.filter(({ endedAt }) => isRecent(endedAt))
  pastLayouts.push({ layout, endedAt: now })
  if (isAskedFor || isSheetDone()) tapChangedAt = now
  layout = measure()
}

/** It closes with the answer to its own button. When it closes by itself, a finger may still be aiming at it. */
function isSheetDone(): boolean {
  if (!lastTap || !isRecent(lastTap.at) || !lastTap.button.matches('.sheet .primary')) return false
  const { button } = lastTap
  return !button.isConnected && layout.some(({ node }) => node === button)
}

function measure(): Layout {
  // A sheet keeps all fingers from what it lies on.
  const reachable = document.querySelector('.overlay') ?? document
  return [...reachable.querySelectorAll('button, input, select')].map(node => ({
    node,
    isEnabled: !node.matches(':disabled'),
    box: node.getBoundingClientRect(),
  }))
}

function isRecent(time: number): boolean {
  return performance.now() - time < MOMENT_MS
}

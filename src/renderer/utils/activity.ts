const CHECK_INTERVAL_MS = 30_000
const ACTIVITY_EVENTS = ['mousemove', 'keydown', 'click', 'wheel']

/** Calls `onIdle` once, when nobody has touched the program for so long. Answers what ends the watch. */
export function watchActivity(limitMs: number, onIdle: () => void): () => void {
  let lastActivity = Date.now()
  const stop = () => {
    clearInterval(timer)
    for (const name of ACTIVITY_EVENTS) window.removeEventListener(name, noteActivity)
  }
  const check = () => {
    if (Date.now() - lastActivity < limitMs) return false
    stop()
    onIdle()
    return true
  }
  // After the computer slept, the first mouse move can come before the next check; it must not cancel what is due.
  const noteActivity = () => {
    if (!check()) lastActivity = Date.now()
  }
  const timer = setInterval(check, CHECK_INTERVAL_MS)
  for (const name of ACTIVITY_EVENTS) window.addEventListener(name, noteActivity, { passive: true })
  return stop
}

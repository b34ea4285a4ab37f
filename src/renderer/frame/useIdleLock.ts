import { useEffect } from 'react'
import { api } from '../api'
import { useLatest } from '../kit/useLatest'
import { IDLE_LOCK_CHANGED_EVENT } from '../windowEvents'

const IDLE_CHECK_INTERVAL_MS = 30_000
const IDLE_ACTIVITY_EVENTS = ['mousemove', 'keydown', 'click', 'wheel']

/** Calls `onIdle` once nobody has touched the program for the minutes that the settings name. */
export function useIdleLock({ enabled, onIdle }: { enabled: boolean; onIdle: () => void }): void {
  const latestOnIdle = useLatest(onIdle)

  useEffect(() => {
    if (!enabled) return
    let stopWatching = () => {}
    let isCurrent = true
    let round = 0

    const arm = async () => {
      stopWatching()
      const thisRound = ++round
      const minutes = await api.app.idleLock.get().catch(() => 0)
      if (!isCurrent || thisRound !== round || !(Number.isFinite(minutes) && minutes > 0)) return
      stopWatching = watchActivity(minutes * 60_000, () => latestOnIdle.current())
    }

    void arm()
    window.addEventListener(IDLE_LOCK_CHANGED_EVENT, arm)
    return () => {
      isCurrent = false
      stopWatching()
      window.removeEventListener(IDLE_LOCK_CHANGED_EVENT, arm)
    }
  }, [enabled, latestOnIdle])
}

/** Calls `onIdle` once, when nobody has touched the program for so long. Answers what ends the watch. */
export function watchActivity(limitMs: number, onIdle: () => void): () => void {
  let lastActivity = Date.now()
  const stop = () => {
    clearInterval(timer)
    for (const name of IDLE_ACTIVITY_EVENTS) window.removeEventListener(name, noteActivity)
  }
  const check = () => {
    if (Date.now() - lastActivity < limitMs) return false
    stop()
    onIdle()
    return true
  }
  // After the computer slept, the first mouse move can come before the next check; it must not cancel a lock that is due.
  const noteActivity = () => {
    if (!check()) lastActivity = Date.now()
  }
  const timer = setInterval(check, IDLE_CHECK_INTERVAL_MS)
  for (const name of IDLE_ACTIVITY_EVENTS) window.addEventListener(name, noteActivity, { passive: true })
  return stop
}

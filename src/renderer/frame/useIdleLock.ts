import { useEffect } from 'react'
import { api } from '../api'
import { useLatest } from '../kit/useLatest'
import { watchActivity } from '../utils/activity'
import { IDLE_LOCK_CHANGED_EVENT } from '../windowEvents'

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

import { useEffect } from 'react'
import { watchActivity } from '../utils/activity'
import { useLatest } from './useLatest'

/** Nobody reads a report for so long, and a drawer is counted faster. */
const LONG_PAUSE_MS = 60 * 60_000

/** Calls `onPause` after every hour in which nobody has touched the program. Something may be half typed. */
export function useLongPause(onPause: () => void): void {
  const latest = useLatest(onPause)
  useEffect(() => {
    let stopWatching: () => void
    const watch = () => {
      stopWatching = watchActivity(LONG_PAUSE_MS, () => {
        latest.current()
        watch()
      })
    }
    watch()
    return () => stopWatching()
  }, [latest])
}

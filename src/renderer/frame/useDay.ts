import { useEffect, useState } from 'react'
import { todayStr } from '../utils/dates'
import { hasUnsavedForms } from '../windowEvents'
import { watchActivity } from './useIdleLock'

/** Whoever works past midnight is not interrupted. */
const PAUSE_MS = 10 * 60_000

/** Many shops never close the program. This is the date of the last pause in which nothing was typed and unsaved. */
export function useDay(): string {
  const [day, setDay] = useState(todayStr)
  useEffect(() => {
    let stopWatching: () => void
    const watch = () => {
      stopWatching = watchActivity(PAUSE_MS, () => {
        if (!hasUnsavedForms()) setDay(todayStr())
        watch()
      })
    }
    watch()
    return () => stopWatching()
  }, [])
  return day
}

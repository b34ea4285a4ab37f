import { useEffect } from 'react'
import { todayStr } from './dates'
import { createStore, useStore } from './store'

/**
 * Many shops never close the program, so what stands on the screen must hear of a new day, and of entries that no
 * screen has made itself. It is asked for again in its place: nothing typed, opened or scrolled is lost.
 */
const now = createStore({ today: todayStr() })

/** Another object each time that what is shown has become outdated. */
export function useNow(): { today: string } {
  return useStore(now)
}

export function outdateScreens(): void {
  now.set({ today: todayStr() })
}

const LOOK_INTERVAL_MS = 10_000

/** Looks at the calendar; after the computer slept, the hand on the mouse or a key may come before the timer. */
export function useNewDays(): void {
  useEffect(() => {
    const look = () => {
      if (todayStr() !== now.get().today) outdateScreens()
    }
    const timer = setInterval(look, LOOK_INTERVAL_MS)
    window.addEventListener('mousemove', look)
    window.addEventListener('keydown', look)
    return () => {
      clearInterval(timer)
      window.removeEventListener('mousemove', look)
      window.removeEventListener('keydown', look)
    }
  }, [])
}

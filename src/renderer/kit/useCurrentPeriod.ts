import { useState } from 'react'
import { isAnythingHalfTyped } from '../windowEvents'
import { useLongPause } from './useLongPause'

/**
 * The day, month or year of a screen that starts with the one that `now` tells. Overnight it starts again; what somebody
 * has chosen, or looks at around midnight, stays. So does a period in use: figures or a form that belong to it stand there
 * and name it nowhere else.
 */
export function useCurrentPeriod(
  now: () => string,
  isInUse = () => false,
): [period: string, choose: (period: string) => void] {
  const [start, setStart] = useState(now)
  const [period, choose] = useState(start)
  useLongPause(() => {
    if (isInUse() || isAnythingHalfTyped()) return
    setStart(now)
    if (period === start) choose(now())
  })
  return [period, choose]
}

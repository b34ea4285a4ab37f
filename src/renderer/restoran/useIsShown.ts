import { type RefObject, useEffect, useRef } from 'react'

/** Tells an answer that arrives late whether the component that asked is still on the screen. */
export function useIsShown(): RefObject<boolean> {
  const isShown = useRef(false)
  useEffect(() => {
    isShown.current = true
    return () => {
      isShown.current = false
    }
  }, [])
  return isShown
}

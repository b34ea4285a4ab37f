import { type RefObject, useLayoutEffect, useRef } from 'react'

/** Lets a lasting callback or listener read what the newest drawing was given. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value)
  useLayoutEffect(() => {
    latest.current = value
  })
  return latest
}

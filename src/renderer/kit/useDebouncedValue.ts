import { useEffect, useState } from 'react'

/** Follows a value once it has stayed the same for a moment, so typing doesn't send a request at every key. */
export function useDebouncedValue<Value>(value: Value, delayMs = 200): Value {
  const [settled, setSettled] = useState(value)
  useEffect(() => {
    const timer = setTimeout(() => setSettled(value), delayMs)
    return () => clearTimeout(timer)
  }, [value, delayMs])
  return settled
}

import { useSyncExternalStore } from 'react'

/** A value that outlives every screen; those that show it are drawn again when it is set. */
interface Store<Value> {
  get: () => Value
  set: (value: Value) => void
  /** Answers the function that ends it. */
  subscribe: (listener: () => void) => () => void
}

export function createStore<Value>(start: Value): Store<Value> {
  let current = start
  const listeners = new Set<() => void>()
  return {
    get: () => current,
    set: value => {
      current = value
      for (const listener of listeners) listener()
    },
    subscribe: listener => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}

export function useStore<Value>({ subscribe, get }: Store<Value>): Value {
  return useSyncExternalStore(subscribe, get)
}

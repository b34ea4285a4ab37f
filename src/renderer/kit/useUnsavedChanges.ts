import { useEffect, useRef } from 'react'
import { registerUnsavedForm, syncUnsavedFormFlag } from '../windowEvents'

/** Leaving the page, locking and closing the window ask first while any form says that it is dirty. */
export function useUnsavedChanges(dirty: boolean): void {
  const latest = useRef(dirty)
  useEffect(() => registerUnsavedForm(() => latest.current), [])
  useEffect(() => {
    latest.current = dirty
    syncUnsavedFormFlag()
  }, [dirty])
}

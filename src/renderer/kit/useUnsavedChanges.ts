import { useEffect } from 'react'
import { registerUnsavedForm, syncUnsavedFormFlag } from '../windowEvents'
import { useLatest } from './useLatest'

/** Leaving the page, locking and closing the window ask first while any form says that it is dirty. */
export function useUnsavedChanges(dirty: boolean): void {
  const latest = useLatest(dirty)
  useEffect(() => registerUnsavedForm(() => latest.current), [latest])
  useEffect(syncUnsavedFormFlag, [dirty])
}

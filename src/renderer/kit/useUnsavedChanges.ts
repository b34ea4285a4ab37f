import { useEffect } from 'react'
import { registerUnsavedForm, syncUnsavedFormFlag } from '../windowEvents'
import { useLatest } from './useLatest'

/**
 * Leaving the page, locking and closing the window ask first while any form says that it is dirty. One that isn't
 * guarded only keeps back what would open by itself.
 */
export function useUnsavedChanges(dirty: boolean, isGuarded = true): void {
  const latest = useLatest(dirty)
  useEffect(() => registerUnsavedForm(() => latest.current, isGuarded), [latest, isGuarded])
  useEffect(syncUnsavedFormFlag, [dirty])
}

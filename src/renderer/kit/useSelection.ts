import { useCallback, useMemo, useState } from 'react'

export interface Selection {
  selected: ReadonlySet<number>
  count: number
  isSelected: (id: number) => boolean
  toggle: (id: number) => void
  /** Selects all of them, or none when all are selected already. */
  toggleAll: (ids: readonly number[]) => void
  clear: () => void
  isAllSelected: (ids: readonly number[]) => boolean
}

const NOTHING: ReadonlySet<number> = new Set()

/** The ticked rows of a list, by id, in the order in which they were ticked. */
export function useSelection(): Selection {
  const [selected, setSelected] = useState(NOTHING)

  const toggle = useCallback((id: number) => {
    setSelected(before => {
      const after = new Set(before)
      if (!after.delete(id)) after.add(id)
      return after
    })
  }, [])
  const toggleAll = useCallback((ids: readonly number[]) => {
    setSelected(before => {
      const after = new Set(before)
      if (hasAll(before, ids)) for (const id of ids) after.delete(id)
      else for (const id of ids) after.add(id)
      return after
    })
  }, [])
  const clear = useCallback(() => setSelected(NOTHING), [])

  return useMemo(
    () => ({
      selected,
      count: selected.size,
      isSelected: id => selected.has(id),
      toggle,
      toggleAll,
      clear,
      isAllSelected: ids => hasAll(selected, ids),
    }),
    [selected, toggle, toggleAll, clear],
  )
}

function hasAll(selected: ReadonlySet<number>, ids: readonly number[]): boolean {
  return ids.length > 0 && ids.every(id => selected.has(id))
}

import { useState } from 'react'

export interface FilterState<Filters> {
  filters: Filters
  change: (changes: Partial<Filters>) => void
  reset: () => void
}

/** What a list is narrowed by, as its toolbar shows it. */
export function useFilters<Filters>(startFilters: Filters): FilterState<Filters> {
  const [filters, setFilters] = useState(startFilters)
  return {
    filters,
    change: changes => setFilters(before => ({ ...before, ...changes })),
    reset: () => setFilters(startFilters),
  }
}

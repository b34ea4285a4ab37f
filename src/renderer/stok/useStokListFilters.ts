import type { ProductFilters } from '../../shared/api/stok'
import { type FilterState, useFilters } from '../kit/useFilters'
import type { ActiveFilter } from '../utils/labels'

interface StokListFilters {
  search: string
  status: ActiveFilter
  isCriticalOnly: boolean
}

const START_FILTERS: StokListFilters = { search: '', status: 'active', isCriticalOnly: false }

export function useStokListFilters(): FilterState<StokListFilters> {
  return useFilters(START_FILTERS)
}

/** What the core is asked for; it holds only the filters that are set. */
export function toProductFilters({ search, status, isCriticalOnly }: StokListFilters): ProductFilters {
  return {
    ...(search.trim() && { search: search.trim() }),
    ...(status !== 'all' && { is_active: status === 'active' }),
    ...(isCriticalOnly && { critical_only: true }),
  }
}

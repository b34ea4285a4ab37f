import type { AccountType, CariAccountFilters } from '../../shared/api/cari'
import { type FilterState, useFilters } from '../kit/useFilters'
import { dateBounds } from '../utils/dateRangePresets'
import type { ActiveFilter } from '../utils/labels'

export interface CariFilters {
  search: string
  accountType: AccountType | ''
  status: ActiveFilter
  /** The days on which the accounts were registered. */
  from: string
  to: string
}

const START_FILTERS: CariFilters = { search: '', accountType: '', status: 'active', from: '', to: '' }

export function useCariFilters(): FilterState<CariFilters> {
  return useFilters(START_FILTERS)
}

/** What the core is asked for; it holds only the filters that are set. */
export function toAccountFilters({ search, accountType, status, from, to }: CariFilters): CariAccountFilters {
  return {
    ...(search.trim() && { search: search.trim() }),
    ...(accountType && { account_type: accountType }),
    ...(status !== 'all' && { is_active: status === 'active' }),
    ...dateBounds(from, to),
  }
}

import { useState } from 'react'
import type { CashListFilters, CashListPart, CashListRow } from '../../shared/api/kasa'
import { api } from '../api'
import type { Paging } from '../kit/DataTable'
import type { SortState } from '../kit/sortRows'
import { PAGE_SIZE, placeOfPage } from '../kit/usePagination'
import { useRequest } from '../kit/useRequest'

interface CashPage {
  rows: CashListRow[] | undefined
  isLoading: boolean
  error: string
  reload: () => void
  paging: Paging
}

/** The cash book grows for years, so the core sorts it and hands out the page that is looked at. */
export function useCashPage(filters: CashListFilters): CashPage {
  const [sort, setSort] = useState<SortState>({ column: 'date', direction: 'descending' })
  const list = JSON.stringify([filters, sort])
  const [{ page, ...turned }, setTurned] = useState({ list, page: 1 })
  // Other filters and another order begin on the first page.
  if (turned.list !== list) setTurned({ list, page: 1 })
  const part = { offset: (page - 1) * PAGE_SIZE, limit: PAGE_SIZE, isOldestFirst: sort.direction === 'ascending' }
  const { data, ...request } = useRequest(loadPage, [filters, part], 'kasa.load_error')
  const total = data?.total ?? 0

  // The last row of the last page may have been cancelled.
  const lastPage = placeOfPage(page, total).page
  if (data && page > lastPage && !request.isLoading) setTurned({ list, page: lastPage })

  return {
    ...request,
    rows: data?.rows,
    paging: {
      page,
      total,
      answeredFilters: data?.answeredFilters,
      setPage: page => setTurned({ list, page }),
      sort,
      setSort,
    },
  }
}

async function loadPage(filters: CashListFilters, part: CashListPart) {
  return { ...(await api.kasa.list(filters, part)), answeredFilters: JSON.stringify(filters) }
}

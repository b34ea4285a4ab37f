import { useState } from 'react'
import type { ListPage, ListPart } from '../../shared/api/contract'
import type { TextKey } from '../i18n'
import type { Paging } from './DataTable'
import type { SortState } from './sortRows'
import { PAGE_SIZE, placeOfPage } from './usePagination'
import { type LoadedRequest, useRequest } from './useRequest'

interface PagedList<Page extends ListPage<unknown>> extends LoadedRequest<Page> {
  rows: Page['rows'] | undefined
  /** For the `DataTable`. */
  paging: Paging
}

/**
 * A list that grows for years: the core sorts it and hands out the page that is looked at. It starts with the newest
 * rows; the column with the key `date` turns it round.
 */
export function usePagedList<Filters, Page extends ListPage<unknown>>(
  request: (filters: Filters, part: ListPart) => Promise<Page>,
  filters: Filters,
  failureText: TextKey,
): PagedList<Page> {
  const [sort, setSort] = useState<SortState>({ column: 'date', direction: 'descending' })
  const list = JSON.stringify([filters, sort])
  const [turned, setTurned] = useState({ list, page: 1 })
  // Other filters and another order begin on the first page.
  if (turned.list !== list) setTurned({ list, page: 1 })
  const { page } = turned
  const part = { offset: (page - 1) * PAGE_SIZE, limit: PAGE_SIZE, isOldestFirst: sort.direction === 'ascending' }
  const loadPage = async (asked: Filters, part: ListPart) => ({
    ...(await request(asked, part)),
    answeredFilters: JSON.stringify(asked),
  })
  const { data, error, isLoading, reload } = useRequest(loadPage, [filters, part], failureText)
  const total = data?.total ?? 0

  // The last row of the last page may have been cancelled.
  const lastPage = placeOfPage(page, total).page
  if (data && page > lastPage && !isLoading) setTurned({ list, page: lastPage })

  const setPage = (page: number) => setTurned({ list, page })
  const paging = { page, total, answeredFilters: data?.answeredFilters, setPage, sort, setSort }
  return { data, error, isLoading, reload, rows: data?.rows, paging }
}

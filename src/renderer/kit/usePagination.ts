import { useCallback, useMemo, useState } from 'react'

export interface PaginationState<Item> {
  /** Counted from 1. */
  page: number
  setPage: (page: number) => void
  totalPages: number
  total: number
  pageItems: Item[]
  /** Positions of the page's first and last item, counted from 1; both 0 for an empty list. */
  from: number
  to: number
  resetPage: () => void
}

export const PAGE_SIZE = 100

/** Pages a list that is in memory. When the list shrinks under the current page, its new last page shows. */
export function usePagination<Item>(items: readonly Item[], pageSize = PAGE_SIZE): PaginationState<Item> {
  const [wantedPage, setPage] = useState(1)
  const place = placeOfPage(wantedPage, items.length, pageSize)
  if (place.page !== wantedPage) setPage(place.page)

  const start = (place.page - 1) * pageSize
  const pageItems = useMemo(() => items.slice(start, start + pageSize), [items, start, pageSize])
  const resetPage = useCallback(() => setPage(1), [])
  return { ...place, setPage, pageItems, resetPage }
}

/** Where a page stands in its list; the last page in place of one after the end. */
export function placeOfPage(wantedPage: number, total: number, pageSize = PAGE_SIZE) {
  const totalPages = Math.max(1, Math.ceil(total / pageSize))
  const page = Math.min(wantedPage, totalPages)
  const start = (page - 1) * pageSize
  return { page, totalPages, total, from: total === 0 ? 0 : start + 1, to: Math.min(start + pageSize, total) }
}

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

/** Pages a list that is in memory. When the list shrinks under the current page, its new last page shows. */
export function usePagination<Item>(items: readonly Item[], pageSize = 100): PaginationState<Item> {
  const [wantedPage, setPage] = useState(1)
  const total = items.length
  const totalPages = Math.max(1, Math.ceil(total / pageSize))
  const page = Math.min(wantedPage, totalPages)
  if (page !== wantedPage) setPage(page)

  const start = (page - 1) * pageSize
  const pageItems = useMemo(() => items.slice(start, start + pageSize), [items, start, pageSize])
  const resetPage = useCallback(() => setPage(1), [])
  return {
    page,
    setPage,
    totalPages,
    total,
    pageItems,
    from: total === 0 ? 0 : start + 1,
    to: Math.min(start + pageSize, total),
    resetPage,
  }
}

import { useT } from '../i18n'
import type { PaginationState } from './usePagination'

type PaginationProps = Pick<PaginationState<unknown>, 'page' | 'totalPages' | 'total' | 'from' | 'to'> & {
  onPageChange: (page: number) => void
}

/** The page bar under a list; nothing while one page holds everything. */
export function Pagination({ page, totalPages, total, from, to, onPageChange }: PaginationProps) {
  const t = useT()
  if (totalPages <= 1) return null
  // At the last page the button stays able to hold the focus, or the keyboard would lose its place.
  const turnTo = (target: number) => {
    const exists = target >= 1 && target <= totalPages
    return { 'aria-disabled': !exists, onClick: () => exists && onPageChange(target) }
  }
  return (
    <nav className="pager" aria-label={t('common.pagination_label')}>
      <button type="button" className="btn small" {...turnTo(page - 1)}>
        {t('common.pagination_prev')}
      </button>
      <span role="status">{t('common.pagination_range', { from, to, total, page, totalPages })}</span>
      <button type="button" className="btn small" {...turnTo(page + 1)}>
        {t('common.pagination_next')}
      </button>
    </nav>
  )
}

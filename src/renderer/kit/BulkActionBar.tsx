import type { FocusEventHandler } from 'react'
import { useT } from '../i18n'

interface BulkActionBarProps {
  count: number
  onAction: () => void
  /** "Bulk Delete" when absent. */
  actionLabel?: string
  onClear: () => void
  disabled?: boolean
  onFocus?: FocusEventHandler<HTMLElement>
}

/** What can be done with the ticked rows. It lies over the table head, so ticking a row moves nothing. */
export function BulkActionBar({ count, onAction, actionLabel, onClear, disabled, onFocus }: BulkActionBarProps) {
  const t = useT()
  if (count === 0) return null
  return (
    <div className="bulk">
      <span role="status">{t('components.bulk_count', { count })}</span>
      <button type="button" className="btn small danger" disabled={disabled} onClick={onAction} onFocus={onFocus}>
        {actionLabel ?? t('components.bulk_delete')}
      </button>
      <button type="button" className="btn small quiet" onClick={onClear} onFocus={onFocus}>
        {t('components.bulk_clear')}
      </button>
    </div>
  )
}

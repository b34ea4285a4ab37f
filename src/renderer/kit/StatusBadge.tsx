import type { ReactNode } from 'react'
import { useT } from '../i18n'

export const STATUS_BADGE_TONES = ['success', 'warning', 'danger', 'info', 'neutral', 'muted'] as const
export type StatusBadgeTone = (typeof STATUS_BADGE_TONES)[number]

interface StatusBadgeProps {
  /** `muted` is for the normal state, which shouldn't call for attention. */
  tone?: StatusBadgeTone
  title?: string
  className?: string
  children: ReactNode
}

export function StatusBadge({ tone = 'neutral', title, className = '', children }: StatusBadgeProps) {
  const colour = tone === 'neutral' || !STATUS_BADGE_TONES.includes(tone) ? '' : tone
  return (
    <span className={['badge', colour, className].filter(Boolean).join(' ')} title={title}>
      {children}
    </span>
  )
}

/** Whether a ledger's row still counts. */
export function CancelledBadge({ isCancelled }: { isCancelled: boolean }) {
  const t = useT()
  if (isCancelled) return <StatusBadge tone="danger">{t('common.cancelled')}</StatusBadge>
  return <StatusBadge tone="muted">{t('common.active')}</StatusBadge>
}

/** Whether a card is still in use. */
export function ActiveBadge({ isActive }: { isActive: boolean }) {
  const t = useT()
  if (isActive) return <StatusBadge tone="muted">{t('common.active')}</StatusBadge>
  return <StatusBadge>{t('common.passive')}</StatusBadge>
}

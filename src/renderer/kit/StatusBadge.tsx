import type { ReactNode } from 'react'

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

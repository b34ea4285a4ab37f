import type { ReactNode } from 'react'

export interface Figure {
  label: string
  value: ReactNode
  /** `in` for money coming in, `out` for money going out or below zero. */
  tone?: 'in' | 'out' | 'alert'
  /** The sum of the others; it gets the double rule. */
  isTotal?: boolean
  /** Stands small under the value. */
  note?: string
}

interface FiguresProps {
  figures: readonly Figure[]
  /** Above a list. */
  small?: boolean
  /** Straight under a block's title, where they need no rule of their own. */
  bare?: boolean
}

/** The main figures of a page in one row. */
export function Figures({ figures, small, bare }: FiguresProps) {
  return (
    <div className={['figures', small && 'small', bare && 'bare'].filter(Boolean).join(' ')}>
      {figures.map(({ label, value, tone, isTotal, note }) => (
        <div key={label}>
          <span>{label}</span>
          <b className={[tone, isTotal && 'total'].filter(Boolean).join(' ') || undefined}>{value}</b>
          {note && <small>{note}</small>}
        </div>
      ))}
    </div>
  )
}

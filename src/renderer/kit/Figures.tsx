import type { ReactNode } from 'react'

interface Figure {
  label: string
  value: ReactNode
  /** `in` for money coming in, `out` for money going out or below zero. */
  tone?: 'in' | 'out' | 'alert'
  /** The sum of the others; it gets the double rule. */
  isTotal?: boolean
  /** Stands small under the value. */
  note?: string
}

/** The main figures of a page in one row; `small` above a list. */
export function Figures({ figures, small = false }: { figures: readonly Figure[]; small?: boolean }) {
  return (
    <div className={small ? 'figures small' : 'figures'}>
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

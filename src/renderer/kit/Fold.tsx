import type { ReactNode } from 'react'

interface FoldProps {
  isOpen: boolean
  onToggle: () => void
  children: ReactNode
}

/** A line that shows and hides what stands under it; the caller draws that part. */
export function Fold({ isOpen, onToggle, children }: FoldProps) {
  return (
    <button type="button" className="fold" aria-expanded={isOpen} onClick={onToggle}>
      {children}
      <span aria-hidden="true">{isOpen ? '▲' : '▼'}</span>
    </button>
  )
}

import { type ReactNode, type Ref, useId } from 'react'

interface BlockProps {
  title: ReactNode
  /** Stands at the end of the title line. */
  aside?: ReactNode
  /** Colours the rule above, for what wants attention. */
  tone?: 'danger' | 'warning'
  ref?: Ref<HTMLElement>
  children: ReactNode
}

/** A part of a page under its own heading, which also names it for screen readers. */
export function Block({ title, aside, tone, ref, children }: BlockProps) {
  const titleId = useId()
  return (
    <section ref={ref} className={tone ? `block ${tone}` : 'block'} aria-labelledby={titleId}>
      <header>
        <h2 id={titleId}>{title}</h2>
        {aside}
      </header>
      {children}
    </section>
  )
}

import { type ReactNode, useId } from 'react'
import { useKeptFocus } from './useKeptFocus'

interface SettingsBlockProps {
  title: string
  description?: string
  children: ReactNode
}

/** One setting, or a few that belong together, under their own heading. */
export function SettingsBlock({ title, description, children }: SettingsBlockProps) {
  const titleId = useId()
  const block = useKeptFocus<HTMLElement>()
  return (
    <section ref={block} className="block" aria-labelledby={titleId}>
      <header>
        <h2 id={titleId}>{title}</h2>
      </header>
      {description && <p className="hint">{description}</p>}
      {children}
    </section>
  )
}

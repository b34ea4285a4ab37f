/*
 * Gives the settings sections a common frame of title, optional hint and content, and attaches the
 * ref from `useKeptFocus` to the block around them.
 */
import type { ReactNode } from 'react'
import { Block } from '../kit/Block'
import { useKeptFocus } from './useKeptFocus'

interface SettingsBlockProps {
  title: string
  description?: string
  children: ReactNode
}

/** One setting, or a few that belong together. */
export function SettingsBlock({ title, description, children }: SettingsBlockProps) {
  return (
    <Block ref={useKeptFocus<HTMLElement>()} title={title}>
      {description && <p className="hint">{description}</p>}
      {children}
    </Block>
  )
}

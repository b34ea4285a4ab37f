import type { ReactNode } from 'react'
import { useT } from '../i18n'
import { ResumeButton } from './ResumeButton'
import { useConfirm } from './useConfirm'

interface RecordBarProps {
  title: string
  /** Unsaved input is asked about first. */
  onBack: () => void
  /** What can be done with the record. */
  children: ReactNode
}

/** The head of a detail: its title, its buttons and last the way back, which has the focus unless a field takes it. */
export function RecordBar({ title, onBack, children }: RecordBarProps) {
  const t = useT()
  const { leave, dialog } = useConfirm()
  return (
    <div className="bar record">
      <h2 title={title}>{title}</h2>
      <div className="push">
        {children}
        <ResumeButton label={t('common.back_to_list')} onClick={() => leave(onBack)} />
      </div>
      {dialog}
    </div>
  )
}

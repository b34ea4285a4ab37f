import { useLostFocus } from './focus'

interface ResumeButtonProps {
  label: string
  onClick: () => void
  isPrimary?: boolean
}

/** A button that appears when the view or form that had the focus has gone. The keyboard goes on from here. */
export function ResumeButton({ label, onClick, isPrimary }: ResumeButtonProps) {
  const button = useLostFocus()
  return (
    <button ref={button} type="button" className={isPrimary ? 'btn primary' : 'btn'} onClick={onClick}>
      {label}
    </button>
  )
}

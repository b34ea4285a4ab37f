import { useEffect, useRef } from 'react'

interface ResumeButtonProps {
  label: string
  onClick: () => void
  isPrimary?: boolean
}

/** A button that appears when the view or form that had the focus has gone. The keyboard goes on from here. */
export function ResumeButton({ label, onClick, isPrimary }: ResumeButtonProps) {
  const button = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    if (document.activeElement === document.body) button.current?.focus()
  }, [])
  return (
    <button ref={button} type="button" className={isPrimary ? 'btn primary' : 'btn'} onClick={onClick}>
      {label}
    </button>
  )
}

import { useEffect } from 'react'
import { isShortcut } from '../utils/shortcuts'
import { useLostFocus } from './focus'

interface AddButtonProps {
  label: string
  onClick: () => void
}

/** Opens a page's form for a new record, also with Ctrl+N from anywhere on the page. */
export function AddButton({ label, onClick }: AddButtonProps) {
  // Back from the form that it opened; a page with a search has given the focus to that already.
  const button = useLostFocus()
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!isShortcut(event, 'n') || document.querySelector('[aria-modal="true"]')) return
      event.preventDefault()
      button.current?.click()
    }
    document.addEventListener('keydown', onKeyDown)
    return () => document.removeEventListener('keydown', onKeyDown)
  }, [button])
  return (
    <button
      ref={button}
      type="button"
      className="btn primary"
      title="Ctrl+N"
      aria-keyshortcuts="Control+N"
      onClick={onClick}
    >
      {label}
    </button>
  )
}

import { useEffect, useRef } from 'react'

interface AddButtonProps {
  label: string
  onClick: () => void
}

/** Opens a page's form for a new record, also with Ctrl+N from anywhere on the page. */
export function AddButton({ label, onClick }: AddButtonProps) {
  const button = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    // Back from the form that it opened; a page with a search has given the focus to that already.
    if (document.activeElement === document.body) button.current?.focus()
    const onKeyDown = (event: KeyboardEvent) => {
      const isShortcut = (event.ctrlKey || event.metaKey) && !event.shiftKey && !event.altKey
      if (!isShortcut || event.key.toLowerCase() !== 'n' || document.querySelector('[aria-modal="true"]')) return
      event.preventDefault()
      button.current?.click()
    }
    document.addEventListener('keydown', onKeyDown)
    return () => document.removeEventListener('keydown', onKeyDown)
  }, [])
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

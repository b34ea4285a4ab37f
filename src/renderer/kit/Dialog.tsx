import { type ReactNode, useEffect, useId, useRef } from 'react'
import { useLatest } from './useLatest'

interface DialogProps {
  title?: string
  /** Names the dialog for screen readers when it shows no title. */
  label?: string
  /** Escape, or a click outside. */
  onClose: () => void
  /** A click outside doesn't close it. */
  staysOnOutsideClick?: boolean
  children: ReactNode
}

/**
 * A modal window over the page. It keeps the keyboard inside and gives the focus back when it goes. The focus starts
 * on the element with `data-autofocus`, else on the first one that takes it.
 */
export function Dialog(props: DialogProps) {
  const { title, label, onClose, staysOnOutsideClick = false, children } = props
  const titleId = useId()
  const dialog = useRef<HTMLDivElement>(null)
  const close = useLatest(onClose)

  useEffect(() => {
    const element = dialog.current!
    const before = document.activeElement as HTMLElement | null
    const start = element.querySelector<HTMLElement>('[data-autofocus]') ?? focusable(element)[0] ?? element
    start.focus()

    const onKeyDown = (event: KeyboardEvent) => {
      if (!isTopDialog(element)) return
      if (event.key === 'Escape') close.current()
      else if (event.key === 'Tab') keepFocusInside(element, event)
    }
    document.addEventListener('keydown', onKeyDown)
    return () => {
      document.removeEventListener('keydown', onKeyDown)
      if (before?.isConnected) before.focus()
    }
  }, [close])

  return (
    // The press counts, not the click: selecting text inside may well end outside.
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has Escape and the Cancel button
    <div
      className="overlay"
      onMouseDown={event => event.target === event.currentTarget && !staysOnOutsideClick && onClose()}
    >
      <div
        ref={dialog}
        className="dialog"
        role="dialog"
        aria-modal="true"
        aria-labelledby={title ? titleId : undefined}
        aria-label={title ? undefined : label}
        tabIndex={-1}
      >
        {title && <h2 id={titleId}>{title}</h2>}
        {children}
      </div>
    </div>
  )
}

const FOCUSABLE = ['button', 'a[href]', 'input', 'select', 'textarea', '[tabindex]']
  .map(selector => `${selector}:not(:disabled, [tabindex="-1"])`)
  .join()

function focusable(element: HTMLElement): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>(FOCUSABLE)]
}

/** A confirmation may stand over a dialog; only the upper one listens. */
function isTopDialog(element: HTMLElement): boolean {
  return [...document.querySelectorAll('[role="dialog"][aria-modal="true"]')].at(-1) === element
}

function keepFocusInside(element: HTMLElement, event: KeyboardEvent): void {
  const elements = focusable(element)
  const current = document.activeElement
  const isOutside = !element.contains(current) || current === element
  const [edge, other] = event.shiftKey ? [elements[0], elements.at(-1)] : [elements.at(-1), elements[0]]
  if (!isOutside && current !== edge) return
  event.preventDefault()
  other?.focus()
}

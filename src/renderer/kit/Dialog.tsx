import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useLatest } from './useLatest'

interface DialogProps {
  title?: string
  /** Names the dialog for screen readers when it shows no title. */
  label?: string
  /** Escape, or a click outside. */
  onClose: () => void
  /** A click outside doesn't close it. */
  staysOnOutsideClick?: boolean
  /** Nothing closes it while its request runs, so that a refusal is seen. */
  isBusy?: boolean
  /** `large` has room for fields in columns, `pay` for what is paid beside how it is paid. */
  size?: 'large' | 'pay'
  /** Hangs from the top of the window, so that it stays put while its content grows. */
  isHigh?: boolean
  children: ReactNode
}

/**
 * A modal window over the page. It keeps the keyboard inside and gives the focus back when it goes. The focus starts
 * on the element with `data-autofocus`, else on the first one that takes it. Of several, the newest lies on top.
 */
export function Dialog(props: DialogProps) {
  const { title, label, onClose, staysOnOutsideClick = false, isBusy = false, size, isHigh, children } = props
  const titleId = useId()
  const dialog = useRef<HTMLDivElement>(null)
  const close = useLatest(() => !isBusy && onClose())
  // Read before the content is there, which may take the focus by itself.
  const [before] = useState(() => document.activeElement as HTMLElement | null)

  useEffect(() => {
    const element = dialog.current!
    const start = element.querySelector<HTMLElement>('[data-autofocus]') ?? focusable(element)[0] ?? element
    start.focus()

    const onKeyDown = (event: KeyboardEvent) => {
      if (!isTopDialog(element)) return
      if (event.key === 'Tab') keepFocusInside(element, event)
      // A control inside that has used the key for itself says so by preventing its default.
      if (event.key !== 'Escape' || event.defaultPrevented) return
      event.preventDefault()
      close.current()
    }
    document.addEventListener('keydown', onKeyDown)
    return () => {
      document.removeEventListener('keydown', onKeyDown)
      if (before?.isConnected) giveFocusBack(before)
    }
  }, [close, before])

  return createPortal(
    // The press counts, not the click: selecting text inside may well end outside.
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has Escape and the Cancel button
    <div
      className={isHigh ? 'overlay high' : 'overlay'}
      onMouseDown={event => {
        if (event.target !== event.currentTarget) return
        // The press would take the focus away from where the dialog puts it.
        event.preventDefault()
        if (!staysOnOutsideClick) close.current()
      }}
    >
      <div
        ref={dialog}
        className={size ? `dialog ${size}` : 'dialog'}
        role="dialog"
        aria-modal="true"
        aria-labelledby={title ? titleId : undefined}
        aria-label={title ? undefined : label}
        tabIndex={-1}
      >
        {title && <h2 id={titleId}>{title}</h2>}
        {children}
      </div>
    </div>,
    document.body,
  )
}

/** What the dialog has started may disable the button that opened it; that one then waits for its turn. */
function giveFocusBack(control: HTMLElement): void {
  control.focus()
  if (!control.matches(':disabled')) return
  const enabling = new MutationObserver(() => control.focus())
  enabling.observe(control, { attributeFilter: ['disabled'] })
  document.addEventListener('focusin', () => enabling.disconnect(), { once: true })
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

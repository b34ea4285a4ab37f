import { type Child, el, type MessageLine, messageLine } from './dom'

/** A question that rises over the page. There is one at a time. */

export interface Sheet {
  close(): void
}

interface Question {
  title: string
  content?: Child[]
  cancelLabel: string
  /** A button of the type "submit" also answers Enter in a field. */
  confirmButton?: HTMLButtonElement
  focus?: HTMLElement
  onClose?(): void
}

let current: (Sheet & { message: MessageLine }) | null = null

export function openSheet({ title, content = [], cancelLabel, confirmButton, focus, onClose }: Question): Sheet {
  closeSheet()
  const opener = document.activeElement as HTMLElement | null
  const sheet = { close, message: messageLine() }
  const form = el(
    'form.sheet',
    { tabIndex: -1 },
    el('h2', {}, title),
    // The sheet grows upwards, so up here a message moves none of its buttons.
    sheet.message.node,
    ...content,
    el('div.foot', {}, el('button.btn', { type: 'button', onclick: close }, cancelLabel), confirmButton),
  )
  form.onsubmit = event => event.preventDefault()
  const overlay = el('div.overlay', { role: 'dialog', 'aria-modal': 'true', 'aria-label': title }, form)
  document.getElementById('app')!.append(overlay)
  document.addEventListener('keydown', handleKey)
  document.addEventListener('focusin', keepFocus)
  current = sheet
  ;(focus ?? form).focus()
  return sheet

  function handleKey(event: KeyboardEvent): void {
    if (event.key === 'Escape') close()
  }

  function keepFocus(event: FocusEvent): void {
    if (!form.contains(event.target as Node)) form.focus()
  }

  function close(): void {
    if (current !== sheet) return
    current = null
    document.removeEventListener('keydown', handleKey)
    document.removeEventListener('focusin', keepFocus)
    overlay.remove()
    opener?.focus({ preventScroll: true })
    onClose?.()
  }
}

export function closeSheet(): void {
  current?.close()
}

/** Null without an open sheet. Under its backdrop nobody would read a failure. */
export function sheetMessage(): MessageLine | null {
  return current?.message ?? null
}

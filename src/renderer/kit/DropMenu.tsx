import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'

export interface DropMenuItem {
  key: string
  label: string
  onSelect?: () => void
  hidden?: boolean
  disabled?: boolean
  /** For what destroys or cancels. */
  isDanger?: boolean
}

export interface DropMenuProps {
  items: readonly DropMenuItem[]
  label: string
  /** What was chosen is being done. The button stays enabled, since it holds the focus meanwhile. */
  isBusy?: boolean
}

/** A button that opens a list of actions. */
export function DropMenu({ items, label, isBusy }: DropMenuProps) {
  const [isOpen, setIsOpen] = useState(false)
  const root = useRef<HTMLDivElement>(null)
  const trigger = useRef<HTMLButtonElement>(null)
  const menu = useRef<HTMLDivElement>(null)
  const visible = items.filter(item => !item.hidden)

  const entries = () => [...(menu.current?.querySelectorAll<HTMLButtonElement>('button:not(:disabled)') ?? [])]
  const openAt = (position: 0 | -1) => {
    // The entry must stand there before it can take the focus.
    flushSync(() => setIsOpen(true))
    entries().at(position)?.focus()
  }
  const closeToTrigger = () => {
    setIsOpen(false)
    trigger.current?.focus()
  }

  useEffect(() => {
    if (!isOpen) return
    const onMouseDown = (event: MouseEvent) => {
      if (!root.current?.contains(event.target as Node)) setIsOpen(false)
    }
    // Caught before anything else sees it, so that a dialog around the menu stays open.
    const onKeyDown = (event: globalThis.KeyboardEvent) => {
      if (event.key !== 'Escape') return
      event.stopPropagation()
      setIsOpen(false)
      trigger.current?.focus()
    }
    document.addEventListener('mousedown', onMouseDown)
    window.addEventListener('keydown', onKeyDown, true)
    return () => {
      document.removeEventListener('mousedown', onMouseDown)
      window.removeEventListener('keydown', onKeyDown, true)
    }
  }, [isOpen])

  useLayoutEffect(() => {
    const element = menu.current
    if (isOpen && element && element.getBoundingClientRect().right > window.innerWidth - 8) element.classList.add('end')
  }, [isOpen])

  const onTriggerKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return
    event.preventDefault()
    openAt(event.key === 'ArrowDown' ? 0 : -1)
  }
  const onMenuKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Tab') return setIsOpen(false)
    const all = entries()
    const position = all.indexOf(document.activeElement as HTMLButtonElement)
    const next = { ArrowDown: (position + 1) % all.length, ArrowUp: position - 1, Home: 0, End: -1 }[event.key]
    if (next === undefined) return
    event.preventDefault()
    all.at(next)?.focus()
  }

  return (
    <div className="drop" ref={root}>
      <button
        ref={trigger}
        type="button"
        className="btn"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-busy={isBusy}
        onClick={() => setIsOpen(!isOpen)}
        onKeyDown={onTriggerKeyDown}
      >
        {label} <span aria-hidden="true">▾</span>
      </button>
      {isOpen && (
        <div ref={menu} className="menu" role="menu" onKeyDown={onMenuKeyDown}>
          {visible.map(item => (
            <button
              key={item.key}
              type="button"
              role="menuitem"
              className={item.isDanger ? 'out' : undefined}
              tabIndex={-1}
              disabled={item.disabled}
              onClick={() => {
                closeToTrigger()
                item.onSelect?.()
              }}
            >
              {item.label}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}

import { type RefObject, useEffect, useRef } from 'react'
import { isFocusLost } from '../kit/focus'

const CONTROLS = 'button, input, select, textarea'

/**
 * A button may go when it has done its work, and a field when its value is chosen. The keyboard then goes on at the
 * control before it instead of at the top of the page.
 */
export function useKeptFocus<Area extends HTMLElement>(): RefObject<Area | null> {
  const area = useRef<Area>(null)
  useEffect(() => {
    const element = area.current!
    let upToFocused: HTMLElement[] = []
    const note = ({ target }: FocusEvent) => {
      const controls = [...element.querySelectorAll<HTMLElement>(CONTROLS)]
      upToFocused = controls.slice(0, controls.indexOf(target as HTMLElement) + 1)
    }
    const keep = () => {
      if (!isFocusLost() || upToFocused.at(-1)?.isConnected !== false) return
      upToFocused.findLast(control => control.isConnected && !control.matches(':disabled'))?.focus()
    }
    // Buttons are disabled while an action runs, so the control before may take the focus only later.
    const changes = new MutationObserver(keep)
    changes.observe(element, { childList: true, subtree: true, attributeFilter: ['disabled'] })
    element.addEventListener('focusin', note)
    return () => {
      changes.disconnect()
      element.removeEventListener('focusin', note)
    }
  }, [])
  return area
}

import { type RefObject, useLayoutEffect } from 'react'

const GAP = 4

/** Shows a menu under its field, above it where there is no room, and over everything that would cut it off. */
export function useMenuOverEverything(
  menu: RefObject<HTMLElement | null>,
  field: RefObject<HTMLElement | null>,
  isOpen: boolean,
): void {
  useLayoutEffect(() => {
    const element = menu.current
    if (!isOpen || !element || !field.current) return
    const place = () => {
      const around = field.current!.getBoundingClientRect()
      element.style.setProperty('--field', `${around.width}px`)
      const below = around.bottom + GAP
      const fits = below + element.offsetHeight <= window.innerHeight || around.top < element.offsetHeight
      Object.assign(element.style, {
        left: `${Math.min(around.left, window.innerWidth - GAP - element.offsetWidth)}px`,
        top: fits ? `${below}px` : `${around.top - GAP - element.offsetHeight}px`,
      })
    }
    element.showPopover?.()
    place()
    window.addEventListener('scroll', place, true)
    window.addEventListener('resize', place)
    return () => {
      window.removeEventListener('scroll', place, true)
      window.removeEventListener('resize', place)
      if (element.isConnected) element.hidePopover?.()
    }
  })
}

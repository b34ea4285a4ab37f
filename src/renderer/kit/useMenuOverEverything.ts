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
      const below = around.bottom + GAP
      const fits = below + element.offsetHeight <= window.innerHeight || around.top < element.offsetHeight
      Object.assign(element.style, {
        left: `${around.left}px`,
        top: fits ? `${below}px` : `${around.top - GAP - element.offsetHeight}px`,
        minWidth: `${around.width}px`,
        maxWidth: `${window.innerWidth - around.left - GAP}px`,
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

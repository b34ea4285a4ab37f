import { type RefObject, useLayoutEffect } from 'react'

const GAP = 4
const MAX_HEIGHT = 320

/**
 * Shows a menu under its field, over everything that would cut it off; above it where only there is room for all of it.
 */
export function useMenuOverEverything(
  menu: RefObject<HTMLElement | null>,
  field: RefObject<HTMLElement | null>,
  isOpen: boolean,
): void {
  // Hidden and shown again at every change, it would lose its scroll position.
  useLayoutEffect(() => {
    const element = menu.current
    if (!isOpen || !element) return
    element.showPopover?.()
    return () => {
      if (element.isConnected) element.hidePopover?.()
    }
  }, [menu, isOpen])

  useLayoutEffect(() => {
    const element = menu.current
    if (!isOpen || !element || !field.current) return
    const place = () => {
      const around = field.current!.getBoundingClientRect()
      element.style.setProperty('--field', `${around.width}px`)
      const room = window.innerHeight - around.bottom - 2 * GAP
      const height = Math.min(element.scrollHeight, MAX_HEIGHT)
      const isAbove = height > room && height <= around.top - GAP
      Object.assign(element.style, {
        left: `${Math.min(around.left, window.innerWidth - GAP - element.offsetWidth)}px`,
        top: `${isAbove ? around.top - GAP - height : around.bottom + GAP}px`,
        maxHeight: `${isAbove ? MAX_HEIGHT : Math.min(room, MAX_HEIGHT)}px`,
      })
    }
    place()
    window.addEventListener('scroll', place, true)
    window.addEventListener('resize', place)
    return () => {
      window.removeEventListener('scroll', place, true)
      window.removeEventListener('resize', place)
    }
  })
}

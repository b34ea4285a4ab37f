import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

/** A control that goes or is disabled takes the focus with it, and the keyboard would start again at the top of the page. */
export function isFocusLost(): boolean {
  return document.activeElement === document.body
}

/** Takes up a focus that was lost, but takes it from nobody. */
export function takeLostFocus(element: HTMLElement | null): void {
  if (isFocusLost()) element?.focus()
}

/** The ref of a button that takes up a lost focus when it appears, or when `isWanted` becomes true. */
export function useLostFocus(isWanted = true): RefObject<HTMLButtonElement | null> {
  const button = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    if (isWanted) takeLostFocus(button.current)
  }, [isWanted])
  return button
}

/** The ref of a button that has the focus back when the form that it opened has closed. */
export function useFocusAfter(isOpen: boolean): RefObject<HTMLButtonElement | null> {
  const button = useRef<HTMLButtonElement>(null)
  const wasOpen = useRef(isOpen)
  useLayoutEffect(() => {
    if (wasOpen.current && !isOpen) takeLostFocus(button.current)
    wasOpen.current = isOpen
  }, [isOpen])
  return button
}

/** For a form or panel that several buttons open: `remember` when it opens, `giveFocusBack` when it closes. */
export function useOpener(): { remember: () => void; giveFocusBack: () => void } {
  const opener = useRef<HTMLElement>(null)
  return {
    remember: () => {
      opener.current = document.activeElement as HTMLElement | null
    },
    giveFocusBack: () => opener.current?.focus(),
  }
}

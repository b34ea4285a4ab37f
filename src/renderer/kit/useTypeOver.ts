import { type FocusEvent, type MouseEvent, useRef } from 'react'

/**
 * The handlers of a field in which what is typed takes the place of what stands there. Whoever comes into it finds the text
 * selected, also where the form has brought the focus before the first press; only the next one places the cursor.
 */
export function useTypeOver() {
  const isUntouched = useRef(true)
  return {
    onFocus: (event: FocusEvent<HTMLInputElement>) => {
      isUntouched.current = true
      event.currentTarget.select()
    },
    onInput: () => {
      isUntouched.current = false
    },
    onMouseDown: (event: MouseEvent<HTMLInputElement>) => {
      const input = event.currentTarget
      // A double click would select one number of a date.
      if (isUntouched.current || event.detail > 1 || document.activeElement !== input) {
        event.preventDefault()
        input.focus()
        input.select()
      }
      isUntouched.current = false
    },
  }
}

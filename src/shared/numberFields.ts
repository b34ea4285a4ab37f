/** How a field for a number or a date is typed into, on every page of the program and of the devices. */

const NUMBER = 'input:is([inputmode="decimal"], [inputmode="numeric"])'

/**
 * What is typed takes the place of the number that stands there, or "2" beside a suggested "1" would be 21. Whoever comes
 * into a number therefore finds it selected, also at the first click; the next one places the cursor.
 */
export function selectEnteredNumbers(): void {
  let left: EventTarget | null = null
  let willReturn: EventTarget | null = null
  let isUntouched = false

  window.addEventListener('focusout', ({ target }) => {
    left = target
  })
  // The menu and other windows give the focus back, and what was selected may have been copied there.
  window.addEventListener('blur', () => {
    willReturn = left
  })
  window.addEventListener('focusin', ({ target }) => {
    const isPressed = (target as Element).matches(':active')
    const isBack = target === willReturn && !isPressed
    willReturn = null
    if (isBack) return
    isUntouched = true
    // A drag over selected text would move it.
    if (!isPressed) selectNumber(target)
  })
  window.addEventListener('keydown', () => {
    isUntouched = false
  })
  window.addEventListener('click', ({ target }) => {
    const { selectionStart, selectionEnd } = target as HTMLInputElement
    // Whoever drags over a part of it means that part.
    if (isUntouched && selectionStart === selectionEnd) selectNumber(target)
    isUntouched = false
  })
  // The browser would select the day of a date, or the month.
  window.addEventListener('dblclick', ({ target }) => selectNumber(target))
}

/** A calculator's 83.33333333333333 has more digits than any price, and would pass for a barcode. */
export function shortenPastedNumbers(): void {
  window.addEventListener('paste', event => {
    const text = event.clipboardData?.getData('text') ?? ''
    const short = text.replace(/^(\s*[\d.,]*[.,]\d{4})\d+\s*$/, '$1')
    if (short === text || !(event.target as Element).matches(NUMBER)) return
    event.preventDefault()
    // As if typed, so that it can be undone.
    document.execCommand('insertText', false, short)
  })
}

function selectNumber(target: EventTarget | null): void {
  if (target instanceof Element && target.matches(NUMBER)) (target as HTMLInputElement).select()
}

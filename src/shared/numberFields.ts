/** How a field for a number or a date is typed into, on every page of the program and of the devices. */

const NUMBER = 'input:is([inputmode="decimal"], [inputmode="numeric"])'
/** Less than a digit's width. A hurried hand moves while it clicks. */
const DRAG_PX = 6

/**
 * What is typed takes the place of the number that stands there, or "2" beside a suggested "1" would be 21. Whoever comes
 * into a number therefore finds it selected, also at the first click; the next one places the cursor.
 */
export function selectEnteredNumbers(): void {
  /** The number that was entered last, until something is done in it. */
  let untouched: HTMLInputElement | null = null
  let left: EventTarget | null = null
  let willReturn: EventTarget | null = null
  let pressedX = 0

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
    untouched = isNumber(target) ? target : null
    if (!isPressed) return untouched?.select()
    // A drag over selected text would move it, so a press waits for its end. And on what an earlier visit has left selected,
    // the browser would place the cursor after the click.
    if (untouched) getSelection()?.removeAllRanges()
  })
  window.addEventListener('mousedown', ({ target, clientX, button, shiftKey }) => {
    pressedX = clientX
    // A press on what is selected would drag it away, and no other part of the number could be marked.
    const isNewMark = button === 0 && !shiftKey && target === document.activeElement
    // In a field of the type "number" the browser lets nobody place the cursor.
    if (isNewMark && isNumber(target) && target.type !== 'number') target.setSelectionRange(0, 0)
  })
  // Both are heard first, since what they do may open a form that brings the focus to another number.
  window.addEventListener(
    'click',
    ({ target, clientX, detail }) => {
      // Whoever drags over a part of it means that part.
      const isPartMarked =
        Math.abs(clientX - pressedX) >= DRAG_PX && untouched?.selectionStart !== untouched?.selectionEnd
      // A mouse that is let go beside the field clicks on what lies around it.
      if (untouched === document.activeElement && !isPartMarked) untouched?.select()
      // The browser makes Enter a click on the form's button, with no `detail`.
      if (detail > 0 || target === untouched) untouched = null
    },
    true,
  )
  window.addEventListener(
    'keydown',
    ({ key, target }) => {
      // A form that refuses the number leaves the focus in it. A scan has led it elsewhere, and this would bring it back.
      const isRefused = key === 'Enter' && isNumber(target) && target === document.activeElement
      untouched = isRefused ? target : null
      untouched?.select()
    },
    true,
  )
  // What the menu pastes takes the place of the number too.
  window.addEventListener(
    'contextmenu',
    ({ target }) => isNumber(target) && target.selectionStart === target.selectionEnd && target.select(),
    true,
  )
  // The browser would select the day of a date, or the month.
  window.addEventListener('dblclick', ({ target }) => isNumber(target) && target.select())
}

/** A calculator's 83.33333333333333 has more digits than any price, and would pass for a barcode. */
export function shortenPastedNumbers(): void {
  window.addEventListener('paste', event => {
    const text = event.clipboardData?.getData('text') ?? ''
    const short = text.replace(/([.,]\d{4})\d+\s*$/, '$1')
    if (short === text || !isNumber(event.target)) return
    event.preventDefault()
    // As if typed, so that it can be undone.
    document.execCommand('insertText', false, short)
  })
}

function isNumber(target: EventTarget | null): target is HTMLInputElement {
  return target instanceof Element && target.matches(NUMBER)
}

/** What becomes of a code that is scanned, or pasted, where it means nothing. */

const SHORTEST_CODE = 8
/** Wireless scanners are slow, and a digit may come late. No hand types so many so fast. */
const BETWEEN_DIGITS_MS = 80
/** Some scanners take their time before the Enter. A hand takes longer. */
const BEFORE_ENTER_MS = 200
/** A code's own beginning isn't older, also when a digit comes very late. From the keys to the scanner a hand takes longer. */
const WITHIN_CODE_MS = 1000

const SCAN_FIELD = '[data-codes="all"]:not(:disabled)'
/** A password manager types like a scanner; a PIN comes from a hand. */
const FIELDS_FOR_CODES = '[type="password"]:not([inputmode]), [type="search"], [role="combobox"], [data-codes="own"]'
const TEXTS = 'textarea, input:not([type], [role], [inputmode])'
const FIELDS_WITHOUT_CODES = 'select, [inputmode="decimal"], [inputmode="numeric"]'
/** Eight digits that make a date come from a quick hand on the number pad. */
const TYPED_DATE = '[data-calendar="read"]'

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

/** Whether a page with a field for every scan knows a code. */
let isArticle = (_code: string) => true

/** A text on the page keeps every other code, such as a serial number. Answers how to end that. */
export function keepOtherCodesInTexts(test: (code: string) => boolean): () => void {
  isArticle = test
  return () => {
    isArticle = () => true
  }
}

/**
 * A scanner types its code and Enter wherever the focus is. That Enter sends no form and presses no button. On a page with
 * a field for every scan, `data-codes="all"`, the code goes there, unless a dialog lies over it. On others a number or a
 * date gets its value back, and a field for codes of its own, such as a search or one with `data-codes="own"`, keeps
 * code and Enter.
 */
export function catchStrayScans(): void {
  let code = ''
  let last = { key: '', timeStamp: 0 }
  let typedInto: Field | null = null
  let valueBefore = ''
  /** Whether that is no beginning of the code itself. */
  let isLeftOver = false

  const onKeyDown = (event: KeyboardEvent) => {
    const field = event.target as Field
    const isEnter = event.key === 'Enter'
    const isAfterEnter = last.key === 'Enter'
    const pause = event.timeStamp - last.timeStamp
    // The code stays until the next one begins, for scanners that end with two Enters.
    if (pause > (isEnter ? BEFORE_ENTER_MS : BETWEEN_DIGITS_MS) || (!isEnter && isAfterEnter)) code = ''
    last = event
    if (/^\d$/.test(event.key) && !event.repeat) {
      if (!code || field !== typedInto) {
        valueBefore = field.value
        isLeftOver = pause > WITHIN_CODE_MS
      }
      typedInto = field
      code += event.key
      return
    }
    if (!isEnter) code = ''
    if (code.length < SHORTEST_CODE || field.matches(TYPED_DATE)) return

    const isCovered = document.querySelector('[aria-modal="true"]') !== null
    const scanField = isCovered ? null : document.querySelector<HTMLInputElement>(SCAN_FIELD)
    if (scanField ? field === scanField : field.matches(FIELDS_FOR_CODES) && !isAfterEnter) {
      // It takes the place of the last one, also when a click has placed the cursor in it, and of a quantity typed by mistake;
      // only once, or a second Enter would bring it again.
      const isInTheWay = holdsCode(valueBefore) || (typedInto === scanField && isLeftOver)
      if (isInTheWay && !isAfterEnter) write(field, code)
      if (field.type === 'search') (field as HTMLInputElement).select()
      return
    }
    event.stopPropagation()
    // In a text of several lines it only begins the next one.
    if (scanField || field.type !== 'textarea') event.preventDefault()
    // A picker has chosen at the first Enter, and would send its form at the second.
    if (isAfterEnter) return
    if (typedInto!.matches(TEXTS) && !isArticle(code)) return
    const isNumber = typedInto!.matches(FIELDS_WITHOUT_CODES)
    if (scanField || isNumber) write(typedInto!, valueBefore)
    if (!scanField) {
      // As before the scan, the next number is typed over it.
      if (isNumber && typedInto instanceof HTMLInputElement) typedInto.select()
      return
    }
    scanField.focus({ preventScroll: true })
    write(scanField, code)
    scanField.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  }
  window.addEventListener('keydown', onKeyDown, true)
}

function write(field: Field, text: string): void {
  if (field.value === text) return
  // Past the field's own `value`, which React watches: it would see no change.
  Reflect.set(Object.getPrototypeOf(field), 'value', text, field)
  for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }))
}

/** Whether a code was typed, scanned or pasted where a number belongs, alone or after what stood there. */
export function holdsCode(text: string): boolean {
  return /\d{12}/.test(text)
}

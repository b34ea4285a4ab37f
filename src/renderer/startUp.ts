import { api, logger } from './api'
import { getLanguage, onLanguageChange } from './i18n'
import { loadCurrencyOverride } from './utils/money'

const CURRENCY_RETRIES = 20
const CURRENCY_RETRY_MS = 2_000
/** The core refuses longer log entries. */
const MAX_LOGGED_CHARS = 6_000
const PRESSED_ONCE = '[type="submit"], [aria-expanded], [data-once]'

/** Failures that no screen expected end in the program's log. */
export function logUnhandledRejections(): void {
  window.addEventListener('unhandledrejection', ({ reason }) => {
    const { message, stack } = (reason ?? {}) as Partial<Error>
    logger
      .error({
        message: String(message || reason).slice(0, MAX_LOGGED_CHARS),
        stack: stack?.slice(0, MAX_LOGGED_CHARS) ?? null,
        source: 'unhandledrejection',
      })
      // A failure to log must not be logged in its turn.
      .catch(() => {})
  })
}

/**
 * Many people double-click everything, or hold Enter, and mean it once. The second press must not reach what has just
 * come under the pointer (the next row's button, the ground around a new dialog), nor send a form again, nor close the
 * menu that the first one opened, nor repeat what a button with `data-once` has done by then.
 */
export function ignoreAccidentalPresses(): void {
  let pressed: Element | undefined
  let isAccident = false
  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  window.addEventListener(
    'mousedown',
    event => {
      const target = event.target as Element
      const control = target.closest('button, label') ?? target
      isAccident = event.detail > 1 && (control !== pressed || control.matches(PRESSED_ONCE))
      if (event.detail < 2) pressed = control
      if (isAccident) swallow(event)
    },
    true,
  )
  // The keyboard's clicks have no press before them, and a count of 0.
  window.addEventListener('click', event => isAccident && event.detail > 0 && swallow(event), true)
  window.addEventListener(
    'keydown',
    event => event.repeat && event.key === 'Enter' && !(event.target instanceof HTMLTextAreaElement) && swallow(event),
    true,
  )
}

/**
 * A press ends the typing in a field, and what follows from that may move the button away before the release. It counts
 * where the button stood; dragged away, it still counts for nothing.
 */
export function keepClicksOnTheirButton(): void {
  let button: HTMLElement | null = null
  let place = new DOMRect()
  window.addEventListener(
    'mousedown',
    event => {
      button = (event.target as Element).closest('button')
      if (button) place = button.getBoundingClientRect()
    },
    true,
  )
  window.addEventListener(
    'click',
    event => {
      // The keyboard's and the program's own clicks have a count of 0.
      if (event.detail !== 1 || !button || button.contains(event.target as Node)) return
      const { clientX: x, clientY: y } = event
      if (x < place.left || x > place.right || y < place.top || y > place.bottom) return
      event.stopPropagation()
      button.click()
    },
    true,
  )
}

/** Dialogs, documents and refusals of the core speak the language of the page. */
export function shareLanguageWithCore(): void {
  const share = () => void api.app.setLanguage(getLanguage()).catch(() => {})
  share()
  onLanguageChange(share)
}

/** Until the core answers, amounts show the language's own currency. */
export async function loadCurrencyWithRetry(budget = CURRENCY_RETRIES): Promise<void> {
  const hasAnswered = await loadCurrencyOverride().catch(() => false)
  if (!hasAnswered && budget > 0) setTimeout(loadCurrencyWithRetry, CURRENCY_RETRY_MS, budget - 1)
}

import { api, logger } from './api'

/** What distant parts of the page tell each other, and which forms hold input that is not saved yet. */

export const APP_LOCK_REQUEST_EVENT = 'app-lock-request'
export const PASSWORD_CHANGED_EVENT = 'app-password-changed'
export const IDLE_LOCK_CHANGED_EVENT = 'idle-lock-changed'

declare global {
  interface WindowEventMap {
    [APP_LOCK_REQUEST_EVENT]: Event
    [PASSWORD_CHANGED_EVENT]: CustomEvent<{ isSet: boolean }>
    [IDLE_LOCK_CHANGED_EVENT]: Event
  }
}

export function requestAppLock(): void {
  window.dispatchEvent(new Event(APP_LOCK_REQUEST_EVENT))
}

export function notifyPasswordChanged(isSet: boolean): void {
  window.dispatchEvent(new CustomEvent(PASSWORD_CHANGED_EVENT, { detail: { isSet } }))
}

export function notifyIdleLockChanged(): void {
  window.dispatchEvent(new Event(IDLE_LOCK_CHANGED_EVENT))
}

interface OpenForm {
  isDirty: () => boolean
  /** Whether leaving it asks first. */
  isGuarded: boolean
}

const openForms = new Set<OpenForm>()
/** What the core was told last; unknown at first, because an earlier page may have crashed with unsaved input. */
let sentFlag: boolean | undefined

/** Answers the function that takes the form out again. */
export function registerUnsavedForm(isDirty: () => boolean, isGuarded = true): () => void {
  const form = { isDirty, isGuarded }
  openForms.add(form)
  syncUnsavedFormFlag()
  return () => {
    openForms.delete(form)
    syncUnsavedFormFlag()
  }
}

export function hasUnsavedForms(): boolean {
  return [...openForms].some(form => form.isGuarded && form.isDirty())
}

/** A dialog or a list of choices that opens by itself would come between the user and any of this. */
export function isAnythingHalfTyped(): boolean {
  return [...openForms].some(form => form.isDirty()) || document.querySelector(OPEN_INPUT) !== null
}

/** A dialog, or a picker that offers its choices. */
const OPEN_INPUT = '[aria-modal="true"], [role="combobox"][aria-expanded="true"]'

/** The core asks before the window closes, so it must know of unsaved input; it is told only of changes. */
export function syncUnsavedFormFlag(): void {
  const flag = hasUnsavedForms()
  if (flag === sentFlag) return
  sentFlag = flag
  api.app.setUnsavedForm(flag).catch((error: Error) => {
    sentFlag = undefined
    logger.warn(`setUnsavedForm: ${error.message}`).catch(() => {})
  })
}

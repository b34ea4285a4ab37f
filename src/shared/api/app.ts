/*
 * Declares the one-argument requests for the language, the unsaved-form flag and the log, tying
 * each channel to the check its argument must pass.
 */
import { request } from './contract'
import { isBoolean, isLanguageCode, isLogPayload } from './rules'

export const app = {
  setLanguage: request<(language: 'tr' | 'en') => void>('app:setLanguage', isLanguageCode),
  setUnsavedForm: request<(dirty: boolean) => void>('app:setUnsavedForm', isBoolean),
}

/** The page's way into the program's log. */
export const logger = {
  error: request<(payload?: unknown) => void>('logger:error', isLogPayload),
  warn: request<(payload?: unknown) => void>('logger:warn', isLogPayload),
}

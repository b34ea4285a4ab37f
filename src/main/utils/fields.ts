import { type TextKey, t } from '../i18n'

/** Checks of single values that a form or a device has sent. Each answers the value as it is stored. */

export function requiredText(value: unknown, refusal: TextKey): string {
  const text = textOrNull(value)
  if (!text) throw new Error(t(refusal))
  return text
}

/** Zero or more; an empty value is 0. */
export function wholeNumber(value: unknown, refusal: TextKey, max = Number.MAX_SAFE_INTEGER): number {
  const number = Number(value ?? 0)
  if (!Number.isInteger(number) || number < 0 || number > max) throw new Error(t(refusal))
  return number
}

/** Also for a price times a count, which may pass what a number holds exactly although neither of them does. */
export function amountKurus(value: unknown): number {
  return wholeNumber(value, 'errCore.kasa_amount_number')
}

/** The payment that may come inside a new record; empty when there is none. */
export function nestedPayment<Payment extends object>(
  payment: Payment | null | undefined,
  refusal: TextKey,
): Partial<Payment> {
  if (payment && (typeof payment !== 'object' || Array.isArray(payment))) throw new Error(t(refusal))
  return payment || {}
}

/** A field that a form left out or empty. A 0 is a value. */
export function isEmpty(value: unknown): value is undefined | null | '' {
  return value === undefined || value === null || value === ''
}

export function idOrNull(value: unknown): number | null {
  return value ? Number(value) : null
}

export function numberOrNull(value: unknown): number | null {
  return isEmpty(value) ? null : Number(value)
}

export function textOrNull(value: unknown): string | null {
  return String(value ?? '').trim() || null
}

/** All that is no text counts as an empty one. */
export function trimmedText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}

/** A whole number above 0, given as a number or as digits; null for all else, such as `true` or `[5]`. */
export function positiveWholeNumber(value: unknown): number | null {
  const number = typeof value === 'string' && /^\d+$/.test(value.trim()) ? Number(value) : value
  return typeof number === 'number' && Number.isSafeInteger(number) && number > 0 ? number : null
}

import { type TextKey, t } from '../../i18n'

/** Checks of single values that the forms of travel records and properties share. Each answers the value as it is stored. */

export function requiredText(value: unknown, refusal: TextKey): string {
  const text = String(value ?? '').trim()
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

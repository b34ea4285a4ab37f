import { isValidCalendarDate } from '../dates'
import { isLanguage, type Language } from '../translator'
import type { Rule } from './contract'

/** The longest text form of what the page may write into the log. */
const MAX_LOG_PAYLOAD_CHARS = 16_384
/** More lines than any open tab has. */
const MAX_LIST_IDS = 1_000

const isAbsent = (value: unknown) => value === undefined || value === null

export const isPositiveInt: Rule<number> = value => Number.isInteger(value) && (value as number) > 0
export const isOptionalPositiveInt: Rule<number | null | undefined> = value => isAbsent(value) || isPositiveInt(value)
export const isOptionalLimit: Rule<number | null | undefined> = value =>
  isAbsent(value) || (isPositiveInt(value) && (value as number) <= 200)
export const isPositiveAmount: Rule<number> = value => Number.isSafeInteger(value) && (value as number) > 0
export const isNonEmptyString: Rule<string> = value => typeof value === 'string' && value !== ''
export const isString: Rule<string> = value => typeof value === 'string'
export const isOptionalString: Rule<string | null | undefined> = value => isAbsent(value) || typeof value === 'string'
export const isPlainObject: Rule<object> = value => typeof value === 'object' && value !== null && !Array.isArray(value)
export const isOptionalPlainObject: Rule<object | null | undefined> = value => isAbsent(value) || isPlainObject(value)
export const isBoolean: Rule<boolean> = value => typeof value === 'boolean'
export const isNonEmptyArray: Rule<unknown[]> = value => Array.isArray(value) && value.length > 0
export const isNonEmptyIntArray: Rule<number[]> = value =>
  Array.isArray(value) && value.length > 0 && value.every(isPositiveInt)
export const isOptionalIntArray: Rule<number[] | null | undefined> = value =>
  isAbsent(value) || (Array.isArray(value) && value.length <= MAX_LIST_IDS && value.every(isPositiveInt))
export const isCheckType: Rule<'received' | 'issued'> = value => value === 'received' || value === 'issued'
export const isVatRate: Rule<number> = value => typeof value === 'number' && value >= 0 && value <= 100
export const isDateString: Rule<string> = value =>
  typeof value === 'string' && value.length === 10 && isValidCalendarDate(value)
export const isOptionalDateString: Rule<string | null | undefined> = value => isAbsent(value) || isDateString(value)
export const isLanguageCode: Rule<Language> = isLanguage

export const isLogPayload: Rule<unknown> = value => {
  if (isAbsent(value)) return true
  try {
    const text = typeof value === 'string' ? value : JSON.stringify(value)
    return text !== undefined && text.length <= MAX_LOG_PAYLOAD_CHARS
  } catch {
    return false
  }
}

export function withDefault<T>(rule: Rule<T>, fill: (sent: unknown) => unknown): Rule<T> {
  return Object.assign((value: unknown) => rule(value), { fill })
}

/** A record; when none is sent, the service gets an empty one. */
export const isRecordOrLeftOut = withDefault(isPlainObject, sent => sent || {})

/** For arguments that the service itself checks. */
export const unchecked: Rule<unknown> = () => true

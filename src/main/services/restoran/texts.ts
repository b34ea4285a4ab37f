/*
 * Cleans a typed text and holds it to one of the rules that are set out here as data. Each rule
 * pairs a length limit from the shared API with the translation keys of its two refusals.
 * requiredText runs optionalText first and then refuses its null as well, so trimming and the
 * length limit work alike in both.
 */
import { MAX_MENU_NAME_LENGTH } from '../../../shared/api/restoran/menu'
import { MAX_TABLE_NAME_LENGTH } from '../../../shared/api/restoran/tables'
import {
  MAX_CANCEL_REQUEST_REASON,
  MAX_ITEM_NOTE_LENGTH,
  MAX_REASON_LENGTH,
  MAX_TAB_NOTE_LENGTH,
} from '../../../shared/api/restoran/tabs'
import { type TextKey, t } from '../../i18n'

/** What a typed text may be, and the words in which it is refused. */
interface TextRule {
  max: number
  invalid: TextKey
  tooLong: TextKey
}

/**
 * Spread into both note rules, which differ only in their limit.
 */
const NOTE = { invalid: 'restoran.err_note_invalid', tooLong: 'restoran.err_note_too_long' } as const

export const ITEM_NOTE: TextRule = { ...NOTE, max: MAX_ITEM_NOTE_LENGTH }
export const TAB_NOTE: TextRule = { ...NOTE, max: MAX_TAB_NOTE_LENGTH }
export const REASON: TextRule = {
  max: MAX_REASON_LENGTH,
  invalid: 'restoran.err_reason_invalid',
  tooLong: 'restoran.err_reason_too_long',
}
export const CANCEL_REQUEST_REASON: TextRule = {
  max: MAX_CANCEL_REQUEST_REASON,
  invalid: 'restoran.err_cancel_reason_required',
  tooLong: 'restoran.err_reason_too_long',
}
export const TABLE_NAME: TextRule = {
  max: MAX_TABLE_NAME_LENGTH,
  invalid: 'restoran.table_err_name_required',
  tooLong: 'restoran.table_err_name_too_long',
}
export const MENU_NAME: TextRule = {
  max: MAX_MENU_NAME_LENGTH,
  invalid: 'restoran.err_menu_name_required',
  tooLong: 'restoran.err_menu_name_too_long',
}

/** Trimmed; null when absent or blank. */
export function optionalText(value: unknown, { max, invalid, tooLong }: TextRule): string | null {
  if (value === undefined || value === null) return null
  if (typeof value !== 'string') throw new Error(t(invalid))
  // Trimming comes before the length check, so blanks at either end don't count towards the limit.
  const text = value.trim()
  if (text.length > max) throw new Error(t(tooLong, { max }))
  return text || null
}

/**
 * An absent or blank value meets the same refusal as a value that isn't a string.
 */
export function requiredText(value: unknown, rule: TextRule): string {
  const text = optionalText(value, rule)
  if (text === null) throw new Error(t(rule.invalid))
  return text
}

import { getSeparators, parseLocaleNumber } from '../../shared/parseNumber'
import { holdsCode } from '../../shared/strayScans'
import { getNumberLocale, t } from '../i18n'

export function parseNumberInput(text: string): number | null {
  return holdsCode(text) ? null : parseLocaleNumber(text, getNumberLocale())
}

/** A count, such as guests or rooms: digits only. Null for anything else, an empty text too. */
export function parseWholeNumber(text: string): number | null {
  return /^\d+$/.test(text.trim()) && !holdsCode(text) ? Number(text) : null
}

/** A percentage with any decimals after either mark; there is no grouping, so "8.125" is never 8125. Empty is 0. */
export function parseRate(text: string): number | null {
  const digits = text.trim().replace(',', '.')
  return /^(\d+\.?\d*|\.\d+)?$/.test(digits) && !holdsCode(digits) ? Number(digits) : null
}

/** "8,125", the form of rates in input fields and in texts. */
export function formatRate(rate: number): string {
  return String(rate).replace('.', getSeparators(getNumberLocale()).decimal)
}

/** "%8,5" or "8.5%" */
export function formatPercent(percent: number): string {
  return t('common.percent_value', { value: formatRate(percent) })
}

import { parseLocaleNumber } from '../../shared/parseNumber'
import { getNumberLocale } from '../i18n'

export function parseNumberInput(text: string): number | null {
  return parseLocaleNumber(text, getNumberLocale())
}

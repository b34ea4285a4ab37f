import { KNOWN_UNITS } from '../shared/labels'
import {
  isLanguage,
  LANGUAGES,
  type Language,
  type LanguageInfo,
  type TextKey,
  type TextParams,
  textIn,
  translate,
} from '../shared/translator'

export { LANGUAGES, type TextKey }

let current: Language = 'tr'
const listeners: ((language: Language) => void)[] = []

/** The text in the core's current language; never fails. */
export function t(key: TextKey, params?: TextParams): string {
  return translate(current, key, params)
}

export function getLanguage(): Language {
  return current
}

export function setLanguage(code: string): void {
  if (!isLanguage(code) || code === current) return
  current = code
  for (const listener of listeners) {
    try {
      listener(code)
    } catch {
      // The switch stands; one failing listener must not keep the others from following it.
    }
  }
}

export function onLanguageChange(listener: (language: Language) => void): void {
  listeners.push(listener)
}

/** The text in every language, to recognise words that were written in either. */
export function translationsFor(key: TextKey): string[] {
  const texts = LANGUAGES.map(({ code }) => textIn(code as Language, key)).filter(text => text !== undefined)
  return [...new Set(texts)]
}

export function getLanguageInfo(code: string = current): LanguageInfo {
  return LANGUAGES.find(language => language.code === code) ?? LANGUAGES[0]!
}

export function getNumberLocale(): string {
  return getLanguageInfo().numberLocale
}

export function getDateLocale(): string {
  return getLanguageInfo().dateLocale
}

/** Known units in the current language; freely typed ones as they are. */
export function unitLabel(value: unknown): unknown {
  if (typeof value !== 'string') return value ?? ''
  const unit = value.trim().toLowerCase()
  return KNOWN_UNITS.has(unit) ? t(`unit.${unit}` as TextKey) : value
}

type TableCaptionKey = 'restoran.sale_description' | 'restoran.tab_payment_description' | 'restoran.receipt_table'

/** The caption of a restaurant table. A name that already says "Table" or "Masa" stands without that word. */
export function tableCaption(key: TableCaptionKey, tableNo: string | null): string {
  const name = tableNo?.trim() ?? ''
  const text = t(key)
  const colon = text.indexOf(':')
  const word = text.slice(0, colon).trim().toLowerCase()
  const lowerName = name.toLowerCase()
  if (lowerName.startsWith(word) && !/^\p{L}/u.test(lowerName.slice(word.length))) {
    return text
      .slice(colon + 1)
      .trimStart()
      .replace('{{table}}', () => name)
  }
  return t(key, { table: tableNo ?? '' })
}

import { type Catalog, catalogs } from '../renderer/locales/catalogs'
import languages from '../renderer/locales/languages.json'

export interface LanguageInfo {
  code: string
  name: string
  numberLocale: string
  dateLocale: string
  dir: string
  receiptCharset: string
}
export const LANGUAGES: LanguageInfo[] = languages

export type Language = keyof typeof catalogs
export type TextParams = Record<string, string | number>

type Keys<Node, Prefix extends string = ''> = {
  [Key in keyof Node & string]: Node[Key] extends string
    ? `${Prefix}${Key}`
    : Node[Key] extends string[]
      ? never
      : Keys<Node[Key], `${Prefix}${Key}.`>
}[keyof Node & string]
type FullKey = Keys<Catalog>
type PluralKey<Key> = Key extends `${infer Base}_other` ? Base : never

/** A text's address: namespace, dot, key. A plural pair `…_one`, `…_other` is asked for without its ending. */
export type TextKey = FullKey | PluralKey<FullKey>

const textsByLanguage: Record<Language, Map<string, string>> = {
  tr: flatten(catalogs.tr),
  en: flatten(catalogs.en),
}

export function isLanguage(code: unknown): code is Language {
  return code === 'tr' || code === 'en'
}

/** The text in the language, else in English, else the key itself, with all placeholders filled in one pass. */
export function translate(language: Language, key: TextKey, params?: TextParams): string {
  const text = findText(language, key, params) ?? findText('en', key, params) ?? key
  if (!params) return text
  return text.replace(/\{\{(\w+)\}\}/g, (placeholder, name) => String(params[name] ?? placeholder))
}

export function monthsShort(language: Language): string[] {
  return catalogs[language].common.months_short
}

/** The text in exactly this language, without any fallback. */
export function textIn(language: Language, key: TextKey): string | undefined {
  return textsByLanguage[language].get(key)
}

/** Every text, of any language, in which `part` occurs. */
export function textsHolding(part: string): string[] {
  return Object.values(textsByLanguage).flatMap(texts => [...texts.values()].filter(text => text.includes(part)))
}

function findText(language: Language, key: string, params?: TextParams): string | undefined {
  const texts = textsByLanguage[language]
  const plain = texts.get(key)
  if (plain !== undefined || typeof params?.count !== 'number') return plain
  return texts.get(`${key}_${new Intl.PluralRules(language).select(params.count)}`) ?? texts.get(`${key}_other`)
}

function flatten(node: object, prefix = '', texts = new Map<string, string>()): Map<string, string> {
  for (const [key, value] of Object.entries(node)) {
    if (typeof value === 'string') texts.set(prefix + key, value)
    else if (!Array.isArray(value)) flatten(value, `${prefix}${key}.`, texts)
  }
  return texts
}

import {
  isLanguage,
  LANGUAGES,
  type Language,
  type LanguageInfo,
  type TextKey,
  type TextParams,
  translate,
} from '../shared/translator'
import { createStore, useStore } from './utils/store'

export { LANGUAGES, type Language, type TextKey, type TextParams }

const STORAGE_KEY = 'language'
const current = createStore(startLanguage())

/** For labels that are looked up outside a component; components use `useT`, which draws them again on a switch. */
export function t(key: TextKey, params?: TextParams): string {
  return translate(current.get(), key, params)
}

export function getLanguage(): Language {
  return current.get()
}

export function currentLanguageInfo(): LanguageInfo {
  return LANGUAGES.find(language => language.code === current.get())!
}

export function getNumberLocale(): string {
  return currentLanguageInfo().numberLocale
}

export function getDateLocale(): string {
  return currentLanguageInfo().dateLocale
}

/** Switches the language at once and keeps it for the next start. */
export function setLanguage(language: Language): void {
  localStorage.setItem(STORAGE_KEY, language)
  if (language === current.get()) return
  document.documentElement.lang = language
  current.set(language)
}

export function useLanguage(): Language {
  return useStore(current)
}

export function useT(): typeof t {
  useLanguage()
  return t
}

export const onLanguageChange = current.subscribe

function startLanguage(): Language {
  const stored = localStorage.getItem(STORAGE_KEY)
  const language = isLanguage(stored) ? stored : navigator.language.toLowerCase().startsWith('tr') ? 'tr' : 'en'
  document.documentElement.lang = language
  return language
}

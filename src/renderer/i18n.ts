import { useSyncExternalStore } from 'react'
import {
  isLanguage,
  LANGUAGES,
  type Language,
  type LanguageInfo,
  type TextKey,
  type TextParams,
  translate,
} from '../shared/translator'

export { LANGUAGES, type Language, type TextKey, type TextParams }

const STORAGE_KEY = 'language'
let current = startLanguage()
const listeners = new Set<() => void>()

/** For labels that are looked up outside a component; components use `useT`, which draws them again on a switch. */
export function t(key: TextKey, params?: TextParams): string {
  return translate(current, key, params)
}

export function getLanguage(): Language {
  return current
}

export function currentLanguageInfo(): LanguageInfo {
  return LANGUAGES.find(language => language.code === current)!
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
  if (language === current) return
  current = language
  document.documentElement.lang = language
  for (const listener of listeners) listener()
}

export function useLanguage(): Language {
  return useSyncExternalStore(onLanguageChange, getLanguage)
}

export function useT(): typeof t {
  useLanguage()
  return t
}

/** Answers the function that ends it. */
export function onLanguageChange(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

function startLanguage(): Language {
  const stored = localStorage.getItem(STORAGE_KEY)
  const language = isLanguage(stored) ? stored : navigator.language.toLowerCase().startsWith('tr') ? 'tr' : 'en'
  document.documentElement.lang = language
  return language
}

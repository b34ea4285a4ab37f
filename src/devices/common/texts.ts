import type { WebStrings, WebTextKey } from '../../shared/api/lan/protocol'
import { request } from './request'

/** A page asks the server for the texts of one language. Of its own it has only what it says when they don't arrive. */

let loaded: WebStrings = {
  lang: 'en',
  dir: 'ltr',
  strings: { conn_offline: 'Bağlantı yok – Offline' },
  languages: [],
}

/** Without a language the server chooses. False when the texts didn't arrive; the old ones then stay. */
export async function loadStrings(language: string | null): Promise<boolean> {
  const answer = await request<WebStrings>(`/api/strings${language ? `?lang=${encodeURIComponent(language)}` : ''}`)
  if (!answer?.isOk) return false
  loaded = answer.data
  document.documentElement.lang = loaded.lang
  document.documentElement.dir = loaded.dir || 'ltr'
  return true
}

export function t(key: WebTextKey, params: Record<string, string | number | undefined> = {}): string {
  const text = loaded.strings[key] ?? key
  return text.replace(/\{\{(\w+)\}\}/g, (placeholder, name) => String(params[name] ?? placeholder))
}

export function currentLanguage(): string {
  return loaded.lang
}

export function offeredLanguages(): WebStrings['languages'] {
  return loaded.languages
}

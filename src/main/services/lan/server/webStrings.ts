import { catalogs } from '../../../../renderer/locales/catalogs'
import type { WebStrings } from '../../../../shared/api/lan/protocol'
import { isLanguage, type Language } from '../../../../shared/translator'
import { getLanguage, getLanguageInfo, LANGUAGES } from '../../../i18n'
import { JSON_TYPE, sendBytes } from './http'
import type { FeatureRoute } from './routes'

/** Anybody may ask for the texts, so they are serialised only once. */
const serialised: Partial<Record<Language, Buffer>> = {}

export const stringsRoute: FeatureRoute = {
  method: 'GET',
  path: '/api/strings',
  handler({ res, url }) {
    const language = resolveLanguage(url.searchParams.get('lang'))
    serialised[language] ??= Buffer.from(JSON.stringify(getWebStrings(language)))
    sendBytes(res, 200, serialised[language], { 'Content-Type': JSON_TYPE })
  },
}

function getWebStrings(lang: Language): WebStrings {
  return {
    lang,
    dir: getLanguageInfo(lang).dir || 'ltr',
    strings: { ...catalogs.en.kitchen_web, ...catalogs[lang].kitchen_web },
    languages: LANGUAGES.map(({ code, name }) => ({ code, name })),
  }
}

function resolveLanguage(requested: string | null): Language {
  return isLanguage(requested) ? requested : getLanguage()
}

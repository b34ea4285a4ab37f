import type { CurrencyInput, CurrencySetting } from '../../../shared/api/settings'
import { textsHolding } from '../../../shared/translator'
import { inTransaction } from '../../database/db'
import { getLanguage, t } from '../../i18n'
import { deleteSetting, getSettingIfReadable, setSetting } from './settingsStore'

const SYMBOL_KEY = 'currency_symbol'
const CODE_KEY = 'currency_code'
const MAX_SYMBOL_LENGTH = 5
const UNSAFE_IN_SYMBOL = /[<>&"'`\r\n\t]/
/** How the catalogs write the currency of a money column. */
const CATALOG_LABEL = '(TL)'
const catalogTextsWithLabel = new Set(textsHolding(CATALOG_LABEL))

/** The chosen currency, or the language's own while none is chosen. */
export function getCurrency(): CurrencySetting {
  const symbol = getSettingIfReadable(SYMBOL_KEY)
  const code = getSettingIfReadable(CODE_KEY)
  return {
    symbol: symbol || t('currency.symbol'),
    code: code || t('currency.code'),
    isDefault: !symbol && !code,
  }
}

export function setCurrency(input: CurrencyInput): { success: true } & CurrencySetting {
  if ('reset' in input && input.reset) {
    inTransaction(() => {
      deleteSetting(SYMBOL_KEY)
      deleteSetting(CODE_KEY)
    })
  } else {
    const { symbol, code } = input as { symbol: unknown; code: unknown }
    const newSymbol = normalizeSymbol(symbol)
    const newCode = normalizeCode(code)
    inTransaction(() => {
      setSetting(SYMBOL_KEY, newSymbol)
      setSetting(CODE_KEY, newCode)
    })
  }
  return { success: true, ...getCurrency() }
}

/** What stands beside amounts in documents: Turkish ones say TL, as long as no currency was chosen. */
export function getExportCurrencyLabel(): string {
  const { symbol, isDefault } = getCurrency()
  return isDefault && getLanguage() === 'tr' ? 'TL' : symbol
}

/** "1.375,00 TL"; in English "$1,375.00", "-$5.00" and "EUR 1,375.00". */
export function formatMoneyWithLabel(amount: string, label: string = getExportCurrencyLabel()): string {
  if (getLanguage() !== 'en') return `${amount} ${label}`
  const [sign, digits] = amount.startsWith('-') ? ['-', amount.slice(1)] : ['', amount]
  return `${sign}${label}${/\p{L}$/u.test(label) ? ' ' : ''}${digits}`
}

/** Names the currency in use where a text of the catalogs says "(TL)". */
export function localizeCurrencyText(text: string, label: string = getExportCurrencyLabel()): string {
  return text.replaceAll(CATALOG_LABEL, () => `(${label})`)
}

/** The same for a cell that may hold a user's words: "Bank (TL)" stays as it was typed, only catalog texts change. */
export function localizeCatalogText(text: string, label: string): string {
  return text.includes(CATALOG_LABEL) && catalogTextsWithLabel.has(text) ? localizeCurrencyText(text, label) : text
}

function normalizeSymbol(value: unknown): string {
  const symbol = String(value ?? '').trim()
  const length = [...symbol].length
  if (length < 1 || length > MAX_SYMBOL_LENGTH || UNSAFE_IN_SYMBOL.test(symbol)) {
    throw new Error(t('export.err_currency_symbol_invalid'))
  }
  return symbol
}

function normalizeCode(value: unknown): string {
  const code = String(value ?? '')
    .trim()
    .toUpperCase()
  if (!/^[A-Z]{3}$/.test(code)) throw new Error(t('export.err_currency_code_invalid'))
  return code
}

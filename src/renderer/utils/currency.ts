import { api } from '../api'
import { getLanguage, t } from '../i18n'

export interface Currency {
  symbol: string
  code: string
}

export const CURRENCY_PRESETS = [
  { id: 'try', symbol: '₺', code: 'TRY' },
  { id: 'usd', symbol: '$', code: 'USD' },
  { id: 'eur', symbol: '€', code: 'EUR' },
  { id: 'gbp', symbol: '£', code: 'GBP' },
] as const

export type CurrencyPresetId = (typeof CURRENCY_PRESETS)[number]['id'] | 'custom'

/** None: the currency follows the language. */
let override: Currency | null = null
const listeners = new Set<() => void>()

export function setCurrencyOverride(currency?: Partial<Currency> | null): void {
  const symbol = trimmed(currency?.symbol)
  const code = trimmed(currency?.code)
  override = symbol && code ? { symbol, code } : null
  for (const listener of listeners) listener()
}

/** For the frame, which draws its page again when the currency changes. */
export function onCurrencyChange(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Asks the core for the stored currency; false when there was no answer yet. */
export async function loadCurrencyOverride(): Promise<boolean> {
  const stored = await api?.app.getCurrency?.()
  if (!stored) return false
  setCurrencyOverride(stored.isDefault ? null : stored)
  return true
}

export function getCurrencySymbol(): string {
  return override?.symbol ?? t('currency.symbol')
}

export function getCurrencyCode(): string {
  return override?.code ?? t('currency.code')
}

export function currencyPresetId(symbol: string, code: string): CurrencyPresetId {
  return CURRENCY_PRESETS.find(preset => preset.symbol === symbol && preset.code === code)?.id ?? 'custom'
}

/** In English the symbol leads ("-$5.00", "EUR 5.00"), elsewhere it follows ("-5,00 ₺"). */
export function withCurrencySymbol(amount: string, symbol = getCurrencySymbol()): string {
  if (getLanguage() !== 'en') return `${amount} ${symbol}`
  const [sign, digits] = amount.startsWith('-') ? ['-', amount.slice(1)] : ['', amount]
  return `${sign}${symbol}${/\p{L}$/u.test(symbol) ? ' ' : ''}${digits}`
}

function trimmed(text: unknown): string {
  return typeof text === 'string' ? text.trim() : ''
}

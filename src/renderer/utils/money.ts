import { api } from '../api'
import { getLanguage, getNumberLocale, t } from '../i18n'
import { parseNumberInput } from './parseNumber'
import { perLocale } from './perLocale'
import { createStore, useStore } from './store'

/** Amounts are whole kuruş everywhere; only these functions turn them into text and back. */

/** "1.234,56", the form of amounts in input fields. */
export function formatKurus(kurus: number | null | undefined): string {
  return amountFormat(getNumberLocale()).format((Number(kurus) || 0) / 100)
}

/** For a field that may stay empty, where zero means that nothing was entered. */
export function formatKurusOrBlank(kurus: number | null | undefined): string {
  return kurus ? formatKurus(kurus) : ''
}

/** "1.234,56 ₺" */
export function formatCurrency(kurus: number | null | undefined): string {
  return withCurrencySymbol(formatKurus(kurus))
}

/** For a price that need not be given: zero shows like none. */
export function formatCurrencyOrBlank(kurus: number | null | undefined): string {
  return kurus ? formatCurrency(kurus) : ''
}

/** The placeholder of amount inputs. */
export function zeroAmountText(): string {
  return formatKurus(0)
}

/** Null for what is no amount; a card number typed into the wrong field is none either. */
export function parseAmountToKurus(text: string): number | null {
  const kurus = Math.round((parseNumberInput(text) ?? Number.NaN) * 100)
  return Number.isSafeInteger(kurus) ? kurus : null
}

export function parseAmountToKurusOrZero(text: string): number {
  return parseAmountToKurus(text) ?? 0
}

/** A blank field is not invalid. */
export function isInvalidAmount(text: string | null | undefined): boolean {
  return Boolean(text?.trim()) && parseAmountToKurus(text!) === null
}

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

type CurrencyPresetId = (typeof CURRENCY_PRESETS)[number]['id'] | 'custom'

/** None: the currency follows the language. */
const override = createStore<Currency | null>(null)

export function setCurrencyOverride(currency?: Partial<Currency> | null): void {
  const symbol = trimmed(currency?.symbol)
  const code = trimmed(currency?.code)
  override.set(symbol && code ? { symbol, code } : null)
}

/** For the frame, which draws its page again when the currency changes. */
export function useCurrency(): Currency | null {
  return useStore(override)
}

/** False while the currency follows the language. */
export function hasCurrencyOverride(): boolean {
  return override.get() !== null
}

/** Asks the core for the stored currency; false when there was no answer yet. */
export async function loadCurrencyOverride(): Promise<boolean> {
  const stored = await api.app.currency.get()
  if (!stored) return false
  setCurrencyOverride(stored.isDefault ? null : stored)
  return true
}

export function getCurrencySymbol(): string {
  return override.get()?.symbol ?? t('currency.symbol')
}

export function getCurrencyCode(): string {
  return override.get()?.code ?? t('currency.code')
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

const amountFormat = perLocale(
  locale =>
    new Intl.NumberFormat(locale, { minimumFractionDigits: 2, maximumFractionDigits: 2, signDisplay: 'negative' }),
)

function trimmed(text: unknown): string {
  return typeof text === 'string' ? text.trim() : ''
}

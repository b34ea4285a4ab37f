import { useSyncExternalStore } from 'react'
import { api } from '../api'
import { getLanguage, getNumberLocale, t } from '../i18n'
import { parseNumberInput } from './parseNumber'

/** Amounts are whole kuruş everywhere; only these functions turn them into text and back. */

/** "1.234,56", the form of amounts in input fields. */
export function formatKurus(kurus: number | null | undefined): string {
  return amountFormat(getNumberLocale()).format((Number(kurus) || 0) / 100)
}

/** "1.234,56 ₺" */
export function formatCurrency(kurus: number | null | undefined): string {
  return withCurrencySymbol(formatKurus(kurus))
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
let override: Currency | null = null
const listeners = new Set<() => void>()

export function setCurrencyOverride(currency?: Partial<Currency> | null): void {
  const symbol = trimmed(currency?.symbol)
  const code = trimmed(currency?.code)
  override = symbol && code ? { symbol, code } : null
  for (const listener of listeners) listener()
}

/** For the frame, which draws its page again when the currency changes. */
export function useCurrency(): Currency | null {
  return useSyncExternalStore(subscribe, () => override)
}

/** False while the currency follows the language. */
export function hasCurrencyOverride(): boolean {
  return override !== null
}

/** Asks the core for the stored currency; false when there was no answer yet. */
export async function loadCurrencyOverride(): Promise<boolean> {
  const stored = await api.app.currency.get()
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

const formats = new Map<string, Intl.NumberFormat>()

// Building a formatter costs more than a hundred uses of it.
function amountFormat(locale: string): Intl.NumberFormat {
  let format = formats.get(locale)
  if (!format) {
    format = new Intl.NumberFormat(locale, {
      minimumFractionDigits: 2,
      maximumFractionDigits: 2,
      signDisplay: 'negative',
    })
    formats.set(locale, format)
  }
  return format
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

function trimmed(text: unknown): string {
  return typeof text === 'string' ? text.trim() : ''
}

import { getNumberLocale } from '../i18n'
import { withCurrencySymbol } from './currency'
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

export function parseAmountToKurus(text: string): number | null {
  const amount = parseNumberInput(text)
  return amount === null ? null : Math.round(amount * 100)
}

export function parseAmountToKurusOrZero(text: string): number {
  return parseAmountToKurus(text) ?? 0
}

/** A blank field is not invalid. */
export function isInvalidAmount(text: string | null | undefined): boolean {
  return Boolean(text?.trim()) && parseAmountToKurus(text!) === null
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

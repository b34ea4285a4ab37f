import { currentLanguage } from './texts'

/** Making a format costs far more than using it, and a list has hundreds of prices. */
const moneyFormats = new Map<string, (amount: number) => string>()

export function formatMoney(kurus: number, symbol = ''): string {
  const language = currentLanguage()
  if (!moneyFormats.has(language)) moneyFormats.set(language, moneyFormat(language))
  const amount = moneyFormats.get(language)!(kurus / 100)
  return symbol ? `${amount} ${symbol}` : amount
}

/** With a decimal point in every language, as on the kitchen's display. */
export function formatQty(milliunit: number): string {
  return String(milliunit / 1000)
}

function moneyFormat(language: string): (amount: number) => string {
  try {
    return new Intl.NumberFormat(language, { minimumFractionDigits: 2, maximumFractionDigits: 2 }).format
  } catch {
    return amount => amount.toFixed(2)
  }
}

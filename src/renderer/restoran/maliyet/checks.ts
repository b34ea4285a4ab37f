import { t } from '../../i18n'
import { nonNegativeAmountError, requiredError } from '../../kit/checks'

export function nameError(name: string): string | undefined {
  return requiredError(name, t('restoran.err_maliyet_name_required'))
}

export function optionalPriceError(price: string): string | undefined {
  return nonNegativeAmountError(price, t('restoran.err_maliyet_price_invalid'))
}

export function priceError(price: string): string | undefined {
  return requiredError(price, t('restoran.err_maliyet_price_invalid')) ?? optionalPriceError(price)
}

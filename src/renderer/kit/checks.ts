import { t } from '../i18n'
import { isInvalidQuantity } from '../utils/formatQuantity'
import { isInvalidAmount, parseAmountToKurusOrZero } from '../utils/money'
import { parseRate, parseWholeNumber } from '../utils/parseNumber'

/** What a form's `check` asks most often. Each answers the text to show at the field, or nothing when all is well. */

export function requiredError(value: string, message = t('common.required_field')): string | undefined {
  return value.trim() ? undefined : message
}

export function amountError(value: string): string | undefined {
  return isInvalidAmount(value) ? t('common.amount_invalid') : undefined
}

/** For prices, which may be empty or zero. */
export function nonNegativeAmountError(value: string, message = t('common.amount_invalid')): string | undefined {
  return isInvalidAmount(value) || parseAmountToKurusOrZero(value) < 0 ? message : undefined
}

/** For what is paid or owed: an amount of zero would say nothing. */
export function positiveAmountError(value: string, message = t('common.amount_invalid')): string | undefined {
  return parseAmountToKurusOrZero(value) > 0 ? undefined : message
}

export function quantityError(value: string): string | undefined {
  return isInvalidQuantity(value) ? t('common.quantity_invalid') : undefined
}

/** An empty field passes; ask `requiredError` first where it may not. */
export function wholeNumberError(
  value: string,
  { min = 0, max, message }: { min?: number; max?: number; message?: string } = {},
): string | undefined {
  const number = parseWholeNumber(value)
  if (!value.trim() || (number !== null && number >= min && number <= (max ?? number))) return undefined
  if (message) return message
  return max === undefined
    ? t('components.whole_number_min', { min })
    : t('components.whole_number_range', { min, max })
}

/** 0 to 100; empty is 0. */
export function rateError(value: string, message = t('errCore.stok_vat_range')): string | undefined {
  const rate = parseRate(value)
  return rate === null || rate > 100 ? message : undefined
}

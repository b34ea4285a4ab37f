import { t } from '../i18n'
import { isInvalidQuantity } from '../utils/formatQuantity'
import { isInvalidAmount, parseAmountToKurusOrZero } from '../utils/money'

/** What a form's `check` asks most often. Each answers the text to show at the field, or nothing when all is well. */

export function requiredError(value: string, message = t('common.required_field')): string | undefined {
  return value.trim() ? undefined : message
}

export function amountError(value: string): string | undefined {
  return isInvalidAmount(value) ? t('common.amount_invalid') : undefined
}

/** For what is paid or owed: an amount of zero would say nothing. */
export function positiveAmountError(value: string, message = t('common.amount_invalid')): string | undefined {
  return parseAmountToKurusOrZero(value) > 0 ? undefined : message
}

export function quantityError(value: string): string | undefined {
  return isInvalidQuantity(value) ? t('common.quantity_invalid') : undefined
}

import {
  ACCOUNT_TYPE_KEYS,
  CARI_TRANSACTION_TYPE_KEYS,
  KASA_CATEGORY_KEYS,
  KASA_TRANSACTION_TYPE_KEYS,
  labelMap,
  PAYMENT_STATUS_KEYS,
  PAYMENT_TYPE_KEYS,
  TUR_TYPE_KEYS,
  VISA_STATUS_KEYS,
} from '../shared/labels'
import { t } from './i18n'

/** Labels of stored values in the core's current language. */
export const PAYMENT_TYPE_LABELS = labelMap(PAYMENT_TYPE_KEYS, t)
export const KASA_TRANSACTION_TYPE_LABELS = labelMap(KASA_TRANSACTION_TYPE_KEYS, t)
export const CARI_TRANSACTION_TYPE_LABELS = labelMap(CARI_TRANSACTION_TYPE_KEYS, t)
export const ACCOUNT_TYPE_LABELS = labelMap(ACCOUNT_TYPE_KEYS, t)
export const PAYMENT_STATUS_LABELS = labelMap(PAYMENT_STATUS_KEYS, t)
export const TUR_TYPE_LABELS = labelMap(TUR_TYPE_KEYS, t)
export const VISA_STATUS_LABELS = labelMap(VISA_STATUS_KEYS, t)
export const KASA_CATEGORY_LABELS = labelMap(KASA_CATEGORY_KEYS, t)

/** A value without a label is shown as it is stored. */
export function labelOf(
  labels: Readonly<Record<string, string | undefined>>,
  value: string | null | undefined,
): string {
  return value ? (labels[value] ?? value) : ''
}

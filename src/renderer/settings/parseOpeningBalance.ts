import { t } from '../i18n'
import { parseAmountToKurus } from '../utils/money'

/** An empty field is a balance of zero. Refuses what is no amount, or one below zero. */
export function parseOpeningBalance(text: string): number {
  if (!text.trim()) return 0
  const kurus = parseAmountToKurus(text)
  if (kurus === null || kurus < 0) throw new Error(t('ayarlar.opening_invalid'))
  return kurus
}

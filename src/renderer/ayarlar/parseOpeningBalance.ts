import { parseAmountToKurus } from '../utils/money'

/** An empty field is a balance of zero; null when the text is no amount, or one below zero. */
export function parseOpeningBalance(text: string): number | null {
  if (!text.trim()) return 0
  const kurus = parseAmountToKurus(text)
  return kurus !== null && kurus >= 0 ? kurus : null
}

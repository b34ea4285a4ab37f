import { holdsCode } from '../../shared/strayScans'

/** In kuruş, or null. Of a comma and a dot the later one marks the decimals; alone, either does. */
export function parsePrice(typed: string): number | null {
  const text = typed.replace(/\s/g, '')
  const hasDecimalComma = text.lastIndexOf(',') > text.lastIndexOf('.')
  const decimal = hasDecimalComma ? text.replace(/\./g, '').replace(',', '.') : text.replace(/,/g, '')
  return /^(\d+\.?\d*|\.\d+)$/.test(decimal) && !holdsCode(typed) ? Math.round(Number(decimal) * 100) : null
}

/** A whole number above 0, given as a number or as digits; null for all else, such as `true` or `[5]`. */
export function positiveWholeNumber(value: unknown): number | null {
  const number = typeof value === 'string' && /^\d+$/.test(value.trim()) ? Number(value) : value
  return typeof number === 'number' && Number.isSafeInteger(number) && number > 0 ? number : null
}

import { roundedShare } from './arithmetic'

/**
 * VAT in whole kuruş. Rates may have decimals (8.2 %), and a binary fraction times an amount can miss the half
 * kuruş that decides the rounding, so rates count in millionths of a percent and the sums are exact integers.
 */
const PARTS_PER_PERCENT = 1_000_000
const PARTS_PER_WHOLE = BigInt(100 * PARTS_PER_PERCENT)

/** A percentage from 0 to 100; 0 for anything else. */
export function normalizeVatRate(value: unknown): number {
  const rate = typeof value === 'number' || typeof value === 'string' ? Number(value) : 0
  return rate >= 0 && rate <= 100 ? rate : 0
}

/** The VAT that comes on top of a net amount. */
export function calculateVatAmount(netKurus: number, rate: unknown): number {
  return roundedShare(netKurus, rateParts(rate), PARTS_PER_WHOLE)
}

/** The VAT that a gross amount contains. */
export function extractVatFromGross(grossKurus: number, rate: unknown): number {
  const parts = rateParts(rate)
  return roundedShare(grossKurus, parts, PARTS_PER_WHOLE + parts)
}

function rateParts(rate: unknown): bigint {
  return BigInt(Math.round(normalizeVatRate(rate) * PARTS_PER_PERCENT))
}

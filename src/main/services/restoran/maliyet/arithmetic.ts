import type { IngredientInput } from '../../../../shared/api/restoran'
import { BP_PER_PERCENT, type LineUnit, UNIT_DIM, UNIT_FACTOR } from '../../../../shared/costRules'
import { t } from '../../../i18n'

/** In wide integers throughout: a line's numerator reaches 10^26, and binary fractions miss the deciding half. */

const WHOLE_BP = 100 * BP_PER_PERCENT

export type PricedIngredient = Omit<IngredientInput, 'name'>
type LineFault = 'unit_mismatch' | 'overflow'

/** Waste raises the cost: the quantity is what is left to use. */
export function computeLineKurus(ingredient: PricedIngredient, quantityMilli: number, lineUnit: LineUnit): number {
  const cost = lineKurusOrFault(ingredient, quantityMilli, lineUnit)
  if (typeof cost === 'string') throw new Error(t(`restoran.err_maliyet_${cost}`))
  return cost
}

/** For stored lines, which must be listed even if something outside the program has changed them. */
export function lineKurusOrFault(
  { price_kurus, unit, waste_bp }: PricedIngredient,
  quantityMilli: number,
  lineUnit: LineUnit,
): number | LineFault {
  if (UNIT_DIM[lineUnit] !== UNIT_DIM[unit]) return 'unit_mismatch'
  if (waste_bp >= WHOLE_BP || ![price_kurus, quantityMilli, waste_bp].every(Number.isInteger)) return 'overflow'
  const kurus = divRound(
    BigInt(price_kurus) * BigInt(quantityMilli) * BigInt(UNIT_FACTOR[lineUnit] * WHOLE_BP),
    BigInt(1000 * UNIT_FACTOR[unit] * (WHOLE_BP - waste_bp)),
  )
  return Number.isSafeInteger(kurus) ? kurus : 'overflow'
}

/** Null for what only a change from outside the program can have stored, such as a divisor of 0. */
export function expenseShare({ amount_kurus, divisor }: { amount_kurus: number; divisor: number }): number | null {
  const isDivisible = divisor > 0 && [amount_kurus, divisor].every(Number.isInteger)
  return isDivisible ? divRound(BigInt(amount_kurus), BigInt(divisor)) : null
}

/** With one decimal; null where there is no whole to take a share of. */
export function percentOf(partKurus: number, wholeKurus: number): number | null {
  return wholeKurus > 0 ? divRound(BigInt(partKurus) * 1000n, BigInt(wholeKurus)) / 10 : null
}

/** Null beyond the whole numbers that are held exactly. Costs are never negative, so a sum can't come back from there. */
export function exactSum(amountsKurus: readonly number[]): number | null {
  const sum = amountsKurus.reduce((total, amount) => total + amount, 0)
  return Number.isSafeInteger(sum) ? sum : null
}

/** To the nearest whole number, halves toward plus. The denominator is positive. */
function divRound(numerator: bigint, denominator: bigint): number {
  const [raised, doubled] = [2n * numerator + denominator, 2n * denominator]
  return Number(raised / doubled - (raised % doubled < 0n ? 1n : 0n))
}

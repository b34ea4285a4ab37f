import type { LineDiscountType, TabLine } from './api/restoran/tabRecords'
import { roundedShare } from './arithmetic'
import { calculateLineTotal, calculateNetLineTotal } from './lineAmounts'

/** The money of a tab's lines in whole kuruş, for the core that books it and the screens that announce it. */

/** A percent discount is stored as the percentage × 100. */
export const WHOLE_PERCENT_VALUE = 10_000

type LineDiscount = Pick<TabLine, 'discount_type' | 'discount_value' | 'discount_kurus'>
/** A quantity with the discount that falls to it. */
type LineShare = LineDiscount & Pick<TabLine, 'quantity_milliunit'>
export type PricedLine = LineShare & Pick<TabLine, 'unit_price_kurus'>

export function grossKurus(line: Pick<TabLine, 'quantity_milliunit' | 'unit_price_kurus'>): number {
  return calculateLineTotal(line.quantity_milliunit, line.unit_price_kurus)
}

/** The net: what totals, payments, sales and VAT are computed on. */
export function lineKurus(line: PricedLine): number {
  return calculateNetLineTotal(line)
}

export function lineHasDiscount(line: LineDiscount): boolean {
  return line.discount_type !== null || line.discount_kurus > 0
}

/** What paying this quantity of the line costs. */
export function partialLineNetKurus(line: PricedLine, quantityMilliunit: number): number {
  if (quantityMilliunit === line.quantity_milliunit) return lineKurus(line)
  return lineKurus({ ...line, ...splitDiscount(line, quantityMilliunit).part })
}

function discountFor(type: LineDiscountType | null, value: number | null, gross: number): number {
  if (type === 'comp') return gross
  if (type === 'percent') return clampKurus(shareOf(gross, value ?? 0, WHOLE_PERCENT_VALUE), gross)
  return type === 'amount' ? clampKurus(value ?? 0, gross) : 0
}

/** The discount columns of a line with this gross. */
export function discountOn(gross: number, type: LineDiscountType | null, value: number | null = null): LineDiscount {
  const kurus = discountFor(type, value, gross)
  const storedValue = type === 'amount' ? kurus : type === 'percent' ? value : null
  return { discount_type: type, discount_value: storedValue, discount_kurus: kurus }
}

/** The line at another quantity: a percentage and a comp stay what they are, an amount follows in proportion. */
export function rescaleDiscount(line: PricedLine, quantityMilliunit: number): LineShare {
  const value =
    line.discount_type === 'amount'
      ? shareOf(line.discount_kurus, quantityMilliunit, line.quantity_milliunit)
      : line.discount_value
  return lineShare(line, quantityMilliunit, value)
}

/** A part taken off the line, and the rest. An amount is divided so that no kuruş of it is lost or made. */
export function splitDiscount(line: PricedLine, quantityMilliunit: number): { part: LineShare; rest: LineShare } {
  const restMilliunit = line.quantity_milliunit - quantityMilliunit
  const part = rescaleDiscount(line, quantityMilliunit)
  if (line.discount_type !== 'amount') return { part, rest: rescaleDiscount(line, restMilliunit) }

  const rest = lineShare(line, restMilliunit, line.discount_kurus - part.discount_kurus)
  // What the rest is too small to carry goes to the part.
  return { part: lineShare(line, quantityMilliunit, line.discount_kurus - rest.discount_kurus), rest }
}

/** Spreads an amount over lines in proportion to their gross; the kuruş left over go to the first lines. */
export function distributeAmount(grosses: readonly number[], totalKurus: number): number[] {
  const sumKurus = grosses.reduce((sum, gross) => sum + gross, 0)
  if (totalKurus >= sumKurus) return [...grosses]

  const shares = grosses.map(gross => Number((BigInt(totalKurus) * BigInt(gross)) / BigInt(sumKurus)))
  let missingKurus = totalKurus - shares.reduce((sum, share) => sum + share, 0)
  // One round is enough: every line with a gross lost less than a kuruş and has room for one.
  return shares.map((share, index) => (share < grosses[index]! && missingKurus-- > 0 ? share + 1 : share))
}

function lineShare(line: PricedLine, quantityMilliunit: number, value: number | null): LineShare {
  const gross = calculateLineTotal(quantityMilliunit, line.unit_price_kurus)
  return { quantity_milliunit: quantityMilliunit, ...discountOn(gross, line.discount_type, value) }
}

function shareOf(kurus: number, part: number, whole: number): number {
  return roundedShare(kurus, BigInt(part), BigInt(whole))
}

function clampKurus(value: number, max: number): number {
  return Math.min(Math.max(value, 0), max)
}

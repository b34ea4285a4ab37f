/** The units and limits of costing, for its services, its forms and its workbook alike. */

export const INGREDIENT_UNITS = ['kg', 'lt', 'adet'] as const
/** The small unit of each kind comes first, since a portion is mostly measured in it. */
export const LINE_UNITS = ['g', 'kg', 'ml', 'lt', 'adet'] as const
export type IngredientUnit = (typeof INGREDIENT_UNITS)[number]
export type LineUnit = (typeof LINE_UNITS)[number]

export const UNIT_DIM = { g: 'mass', kg: 'mass', ml: 'volume', lt: 'volume', adet: 'count' } as const
/** In grams, millilitres or pieces. */
export const UNIT_FACTOR = { g: 1, kg: 1000, ml: 1, lt: 1000, adet: 1 } as const

export const MAX_COST_NAME_LENGTH = 60
export const MAX_QUERY_LENGTH = 60
export const MAX_LINES = 50
export const MAX_PRICE_KURUS = 10_000_000_000
const MAX_QUANTITY_MILLI = 1_000_000_000
const MAX_DIVISOR = 1_000_000
/** With nothing left to use, a line would have no cost. */
const MAX_WASTE_BP = 9900
export const BP_PER_PERCENT = 100

interface Limit {
  min: number
  max: number
}

export const COST_LIMITS = {
  price: { min: 0, max: MAX_PRICE_KURUS },
  quantity: { min: 1, max: MAX_QUANTITY_MILLI },
  divisor: { min: 1, max: MAX_DIVISOR },
  waste: { min: 0, max: MAX_WASTE_BP },
} satisfies Record<string, Limit>

export function isWithin(value: unknown, { min, max }: Limit): value is number {
  return Number.isInteger(value) && (value as number) >= min && (value as number) <= max
}

/** For forms and sheets, which leave what is too large to the service and its words. */
export function reachesMinimum(value: unknown, { min }: Limit): value is number {
  return isWithin(value, { min, max: Number.POSITIVE_INFINITY })
}

/** Null for what is no waste from 0 to 99 percent. */
export function wastePercentToBp(percent: number | null): number | null {
  const isWaste = percent !== null && percent >= 0 && percent <= MAX_WASTE_BP / BP_PER_PERCENT
  return isWaste ? Math.round(percent * BP_PER_PERCENT) : null
}

/** The units in which a recipe may measure an ingredient. */
export function lineUnitsFor(unit: IngredientUnit): LineUnit[] {
  return LINE_UNITS.filter(lineUnit => UNIT_DIM[lineUnit] === UNIT_DIM[unit])
}

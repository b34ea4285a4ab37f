import { getSeparators } from '../../shared/parseNumber'
import { getNumberLocale } from '../i18n'
import { unitLabel } from './labels'
import { parseNumberInput } from './parseNumber'
import { perLocale } from './perLocale'

/** Quantities are whole thousandths of a unit everywhere; only these functions turn them into text and back. */

export const ONE_UNIT = 1000

/** "1.234,5" */
export const formatQuantity = quantityFormat({ useGrouping: true })

/** "2,5 kg" */
export function formatQuantityWithUnit(milliunit: number | null | undefined, unit: string | null | undefined): string {
  return `${formatQuantity(milliunit)} ${unitLabel(unit)}`.trimEnd()
}

/** "1234,5", the form of quantities in input fields: a group separator there would be read as a decimal one. */
export const quantityInputText = quantityFormat({ useGrouping: false })

export function parseQuantityToMilliunit(text: string): number | null {
  const { decimal } = getSeparators(getNumberLocale())
  // Both marks read as the decimal one while typing, so a second one is a slip and no grouping.
  if (text.split(decimal).length > 2) return null
  const milliunit = Math.round((parseNumberInput(text) ?? Number.NaN) * ONE_UNIT)
  return Number.isSafeInteger(milliunit) ? milliunit : null
}

export function parseQuantityToMilliunitOrZero(text: string): number {
  return parseQuantityToMilliunit(text) ?? 0
}

/** A blank field is not invalid. */
export function isInvalidQuantity(text: string | null | undefined): boolean {
  return Boolean(text?.trim()) && parseQuantityToMilliunit(text!) === null
}

/** Lets the user type either mark for the decimals. */
export function normalizeQuantityInput(text: string): string {
  return text.replace(/[.,]/g, getSeparators(getNumberLocale()).decimal)
}

function quantityFormat({ useGrouping }: { useGrouping: boolean }): (milliunit: number | null | undefined) => string {
  const formatIn = perLocale(
    locale => new Intl.NumberFormat(locale, { maximumFractionDigits: 3, useGrouping, signDisplay: 'negative' }),
  )
  return milliunit => formatIn(getNumberLocale()).format((Number(milliunit) || 0) / ONE_UNIT)
}

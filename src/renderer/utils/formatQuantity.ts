import { getSeparators } from '../../shared/parseNumber'
import { getNumberLocale } from '../i18n'
import { unitLabel } from './labels'
import { parseNumberInput } from './parseNumber'

/** Quantities are whole thousandths of a unit everywhere; only these functions turn them into text and back. */

/** "1.234,5" */
export function formatQuantity(milliunit: number | null | undefined): string {
  return quantityText(milliunit, true)
}

/** "2,5 kg" */
export function formatQuantityWithUnit(milliunit: number | null | undefined, unit: string | null | undefined): string {
  return `${formatQuantity(milliunit)} ${unitLabel(unit)}`.trimEnd()
}

/** "1234,5", the form of quantities in input fields: a group separator there would be read as a decimal one. */
export function quantityInputText(milliunit: number | null | undefined): string {
  return quantityText(milliunit, false)
}

export function parseQuantityToMilliunit(text: string): number | null {
  const { decimal } = getSeparators(getNumberLocale())
  // Both marks read as the decimal one while typing, so a second one is a slip and no grouping.
  if (text.split(decimal).length > 2) return null
  const milliunit = Math.round((parseNumberInput(text) ?? Number.NaN) * 1000)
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

const formats = new Map<string, Intl.NumberFormat>()

function quantityText(milliunit: number | null | undefined, useGrouping: boolean): string {
  const key = `${getNumberLocale()} ${useGrouping}`
  let format = formats.get(key)
  if (!format) {
    format = new Intl.NumberFormat(getNumberLocale(), {
      maximumFractionDigits: 3,
      useGrouping,
      signDisplay: 'negative',
    })
    formats.set(key, format)
  }
  return format.format((Number(milliunit) || 0) / 1000)
}

import { foldText, foldTextAscii } from '../../../../shared/textFold'
import { type TextKey, t } from '../../../i18n'
import { type ImportRow, parseImportNumber } from '../../workbook/xlsxHelpers'

/** The steps of which row rules are made. Each throws the refusal that it is given, with the cell's text in it. */

const TRUE_VALUES = ['evet', 'e', 'yes', 'y', '1', 'true', 'dogru', 'acik', 'on']
const FALSE_VALUES = ['hayir', 'h', 'no', 'n', '0', 'false', 'yanlis', 'kapali', 'off']

export function requiredName<Field extends string>(row: ImportRow<Field>, field: Field, refusal: TextKey): string {
  return row.text(field) || refuseCell(row, field, refusal)
}

/** `accept` turns the cell's number into what is stored, or answers null. */
export function requiredNumber<Field extends string>(
  row: ImportRow<Field>,
  field: Field,
  accept: (value: number) => number | null,
  refusal: TextKey,
): number {
  const value = parseImportNumber(row.cell(field)) ?? Number.NaN
  return (Number.isNaN(value) ? null : accept(value)) ?? refuseCell(row, field, refusal)
}

export function optionalNumber<Field extends string>(
  ...[row, field, ...rule]: Parameters<typeof requiredNumber<Field>>
): number | undefined {
  return row.text(field) ? requiredNumber(row, field, ...rule) : undefined
}

export function parseActive<Field extends string>(
  row: ImportRow<Field>,
  field: Field,
  refusal: TextKey,
): boolean | undefined {
  const word = foldTextAscii(row.text(field)).replaceAll('â', 'a')
  if (!word) return undefined
  return TRUE_VALUES.includes(word) || (FALSE_VALUES.includes(word) ? false : refuseCell(row, field, refusal))
}

export function refuseCell<Field extends string>(row: ImportRow<Field>, field: Field, refusal: TextKey): never {
  throw new Error(t(refusal, { value: row.text(field) }))
}

export function amountToKurus(amount: number): number | null {
  return amount >= 0 ? Math.round(amount * 100) : null
}

/** Finds what bears a name in any letter case, the lowest id first. */
export function findByName<Named extends { id: number; name: string }>(
  records: readonly Named[],
): (name: string) => Named[] {
  const byName = Map.groupBy(
    records.toSorted((a, b) => a.id - b.id),
    record => foldText(record.name),
  )
  return name => byName.get(foldText(name)) ?? []
}

/** The wanted values that are given and are not the stored ones; null when nothing would change. */
export function changesTo<Wanted extends object>(
  stored: NoInfer<{ [Field in keyof Wanted]: unknown }>,
  wanted: Wanted,
): Partial<Wanted> | null {
  const changes = Object.entries(wanted).filter(
    ([field, value]) => value !== undefined && value !== stored[field as keyof Wanted],
  )
  return changes.length > 0 ? (Object.fromEntries(changes) as Partial<Wanted>) : null
}

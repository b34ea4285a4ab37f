/*
 * Checks input for the cost module: each function returns the accepted value or throws a
 * translated error, so callers can use the result without testing it again.
 */
import { isPositiveInt } from '../../../../shared/api/rules'
import { COST_LIMITS, isWithin, MAX_COST_NAME_LENGTH } from '../../../../shared/costRules'
import { statement } from '../../../database/db'
import { t } from '../../../i18n'
import { requiredText } from '../texts'

export function checkedName(name: unknown): string {
  return requiredText(name, {
    max: MAX_COST_NAME_LENGTH,
    invalid: 'restoran.err_maliyet_name_required',
    tooLong: 'restoran.err_maliyet_name_too_long',
  })
}

export function checkedNumber(value: unknown, kind: keyof typeof COST_LIMITS): number {
  if (!isWithin(value, COST_LIMITS[kind])) throw new Error(t(`restoran.err_maliyet_${kind}_invalid`))
  return value
}

export function checkedUnit<Unit extends string>(unit: unknown, allowed: readonly Unit[]): Unit {
  if (!allowed.includes(unit as Unit)) throw new Error(t('restoran.err_maliyet_unit_invalid'))
  return unit as Unit
}

export function requireLive<Row>(kind: 'ingredient' | 'expense' | 'product', id: unknown): Row {
  // The id is tested first, so anything but a positive integer never reaches the query and ends in
  // the same "not found" error as a deleted row. The kind becomes part of the table name, which is
  // why its type is a closed list.
  const row = isPositiveInt(id) && statement<Row>(`SELECT * FROM cost_${kind}s WHERE id = ? AND is_deleted = 0`).get(id)
  if (!row) throw new Error(t(`restoran.err_maliyet_${kind}_not_found`))
  return row
}

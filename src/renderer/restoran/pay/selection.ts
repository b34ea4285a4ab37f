/*
 * Turns the texts typed into the units boxes into the lines to sell and their price, or into the
 * reason why they can't be sold.
 */
import type { LineSelection, TabItem } from '../../../shared/api/restoran'
import { sumOf } from '../../../shared/arithmetic'
import { partialLineNetKurus } from '../../../shared/tabLineMoney'
import { t } from '../../i18n'
import { formatQuantity, parseQuantityToMilliunitOrZero } from '../../utils/formatQuantity'

/** The text in each line's units box, by line id. */
export type TypedUnits = Readonly<Record<number, string | undefined>>

interface Selection {
  lines: LineSelection[]
  dueKurus: number
  /** Why it can't be paid; it then holds no lines. */
  refusal?: string
}

export function readSelection(lines: readonly TabItem[], typed: TypedUnits): Selection {
  // A blank box means that the line isn't chosen, while a typed quantity that parses to zero stays
  // in and is refused below.
  const chosen = lines
    .filter(line => typed[line.id]?.trim())
    .map(line => ({ line, milliunit: parseQuantityToMilliunitOrZero(typed[line.id]!) }))
  if (chosen.length === 0) return { lines: [], dueKurus: 0, refusal: t('restoran.split_nothing') }

  // One bad quantity refuses the whole selection, so nothing is sold in part by surprise: 4 units
  // of a line of 3 fail, 3 pass.
  const invalid = chosen.find(({ line, milliunit }) => milliunit <= 0 || milliunit > line.quantity_milliunit)?.line
  if (invalid) {
    const limit = { name: invalid.product_name, max: formatQuantity(invalid.quantity_milliunit) }
    return { lines: [], dueKurus: 0, refusal: t('restoran.split_invalid_qty', limit) }
  }
  return {
    lines: chosen.map(({ line, milliunit }) => ({ item_id: line.id, quantity_milliunit: milliunit })),
    dueKurus: sumOf(chosen, ({ line, milliunit }) => partialLineNetKurus(line, milliunit)),
  }
}

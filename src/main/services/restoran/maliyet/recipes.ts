import type { Done } from '../../../../shared/api/contract'
import type { CostedRecipe, CostedRecipeDetail, RecipeInput, RecipeLineInput } from '../../../../shared/api/restoran'
import { isVatRate } from '../../../../shared/api/rules'
import { LINE_UNITS, MAX_COST_NAME_LENGTH, MAX_LINES } from '../../../../shared/costRules'
import { inTransaction, statement } from '../../../database/db'
import { hasRow, markDeleted, timeStamp } from '../../../database/rows'
import { t } from '../../../i18n'
import { getDefaultVatRate } from '../../settings/vatSettings'
import { requireMenuItem } from '../menu/items'
import { insertRow, updateRow } from '../rows'
import { computeLineKurus, exactSum } from './arithmetic'
import { checkedName, checkedNumber, checkedUnit, requireLive } from './checks'
import { getProduct } from './costedRecipes'
import { activeExpenseShareKurus } from './expenses'
import { requireIngredient } from './ingredients'

export function saveProduct(data: RecipeInput): CostedRecipeDetail {
  return inTransaction(() => getProduct(storeRecipe(data, activeExpenseShareKurus())))
}

/** Checks and writes a recipe without costing it afterwards, for whoever saves many. Answers its id. */
export function storeRecipe(data: RecipeInput, overheadKurus: number): number {
  const storedId = isGiven(data.id) ? requireLive<{ id: number }>('product', data.id).id : null
  const lines = parseLines(data.lines, overheadKurus)
  const columns = isGiven(data.menu_item_id) ? linkedColumns(data.menu_item_id, storedId) : ownColumns(data)
  return inTransaction(() => {
    if (storedId) {
      updateRow('cost_products', storedId, columns)
      deleteLines(storedId)
    }
    const id = storedId ?? insertRow('cost_products', columns)
    for (const [index, line] of lines.entries()) {
      insertRow('cost_product_lines', { ...line, product_id: id, sort_order: index + 1 })
    }
    return id
  })
}

/** The copy stands alone, since a menu item has one recipe at most. */
export function duplicateProduct(id: number): CostedRecipeDetail {
  const source = getProduct(id)
  const suffix = ` (${t('restoran.maliyet_copy_suffix')})`
  return saveProduct({
    name: source.name.slice(0, MAX_COST_NAME_LENGTH - suffix.length) + suffix,
    price_kurus: source.price_kurus,
    vat_rate: vatRateToCopy(source),
    lines: source.lines,
  })
}

export function deleteProduct(id: number): Done {
  requireLive('product', id)
  inTransaction(() => {
    deleteLines(id)
    markDeleted('cost_products', id)
  })
  return { success: true }
}

function parseLines(given: RecipeInput['lines'] = [], overheadKurus: number): RecipeLineInput[] {
  if (!Array.isArray(given)) throw new Error(t('restoran.err_maliyet_lines_invalid'))
  if (given.length > MAX_LINES) throw new Error(t('restoran.err_maliyet_too_many_lines'))
  const lines: RecipeLineInput[] = []
  const costsKurus = [overheadKurus]
  for (const line of given) {
    const ingredient = requireIngredient(line?.ingredient_id)
    if (lines.some(earlier => earlier.ingredient_id === ingredient.id)) {
      throw new Error(t('restoran.err_maliyet_duplicate_ingredient'))
    }
    const quantity_milli = checkedNumber(line.quantity_milli, 'quantity')
    const unit = checkedUnit(line.unit, LINE_UNITS)
    costsKurus.push(computeLineKurus(ingredient, quantity_milli, unit))
    lines.push({ ingredient_id: ingredient.id, quantity_milli, unit })
  }
  if (exactSum(costsKurus) === null) throw new Error(t('restoran.err_maliyet_overflow'))
  return lines
}

function linkedColumns(menuItemId: number, ownId: number | null) {
  requireMenuItem(menuItemId)
  const isTaken = hasRow('cost_products WHERE menu_item_id = ? AND is_deleted = 0 AND id IS NOT ?', menuItemId, ownId)
  if (isTaken) throw new Error(t('restoran.err_maliyet_menu_item_taken'))
  return { menu_item_id: menuItemId, name: null, price_kurus: null, vat_rate: null }
}

function ownColumns({ name, price_kurus, vat_rate = null }: RecipeInput) {
  const columns = {
    menu_item_id: null,
    name: checkedName(name),
    price_kurus: isGiven(price_kurus) ? checkedNumber(price_kurus, 'price') : null,
    vat_rate,
  }
  if (vat_rate !== null && !isVatRate(vat_rate)) throw new Error(t('restoran.err_maliyet_vat_invalid'))
  return columns
}

/** Also while VAT is not tracked, so that the copy equals its source once it is. */
function vatRateToCopy({ menu_item_id, own_vat_rate }: CostedRecipe): number | null {
  if (menu_item_id === null) return own_vat_rate
  const item = requireMenuItem(menu_item_id)
  return item.vat_rate ?? item.product_vat_rate ?? getDefaultVatRate()
}

function deleteLines(recipeId: number): void {
  statement(
    `UPDATE cost_product_lines SET is_deleted = 1, deleted_at = @now, updated_at = @now
    WHERE product_id = @recipeId AND is_deleted = 0`,
  ).run({ now: timeStamp(), recipeId })
}

function isGiven<Value>(value: Value | null | undefined): value is Value {
  return value !== undefined && value !== null
}

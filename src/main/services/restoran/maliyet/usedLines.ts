import type { RecipeLineInput } from '../../../../shared/api/restoran'
import { statement } from '../../../database/db'
import { lineKurusOrFault, type PricedIngredient } from './arithmetic'

/** A recipe whose menu item was deleted stays as it is, but is hidden and no longer uses its ingredients. */
export const VISIBLE_RECIPES = `
  SELECT recipe.id, recipe.menu_item_id, COALESCE(item.name, recipe.name) AS name, item.product_id,
    recipe.price_kurus AS own_price_kurus, recipe.vat_rate AS own_vat_rate,
    COALESCE(item.price_kurus, recipe.price_kurus) AS price_kurus
  FROM cost_products recipe LEFT JOIN menu_items item ON item.id = recipe.menu_item_id
  WHERE recipe.is_deleted = 0 AND (recipe.menu_item_id IS NULL OR item.is_deleted = 0)`

/** The lines that count as a use of their ingredient, as `line` and `recipe`. */
export const FROM_USED_LINES = `
  FROM cost_product_lines line JOIN (${VISIBLE_RECIPES}) recipe ON recipe.id = line.product_id
  WHERE line.is_deleted = 0`

interface UsedLine extends RecipeLineInput {
  product_id: number
  product_name: string
}

interface IngredientLineConflict extends Pick<UsedLine, 'product_id' | 'product_name' | 'ingredient_id'> {
  ingredient_name: string
  reason: 'unit_in_use' | 'overflow'
}

export function listUsedLines(ingredientIds: readonly number[]): UsedLine[] {
  return statement<UsedLine>(
    `SELECT line.product_id, recipe.name AS product_name, line.ingredient_id, line.quantity_milli, line.unit
    ${FROM_USED_LINES} AND line.ingredient_id IN (SELECT value FROM json_each(?)) ORDER BY line.product_id, line.id`,
  ).all(JSON.stringify(ingredientIds))
}

/** The lines that can't be costed with their ingredients as given here, whether these are stored yet or not. */
export function findIngredientLineConflicts(
  ingredients: readonly (PricedIngredient & { id: number; name: string })[],
): IngredientLineConflict[] {
  const byId = new Map(ingredients.map(ingredient => [ingredient.id, ingredient]))
  return listUsedLines([...byId.keys()]).flatMap(({ quantity_milli, unit, ...line }) => {
    const ingredient = byId.get(line.ingredient_id)!
    const cost = lineKurusOrFault(ingredient, quantity_milli, unit)
    if (typeof cost === 'number') return []
    return { ...line, ingredient_name: ingredient.name, reason: cost === 'overflow' ? cost : 'unit_in_use' }
  })
}

/*
 * Works out cost, profit and margin for recipes. Both the list and the single lookup select
 * visible recipes and pass them to buildProducts, which loads all lines, the overhead and the VAT
 * rates once and then combines them for each recipe. A faulty line or expense doesn't stop the
 * listing: it counts as 0 and sets the recipe's cost_error.
 */
import type { CostedRecipe, CostedRecipeDetail, CostedRecipeLine, Ingredient } from '../../../../shared/api/restoran'
import { extractVatFromGross, normalizeVatRate } from '../../../../shared/vat'
import { statement } from '../../../database/db'
import { t } from '../../../i18n'
import { getVatEnabled } from '../../settings/vatSettings'
import { buildVatRateResolver } from '../tabs/vat'
import { exactSum, lineKurusOrFault, percentOf } from './arithmetic'
import { activeExpenseShareKurus, hasFaultyExpense } from './expenses'
import { VISIBLE_RECIPES } from './usedLines'

/** No figure is stored: each is worked out from today's prices, with as many queries for a list as for one recipe. */

type VisibleRecipe = Pick<
  CostedRecipe,
  'id' | 'menu_item_id' | 'name' | `${'own_' | ''}price_kurus` | 'own_vat_rate'
> & {
  /** The menu item's backing product. */
  product_id: number | null
}

interface RecipeLines {
  lines: CostedRecipeLine[]
  hasFault: boolean
}

export function listProducts(): CostedRecipe[] {
  return listProductsWithLines().map(({ lines: _, ...recipe }) => recipe)
}

export function listProductsWithLines(): CostedRecipeDetail[] {
  return buildProducts(
    statement<VisibleRecipe>(`SELECT * FROM (${VISIBLE_RECIPES}) ORDER BY name COLLATE NOCASE, id`).all(),
  )
}

export function getProduct(id: number): CostedRecipeDetail {
  // Appends a condition, so VISIBLE_RECIPES must end inside its WHERE clause and name the table
  // `recipe`. The list wraps the same text as a subquery instead, to sort by its output columns.
  const recipe = statement<VisibleRecipe>(`${VISIBLE_RECIPES} AND recipe.id = ?`).get(id)
  if (!recipe) throw new Error(t('restoran.err_maliyet_product_not_found'))
  return buildProducts([recipe])[0]!
}

function buildProducts(recipes: VisibleRecipe[]): CostedRecipeDetail[] {
  const linesByRecipe = loadLines(recipes.map(recipe => recipe.id))
  const overheadKurus = activeExpenseShareKurus()
  const hasOverheadFault = hasFaultyExpense()
  const vatRateOf = vatRatesOf(recipes)
  return recipes.map(visible => {
    const { product_id: _, ...recipe } = visible
    const { lines, hasFault } = linesByRecipe.get(recipe.id)!
    // With an overhead of 500 and lines of 1200 and 300, the cost is 2000 and the material 1500.
    // If the sum is too large to be exact, the cost falls back to the overhead alone, the material
    // becomes 0 and cost_error is set.
    const totalKurus = exactSum([overheadKurus, ...lines.map(line => line.line_kurus)])
    const costKurus = totalKurus ?? overheadKurus
    return {
      ...recipe,
      linked: recipe.menu_item_id !== null,
      material_kurus: costKurus - overheadKurus,
      expense_kurus: overheadKurus,
      cost_kurus: costKurus,
      ...earnings(recipe.price_kurus, { vatRate: vatRateOf(visible), costKurus }),
      line_count: lines.length,
      cost_error: hasFault || hasOverheadFault || totalKurus === null,
      lines,
    }
  })
}

function earnings(priceKurus: number | null, { vatRate, costKurus }: { vatRate: number; costKurus: number }) {
  const vat = { vat_rate: vatRate, vat_applied: vatRate > 0 }
  // Without a price there is nothing to earn from, so the three figures are null and not 0; the
  // VAT fields are still filled in.
  if (priceKurus === null) return { ...vat, net_price_kurus: null, profit_kurus: null, margin_pct: null }
  const netKurus = priceKurus - extractVatFromGross(priceKurus, vatRate)
  const profitKurus = netKurus - costKurus
  // A price of 12000 that holds 2000 of VAT leaves 10000 net; at a cost of 2000 the profit is 8000
  // and the margin 80. The margin is a share of the net price, and null when that isn't above 0.
  return { ...vat, net_price_kurus: netKurus, profit_kurus: profitKurus, margin_pct: percentOf(profitKurus, netKurus) }
}

/** A menu item is taxed as on a tab. A product of one's own has only the rate that it was given, never the default. */
function vatRatesOf(recipes: VisibleRecipe[]): (recipe: VisibleRecipe) => number {
  if (!getVatEnabled()) return () => 0
  const isLinked = (recipe: VisibleRecipe): recipe is VisibleRecipe & { product_id: number } =>
    recipe.product_id !== null
  // The type guard narrows product_id to a number, and the resolver gets all menu items in one
  // call.
  const menuRateOf = buildVatRateResolver(recipes.filter(isLinked))
  return recipe => (isLinked(recipe) ? menuRateOf(recipe) : normalizeVatRate(recipe.own_vat_rate))
}

function loadLines(recipeIds: number[]): Map<number, RecipeLines> {
  // Deleted ingredients are loaded too, so a line that still refers to one finds its name and
  // price.
  const ingredients = new Map(
    statement<Ingredient>('SELECT id, name, price_kurus, unit, waste_bp FROM cost_ingredients')
      .all()
      .map(ingredient => [ingredient.id, ingredient]),
  )
  // Here product_id is the id of the recipe, not the menu item's backing product. The ids travel
  // as one JSON parameter, so the statement's text is the same for any number of recipes.
  const stored = statement<Omit<CostedRecipeLine, 'line_kurus'> & { product_id: number }>(
    `SELECT id, product_id, ingredient_id, quantity_milli, unit FROM cost_product_lines
    WHERE is_deleted = 0 AND product_id IN (SELECT value FROM json_each(?)) ORDER BY sort_order, id`,
  ).all(JSON.stringify(recipeIds))

  // Every requested recipe gets an entry up front; buildProducts counts on finding one even for a
  // recipe without lines.
  const byRecipe = new Map<number, RecipeLines>(recipeIds.map(id => [id, { lines: [], hasFault: false }]))
  for (const { id, product_id, ingredient_id, quantity_milli, unit } of stored) {
    const recipe = byRecipe.get(product_id)!
    const ingredient = ingredients.get(ingredient_id)!
    const cost = lineKurusOrFault(ingredient, quantity_milli, unit)
    if (typeof cost === 'string') recipe.hasFault = true
    recipe.lines.push({
      id,
      ingredient_id,
      ingredient_name: ingredient.name,
      ingredient_unit: ingredient.unit,
      quantity_milli,
      unit,
      line_kurus: typeof cost === 'string' ? 0 : cost,
    })
  }
  return byRecipe
}

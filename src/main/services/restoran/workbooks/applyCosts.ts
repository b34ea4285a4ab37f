/*
 * Writes the rows of a cost workbook into the stored ingredients, recipes and expenses, and counts
 * what was created, updated or left alone. The order matters: ingredients go first, because recipe
 * lines are then resolved against the stored list, and changed ingredients are held against recipe
 * lines only once the recipes have been replaced. Records are matched by name in any letter case.
 * Each write runs inside run.attempt, which turns a refusal into an error at its row, so one bad
 * row doesn't stop the rest.
 */
import type {
  CostedRecipeDetail,
  CostImportTotals,
  ImportCounts,
  Ingredient,
  RecipeInput,
  RecipeLineInput,
} from '../../../../shared/api/restoran'
import { foldText } from '../../../../shared/textFold'
import { t } from '../../../i18n'
import { listProductsWithLines } from '../maliyet/costedRecipes'
import { activeExpenseShareKurus, createExpense, listExpenses, updateExpense } from '../maliyet/expenses'
import { createIngredient, listIngredients, updateIngredient } from '../maliyet/ingredients'
import { storeRecipe } from '../maliyet/recipes'
import { findIngredientLineConflicts } from '../maliyet/usedLines'
import { listStoredItems } from '../menu/items'
import { changesTo, findByName } from './cells'
import type { CostRows } from './costSheets'
import type { ImportRun, Placed, RowsBySheet } from './workbookKind'

type Rows = RowsBySheet<CostRows>

/** Adds and changes, and never deletes or renames. A recipe's lines are replaced as a whole. */
export function applyCosts(rows: Rows, run: ImportRun): CostImportTotals {
  const { ingredients, updated } = applyIngredients(rows.ingredients, run)
  // The run may already hold errors from reading or from the ingredients, so only the difference
  // tells whether a recipe was refused.
  const errorsBefore = run.errorCount()
  const recipes = applyRecipes(rows.recipes, run)
  // A refused recipe has kept its old lines, which would be blamed on the ingredient.
  if (run.errorCount() === errorsBefore) refuseLineConflicts(updated, run)
  return { ingredients, recipes, expenses: applyExpenses(rows.expenses, run) }
}

function applyIngredients(rows: Rows['ingredients'], run: ImportRun) {
  const counts = emptyCounts()
  const updated: Placed<Ingredient>[] = []
  // One lookup serves the whole loop: a sheet's rows arrive with no name repeated, so no row has
  // to find what an earlier one created.
  const ingredientsNamed = findByName(listIngredients())
  for (const { place, name, ...wanted } of rows) {
    run.attempt(place, () => {
      const [stored] = ingredientsNamed(name)
      const changes = stored && changesTo(stored, wanted)
      // The line checks wait, because recipe rows in the same file may still replace the lines
      // that a changed ingredient would clash with.
      if (!stored) createIngredient({ name, ...wanted }, { isNameFree: true })
      else if (changes) updated.push({ ...updateIngredient(stored.id, changes, { deferLineChecks: true }), place })
      // Comes after the write, so a row that throws is not counted.
      counts[outcomeOf(stored, changes)]++
    })
  }
  return { ingredients: counts, updated }
}

function applyRecipes(rows: Rows['recipes'], run: ImportRun): ImportCounts {
  const counts = emptyCounts()
  // Listed anew, so that ingredients created a moment ago by this import are found too.
  const ingredientsNamed = findByName(listIngredients())
  const menuItemsNamed = findByName(listStoredItems())
  const recipesNamed = findByName(listProductsWithLines())
  const overheadKurus = activeExpenseShareKurus()

  // Rows of one product need not stand together, and a difference in letter case doesn't split
  // them into two recipes.
  for (const group of Map.groupBy(rows, row => foldText(row.product)).values()) {
    const lines = group.flatMap(({ place, ingredient: name, quantity_milli, unit }) => {
      const [ingredient] = ingredientsNamed(name)
      // Refused directly and not thrown, so that each unknown ingredient of a recipe is reported,
      // not just the first.
      if (!ingredient) run.refuse(place, t('export.maliyet_err_ingredient_unknown', { name }))
      return ingredient ? { ingredient_id: ingredient.id, quantity_milli, unit } : []
    })
    // Each row gives one line or none. Three rows with one unknown ingredient give two lines, and
    // the recipe is then left alone instead of being stored incomplete.
    if (lines.length < group.length) continue

    // The recipe is stored as one unit, so a refusal of it is placed at its first row.
    const { place, product: name } = group[0]!
    run.attempt(place, () => {
      const namesakes = recipesNamed(name)
      // The sheet can't say which line is whose, and one of them would get them all.
      if (namesakes.length > 1) throw new Error(t('export.maliyet_err_recipe_ambiguous', { name }))
      const menuItemId = menuItemsNamed(name)[0]?.id ?? null
      // A namesake tied to another menu item is no match, and a new recipe is created beside it.
      // Without a menu item of that name, null matches a recipe that has none.
      const target = namesakes.find(recipe => recipe.menu_item_id === menuItemId)
      const isChanged = !target || !sameLines(target.lines, lines)
      const price_kurus = group.find(row => row.sale_price_kurus !== undefined)?.sale_price_kurus
      const recipe = target ? asInput(target) : { menu_item_id: menuItemId, name, price_kurus }
      if (isChanged) storeRecipe({ ...recipe, lines }, overheadKurus)
      counts[outcomeOf(target, isChanged)]++
    })
  }
  return counts
}

/** Recipes that the file has left as they were must still fit their changed ingredients. */
function refuseLineConflicts(updated: Placed<Ingredient>[], run: ImportRun): void {
  // Leads a conflict, which knows only the ingredient's id, back to the row that changed the
  // ingredient.
  const places = new Map(updated.map(({ id, place }) => [id, place]))
  for (const { ingredient_id, ingredient_name, product_name, reason } of findIngredientLineConflicts(updated)) {
    const message = `${product_name} / ${ingredient_name}: ${t(`restoran.err_maliyet_${reason}`)}`
    run.refuse(places.get(ingredient_id)!, message)
  }
}

function applyExpenses(rows: Rows['expenses'], run: ImportRun): ImportCounts {
  const counts = emptyCounts()
  const expensesNamed = findByName(listExpenses())
  for (const { place, name, ...wanted } of rows) {
    run.attempt(place, () => {
      const [stored] = expensesNamed(name)
      // Stored as a number but read from the sheet as a boolean. changesTo compares strictly, so
      // without the conversion 1 and true would count as a change.
      const changes = stored && changesTo({ ...stored, is_active: stored.is_active === 1 }, wanted)
      if (!stored) createExpense({ name, ...wanted })
      else if (changes) updateExpense(stored.id, changes)
      counts[outcomeOf(stored, changes)]++
    })
  }
  return counts
}

/**
 * Carries over the recipe's own price and VAT rate, so that storing new lines leaves both as they
 * were.
 */
function asInput({ id, menu_item_id, name, own_price_kurus, own_vat_rate }: CostedRecipeDetail): RecipeInput {
  return { id, menu_item_id, name, price_kurus: own_price_kurus, vat_rate: own_vat_rate }
}

/**
 * Compares the lines as sorted texts such as "3 500000 g", so a mere reordering in the sheet is no
 * change. Another unit is one, even for an equal amount: "3 500 kg" differs from "3 500000 g".
 */
function sameLines(stored: RecipeLineInput[], wanted: RecipeLineInput[]): boolean {
  const inAnyOrder = (lines: RecipeLineInput[]) =>
    lines
      .map(line => `${line.ingredient_id} ${line.quantity_milli} ${line.unit}`)
      .sort()
      .join()
  return inAnyOrder(stored) === inAnyOrder(wanted)
}

function outcomeOf(stored: object | undefined, changes: unknown): keyof ImportCounts {
  if (!stored) return 'create'
  return changes ? 'update' : 'unchanged'
}

function emptyCounts(): ImportCounts {
  return { create: 0, update: 0, unchanged: 0 }
}

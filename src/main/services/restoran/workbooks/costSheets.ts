/*
 * Describes the ingredient, recipe and expense sheets of the cost workbook, each in both
 * directions. On export, stored records become cells, with kurus shown as lira and milliunits as
 * plain quantities. On import, readRow turns the cells back into stored units or throws a refusal,
 * and identify gives the names by which a repeated row is recognised. Nothing is written to the
 * database here; the rows take the shape of CostRows for the step that applies them.
 */
import {
  BP_PER_PERCENT,
  COST_LIMITS,
  INGREDIENT_UNITS,
  type IngredientUnit,
  LINE_UNITS,
  type LineUnit,
  reachesMinimum,
  wastePercentToBp,
} from '../../../../shared/costRules'
import { foldText } from '../../../../shared/textFold'
import { t } from '../../../i18n'
import { type ImportRow, lira, milliunitToQty } from '../../workbook/xlsxHelpers'
import { listProductsWithLines } from '../maliyet/costedRecipes'
import { listExpenses } from '../maliyet/expenses'
import { listIngredients } from '../maliyet/ingredients'
import { amountToKurus, optionalNumber, parseActive, refuseCell, requiredName, requiredNumber } from './cells'
import type { DataSheet } from './workbookKind'

/**
 * What is undefined in a row stays as it is stored. An empty waste or divisor cell says "none", but a sheet without
 * that column, such as a supplier's price list, says nothing about it.
 */

const UNIT_ALIASES: Record<LineUnit, string[]> = {
  kg: ['kg', 'kilo', 'kilogram'],
  g: ['g', 'gr', 'gram'],
  lt: ['lt', 'l', 'litre', 'liter', 'litres', 'liters'],
  ml: ['ml', 'mililitre', 'milliliter'],
  adet: ['adet', 'ad', 'pcs', 'pc', 'piece', 'pieces', 'unit', 'units'],
}

/**
 * One entry for each sheet, in stored units: money in kurus, quantities in thousandths and waste
 * in basis points.
 */
export interface CostRows {
  ingredients: { name: string; unit: IngredientUnit; price_kurus: number; waste_bp: number | undefined }
  /**
   * One row is one line of a recipe, so a product with three ingredients takes three rows.
   */
  recipes: {
    product: string
    ingredient: string
    quantity_milli: number
    unit: LineUnit
    /**
     * Undefined when the cell is empty, as it is on export for the lines after a recipe's first.
     */
    sale_price_kurus: number | undefined
  }
  expenses: { name: string; amount_kurus: number; divisor: number | undefined; is_active: boolean | undefined }
}

/**
 * Name, unit and price must have a column, while a file without a waste column can still be read.
 */
export const INGREDIENTS_SHEET: DataSheet<'name' | 'unit' | 'price' | 'waste', CostRows['ingredients']> = {
  name: 'export.maliyet_sheet_ingredients',
  columns: {
    name: 'export.maliyet_col_name',
    unit: 'export.maliyet_col_unit',
    price: 'export.maliyet_col_price',
    waste: 'export.maliyet_col_waste',
  },
  required: ['name', 'unit', 'price'],
  percents: ['waste'],
  // Waste is stored in basis points and shown as a percentage; wastePercentToBp turns it back on
  // import.
  exportRows: () =>
    listIngredients().map(({ name, unit, price_kurus, waste_bp }) => ({
      name,
      unit,
      price: lira(price_kurus),
      waste: waste_bp / BP_PER_PERCENT,
    })),
  sampleRows: sample => [
    { name: sample('export.maliyet_sample_ing_1'), unit: 'kg', price: lira(20_00), waste: 0 },
    { name: sample('export.maliyet_sample_ing_2'), unit: 'lt', price: lira(30_00), waste: 5 },
  ],
  // Prices are typed in lira and kept in kurus: 12.5 becomes 1250. A negative price is refused,
  // and zero is accepted.
  readRow: row => ({
    name: requiredName(row, 'name', 'export.maliyet_err_name_required'),
    unit: normalizeUnit(row, INGREDIENT_UNITS),
    price_kurus: requiredNumber(row, 'price', amountToKurus, 'export.maliyet_err_price_invalid'),
    waste_bp: row.has('waste')
      ? (optionalNumber(row, 'waste', wastePercentToBp, 'export.maliyet_err_waste_invalid') ?? 0)
      : undefined,
  }),
  // Two rows with the same ingredient name would compete for one stored record, so the second is
  // refused.
  identify: ({ name }) => ({ names: [name], repeatedText: t('export.maliyet_err_duplicate_ingredient', { name }) }),
}

/**
 * Flattens each recipe into one row for each of its lines. The import gathers the rows again by
 * product name.
 */
export const RECIPES_SHEET: DataSheet<'product' | 'ingredient' | 'quantity' | 'unit' | 'price', CostRows['recipes']> = {
  name: 'export.maliyet_sheet_recipes',
  columns: {
    product: 'export.maliyet_col_product',
    ingredient: 'export.maliyet_col_ingredient',
    quantity: 'export.maliyet_col_qty',
    unit: 'export.maliyet_col_unit',
    price: 'export.maliyet_col_sale_price',
  },
  required: ['product', 'ingredient', 'quantity', 'unit'],
  // The price belongs to the recipe and not to the line, so it stands on the first row only. A
  // recipe without a price of its own leaves the cell empty. A recipe without lines gives no row
  // at all.
  exportRows: () =>
    listProductsWithLines().flatMap(({ name, own_price_kurus, lines }) =>
      lines.map((line, index) => ({
        product: name,
        ingredient: line.ingredient_name,
        quantity: milliunitToQty(line.quantity_milli),
        unit: line.unit,
        price: index === 0 && own_price_kurus !== null ? lira(own_price_kurus) : null,
      })),
    ),
  sampleRows: sample => {
    const product = sample('export.maliyet_sample_product')
    // The quantity counts in the unit beside it, which may be smaller than the one the ingredient
    // is priced in: 500 g here, against a price for a kg in the ingredient samples.
    return [
      { product, ingredient: t('export.maliyet_sample_ing_1'), quantity: 500, unit: 'g', price: lira(15_00) },
      { product, ingredient: t('export.maliyet_sample_ing_2'), quantity: 200, unit: 'ml' },
    ]
  },
  readRow: row => ({
    product: requiredName(row, 'product', 'export.maliyet_err_product_required'),
    ingredient: requiredName(row, 'ingredient', 'export.maliyet_err_ingredient_required'),
    quantity_milli: requiredNumber(row, 'quantity', quantityToMilli, 'export.maliyet_err_qty_invalid'),
    unit: normalizeUnit(row, LINE_UNITS),
    sale_price_kurus: optionalNumber(row, 'price', amountToKurus, 'export.maliyet_err_sale_price_invalid'),
  }),
  // The pair must be unique, not either name alone: a product recurs on each of its lines, and an
  // ingredient may serve many products.
  identify: ({ product, ingredient }) => ({
    names: [product, ingredient],
    repeatedText: t('export.maliyet_err_duplicate_line', { product, ingredient }),
  }),
}

/**
 * Only the name and the amount need a column. Without the other two, a stored expense keeps its
 * divisor and its active state.
 */
export const EXPENSES_SHEET: DataSheet<'name' | 'amount' | 'divisor' | 'active', CostRows['expenses']> = {
  name: 'export.maliyet_sheet_expenses',
  columns: {
    name: 'export.maliyet_col_name',
    amount: 'export.maliyet_col_amount',
    divisor: 'export.maliyet_col_divisor',
    active: 'export.maliyet_col_active',
  },
  required: ['name', 'amount'],
  // Inactive expenses are written as well when the list holds them, and the last column tells them
  // apart.
  exportRows: () =>
    listExpenses().map(({ name, amount_kurus, divisor, is_active }) => ({
      name,
      amount: lira(amount_kurus),
      divisor,
      active: t(is_active ? 'export.maliyet_yes' : 'export.maliyet_no'),
    })),
  sampleRows: sample => [
    {
      name: sample('export.maliyet_sample_expense'),
      amount: lira(30_000_00),
      divisor: 1000,
      active: t('export.maliyet_yes'),
    },
  ],
  // An empty divisor cell reads as 1, which leaves the amount undivided. An empty active cell
  // reads as undefined, whether or not the column is there.
  readRow: row => ({
    name: requiredName(row, 'name', 'export.maliyet_err_name_required'),
    amount_kurus: requiredNumber(row, 'amount', amountToKurus, 'export.maliyet_err_price_invalid'),
    divisor: row.has('divisor')
      ? (optionalNumber(row, 'divisor', asDivisor, 'export.maliyet_err_divisor_invalid') ?? 1)
      : undefined,
    is_active: parseActive(row, 'active', 'export.maliyet_err_active_invalid'),
  }),
  identify: ({ name }) => ({ names: [name], repeatedText: t('export.maliyet_err_duplicate_expense', { name }) }),
}

/**
 * Takes a unit in any listed spelling and letter case, with or without a final dot: "Kg." folds to
 * "kg." and then matches "kg".
 */
function normalizeUnit<Unit extends LineUnit>(row: ImportRow<'unit'>, allowed: readonly Unit[]): Unit {
  const spelling = foldText(row.text('unit')).replace(/\.$/, '')
  // The search runs over the allowed units only, so a spelling known for some other unit is still
  // refused on a sheet that doesn't take that unit.
  const unit = allowed.find(unit => UNIT_ALIASES[unit].includes(spelling))
  return unit ?? refuseCell(row, 'unit', 'export.maliyet_err_unit_invalid')
}

/**
 * Rounds to whole thousandths before the minimum is tested: 0.25 becomes 250, while 0.0004 becomes
 * 0 and is judged as 0.
 */
function quantityToMilli(quantity: number): number | null {
  const milli = Math.round(quantity * 1000)
  return reachesMinimum(milli, COST_LIMITS.quantity) ? milli : null
}

/**
 * Hands the number on as it was typed, without rounding or scaling.
 */
function asDivisor(value: number): number | null {
  return reachesMinimum(value, COST_LIMITS.divisor) ? value : null
}

import type { CostedRecipeDetail, RecipeInput } from '../../../shared/api/restoran'
import { COST_LIMITS, type LineUnit, reachesMinimum } from '../../../shared/costRules'
import { t } from '../../i18n'
import { rateError, requiredError } from '../../kit/checks'
import type { FieldErrors } from '../../kit/useForm'
import { parseQuantityToMilliunit, quantityInputText } from '../../utils/formatQuantity'
import { formatKurus, parseAmountToKurusOrZero } from '../../utils/money'
import { formatRate, parseRate } from '../../utils/parseNumber'
import { nameError, optionalPriceError } from './checks'

export interface LineValues {
  key: number
  ingredient: string
  quantity: string
  unit: LineUnit
  /** As the core last told it; null once the line has changed. */
  amountKurus: number | null
}

interface RecipeValues {
  id?: number
  mode: 'menu' | 'own'
  menuItem: string
  name: string
  price: string
  vat: string
  lines: LineValues[]
}

/** To follow the given lines, or to take their place. */
export function emptyLine(others: readonly LineValues[] = []): LineValues {
  const key = Math.max(-1, ...others.map(line => line.key)) + 1
  return { key, ingredient: '', quantity: '', unit: 'g', amountKurus: null }
}

export function newRecipeValues(menuItemId?: number | null): RecipeValues {
  return { mode: 'menu', menuItem: String(menuItemId ?? ''), name: '', price: '', vat: '', lines: [emptyLine()] }
}

export function recipeToForm(recipe: CostedRecipeDetail): RecipeValues {
  const { id, linked, own_price_kurus, own_vat_rate } = recipe
  const lines = recipe.lines.map((line, key) => ({
    key,
    ingredient: String(line.ingredient_id),
    quantity: quantityInputText(line.quantity_milli),
    unit: line.unit,
    amountKurus: line.line_kurus,
  }))
  return {
    id,
    mode: linked ? 'menu' : 'own',
    menuItem: String(recipe.menu_item_id ?? ''),
    name: linked ? '' : recipe.name,
    price: own_price_kurus === null ? '' : formatKurus(own_price_kurus),
    // Also while VAT is not tracked and its field is hidden: so the stored rate is sent back as it was.
    vat: own_vat_rate === null ? '' : formatRate(own_vat_rate),
    lines: lines.length > 0 ? lines : [emptyLine()],
  }
}

export function checkRecipe(values: RecipeValues): FieldErrors<RecipeValues> {
  const lines = values.lines.some(faultyField) ? t('restoran.maliyet_line_invalid') : undefined
  if (values.mode === 'menu') {
    return { menuItem: requiredError(values.menuItem, t('restoran.maliyet_menu_required')), lines }
  }
  return {
    name: nameError(values.name),
    price: optionalPriceError(values.price),
    vat: rateError(values.vat, t('restoran.menu_vat_invalid')),
    lines,
  }
}

/** A line on which nothing is entered is passed over. */
export function faultyField({ ingredient, quantity }: LineValues): 'ingredient' | 'quantity' | undefined {
  if (!ingredient) return quantity.trim() ? 'ingredient' : undefined
  return reachesMinimum(parseQuantityToMilliunit(quantity), COST_LIMITS.quantity) ? undefined : 'quantity'
}

export function toRecipeInput({ id, mode, menuItem, name, price, vat, ...values }: RecipeValues): RecipeInput {
  const lines = values.lines
    .filter(line => line.ingredient)
    .map(({ ingredient, quantity, unit }) => ({
      ingredient_id: Number(ingredient),
      quantity_milli: parseQuantityToMilliunit(quantity)!,
      unit,
    }))
  if (mode === 'menu') return { id, menu_item_id: Number(menuItem), lines }
  return {
    id,
    name: name.trim(),
    price_kurus: price.trim() ? parseAmountToKurusOrZero(price) : undefined,
    vat_rate: vat.trim() ? parseRate(vat) : undefined,
    lines,
  }
}

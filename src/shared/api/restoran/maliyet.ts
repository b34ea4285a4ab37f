import type { IngredientUnit, LineUnit } from '../../costRules'
import { type Done, request } from '../contract'
import { isOptionalString, isPlainObject, isPositiveInt } from '../rules'

export interface CostRecord {
  id: number
  is_deleted: 0 | 1
  deleted_at: string | null
  created_at: string
  updated_at: string
}

export interface IngredientInput {
  name: string
  /** For one `unit`, as it was paid. */
  price_kurus: number
  unit: IngredientUnit
  /** The share that is lost in preparing, in hundredths of a percent. */
  waste_bp: number
}

export type Ingredient = IngredientInput & CostRecord

export interface IngredientListRow extends Ingredient {
  /** From the price before to the present one, with one decimal. */
  last_change_pct: number | null
  in_use: boolean
}

export interface IngredientPrice {
  id: number
  price_kurus: number
  changed_on: string
}

export interface ExpenseInput {
  name: string
  amount_kurus: number
  /** How many products the amount is spread over. */
  divisor: number
  is_active: boolean
}

export interface ExpenseRow extends Omit<ExpenseInput, 'is_active'>, CostRecord {
  is_active: 0 | 1
  share_kurus: number
}

export interface RecipeLineInput {
  ingredient_id: number
  /** Thousandths of `unit`. */
  quantity_milli: number
  unit: LineUnit
}

/** With a menu item the recipe takes that item's name, price and VAT rate; without one it has its own. */
export interface RecipeInput {
  id?: number | null
  menu_item_id?: number | null
  name?: string
  price_kurus?: number | null
  vat_rate?: number | null
  lines?: RecipeLineInput[]
}

export interface CostedRecipeLine extends RecipeLineInput {
  id: number
  ingredient_name: string
  ingredient_unit: IngredientUnit
  line_kurus: number
}

export interface CostedRecipe {
  id: number
  menu_item_id: number | null
  linked: boolean
  name: string
  own_price_kurus: number | null
  own_vat_rate: number | null
  /** VAT included. */
  price_kurus: number | null
  vat_rate: number
  vat_applied: boolean
  net_price_kurus: number | null
  material_kurus: number
  expense_kurus: number
  cost_kurus: number
  profit_kurus: number | null
  /** Of the net price, with one decimal. */
  margin_pct: number | null
  line_count: number
  /** Something could not be calculated, so that the cost, the profit and the margin say nothing. */
  cost_error: boolean
}

export interface CostedRecipeDetail extends CostedRecipe {
  lines: CostedRecipeLine[]
}

export interface PriceLookupRow {
  id: number
  name: string
  unit: string
  /** Without VAT. */
  last_purchase_price_kurus: number | null
  purchase_price_kurus: number | null
  sale_price_kurus: number | null
}

/** A field left out keeps its stored value, or takes its default in a new record. */
function recordRequests<Input, Stored, Listed = Stored>(name: string) {
  return {
    list: request<() => Listed[]>(`${name}:list`),
    create: request<(data: Partial<Input> & object) => Stored>(`${name}:create`, isPlainObject),
    update: request<(id: number, data: Partial<Input> & object) => Stored>(
      `${name}:update`,
      isPositiveInt,
      isPlainObject,
    ),
    delete: request<(id: number) => Done>(`${name}:delete`, isPositiveInt),
  }
}

export const maliyet = {
  ingredients: {
    ...recordRequests<IngredientInput, Ingredient, IngredientListRow>('restoran:maliyet:ingredients'),
    history: request<(id: number) => IngredientPrice[]>('restoran:maliyet:ingredients:history', isPositiveInt),
  },
  expenses: recordRequests<ExpenseInput, ExpenseRow>('restoran:maliyet:expenses'),
  recipes: {
    list: request<() => CostedRecipe[]>('restoran:maliyet:recipes:list'),
    get: request<(id: number) => CostedRecipeDetail>('restoran:maliyet:recipes:get', isPositiveInt),
    save: request<(data: RecipeInput) => CostedRecipeDetail>('restoran:maliyet:recipes:save', isPlainObject),
    duplicate: request<(id: number) => CostedRecipeDetail>('restoran:maliyet:recipes:duplicate', isPositiveInt),
    delete: request<(id: number) => Done>('restoran:maliyet:recipes:delete', isPositiveInt),
  },
  lookUpPrices: request<(query?: string | null) => PriceLookupRow[]>('restoran:maliyet:lookUpPrices', isOptionalString),
}

import type { CostedRecipe } from '../../../shared/api/restoran'
import type { LineUnit } from '../../../shared/costRules'
import { type TextKey, t } from '../../i18n'
import type { Column } from '../../kit/DataTable'
import { StatusBadge } from '../../kit/StatusBadge'
import type { Option } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { formatPercent } from '../../utils/parseNumber'

export const DASH = '—'

interface RecipeFigure {
  label: TextKey
  value: (recipe: CostedRecipe) => number | null
  /** Money unless told otherwise. */
  format?: (value: number) => string
}

/** What is told about a recipe, in this order: in the table of products, under the form and in the price list. */
export const RECIPE_FIGURES = {
  material: { label: 'restoran.maliyet_sum_material', value: ifCosted('material_kurus') },
  expense: { label: 'restoran.maliyet_sum_expense', value: ifCosted('expense_kurus') },
  cost: { label: 'restoran.maliyet_sum_cost', value: ifCosted('cost_kurus') },
  price: { label: 'restoran.maliyet_sum_price', value: recipe => recipe.price_kurus },
  net: { label: 'restoran.maliyet_col_net', value: recipe => (recipe.vat_applied ? recipe.net_price_kurus : null) },
  profit: { label: 'restoran.maliyet_sum_profit', value: ifCosted('profit_kurus') },
  margin: { label: 'restoran.maliyet_sum_margin', value: ifCosted('margin_pct'), format: formatPercent },
} satisfies Record<string, RecipeFigure>

type FigureKey = keyof typeof RECIPE_FIGURES

/** The price without VAT is left out where it would only repeat the price. */
export function figureKeys({ hasVat }: { hasVat: boolean }): FigureKey[] {
  return (Object.keys(RECIPE_FIGURES) as FigureKey[]).filter(key => hasVat || key !== 'net')
}

export function showFigure(key: FigureKey, recipe: CostedRecipe | undefined): { text: string; tone?: 'out' } {
  const { value, format = formatCurrency }: RecipeFigure = RECIPE_FIGURES[key]
  const figure = recipe ? value(recipe) : null
  return figure === null ? { text: DASH } : { text: format(figure), tone: figure < 0 ? 'out' : undefined }
}

export function figureColumn<Row>(key: FigureKey, recipeOf: (row: Row) => CostedRecipe | undefined): Column<Row> {
  return {
    key: `${key}Figure`,
    header: RECIPE_FIGURES[key].label,
    cell: row => showFigure(key, recipeOf(row)).text,
    tone: row => showFigure(key, recipeOf(row)).tone,
    kind: key === 'cost' ? 'amount' : 'number',
  }
}

export function RecipeName({ recipe, note }: { recipe: CostedRecipe; note?: string }) {
  const name = (
    <span title={recipe.name}>
      {recipe.name}
      {note && <span className="hint"> · {note}</span>}
    </span>
  )
  if (!recipe.cost_error) return name
  const warning = t('restoran.maliyet_cost_error')
  return (
    <div className="cost-faulty">
      {name}
      <StatusBadge tone="danger" title={warning}>
        <span className="sign warn">⚠</span> {warning}
      </StatusBadge>
    </div>
  )
}

export function unitOption(unit: LineUnit): Option {
  return { value: unit, label: unit === 'adet' ? t('restoran.maliyet_unit_piece') : unit }
}

/** "120,00 ₺ / kg" */
export function unitPriceText(priceKurus: number, unit: LineUnit): string {
  return `${formatCurrency(priceKurus)} / ${unitOption(unit).label}`
}

function ifCosted(field: `${'material' | 'expense' | 'cost' | 'profit'}_kurus` | 'margin_pct') {
  return (recipe: CostedRecipe) => (recipe.cost_error ? null : recipe[field])
}

import type { CostedRecipe, CostedRecipeDetail, Ingredient, MenuItemRow } from '../../../shared/api/restoran'
import { api } from '../../api'
import { useT } from '../../i18n'
import { ChoiceButtons } from '../../kit/ChoiceButtons'
import { Figures } from '../../kit/Figures'
import { Form } from '../../kit/Form'
import { MoneyField, RateField, SearchSelectField } from '../../kit/fields'
import { MessageLine } from '../../kit/MessageLine'
import { useForm } from '../../kit/useForm'
import type { VatSettings } from '../../kit/useVatSettings'
import { optionList } from '../../utils/labels'
import { formatCurrency } from '../../utils/money'
import { formatRate } from '../../utils/parseNumber'
import { figureKeys, RECIPE_FIGURES, showFigure } from './figures'
import { NameField } from './NameField'
import { RecipeLines } from './RecipeLines'
import { checkRecipe, newRecipeValues, recipeToForm, toRecipeInput } from './recipeValues'

const MODES = optionList([
  ['menu', 'restoran.maliyet_mode_menu'],
  ['own', 'restoran.maliyet_mode_own'],
])

/** A recipe as it was last read or saved, or a new one. */
export type RecipeStart = CostedRecipeDetail | { id?: undefined; menu_item_id?: number }

export interface RecipeLists {
  recipes: CostedRecipe[]
  ingredients: Ingredient[]
  menuItems: MenuItemRow[]
}

interface RecipeFormProps {
  recipe: RecipeStart
  lists: RecipeLists
  vat: VatSettings
  /** At every attempt to save, also one that is refused. */
  onSubmit: () => void
  onSaved: (recipe: CostedRecipeDetail) => void
  onClose: () => void
}

/** It stays open after a save, which is when its figures are worked out. */
export function RecipeForm({ recipe, lists, vat, onSubmit, onSaved, onClose }: RecipeFormProps) {
  const t = useT()
  const form = useForm({
    initial: recipe.id === undefined ? newRecipeValues(recipe.menu_item_id) : recipeToForm(recipe),
    check: values => {
      onSubmit()
      return checkRecipe(values)
    },
    save: values => api.restoran.maliyet.recipes.save(toRecipeInput(values)),
    onSaved: saved => {
      form.reset(recipeToForm(saved))
      onSaved(saved)
    },
    failureText: 'restoran.action_error',
  })

  const takenItemIds = new Set(lists.recipes.filter(({ id }) => id !== recipe.id).map(other => other.menu_item_id))
  const menuOptions = lists.menuItems
    .filter(item => !takenItemIds.has(item.id))
    .map(item => ({ value: String(item.id), label: `${item.name} — ${formatCurrency(item.price_kurus)}` }))
  return (
    <Form form={form} onCancel={onClose} cancelLabel={t('common.close')} loadError={vat.error}>
      <div className="wide">
        <ChoiceButtons {...form.field('mode')} label={t('restoran.maliyet_col_product')} options={MODES} />
      </div>
      {form.values.mode === 'menu' ? (
        <SearchSelectField
          {...form.field('menuItem')}
          label={t('restoran.maliyet_field_menu_item')}
          emptyLabel={t('restoran.maliyet_select_menu_item')}
          options={menuOptions}
          required
          isWide
        />
      ) : (
        <>
          <NameField {...form.field('name')} />
          <MoneyField {...form.field('price')} label={t('restoran.maliyet_field_sale_price')} />
          {vat.isEnabled && (
            <RateField
              {...form.field('vat')}
              label={t('restoran.menu_field_vat')}
              hint={t('restoran.maliyet_own_vat_hint')}
            />
          )}
        </>
      )}
      <RecipeLines {...form.field('lines')} ingredients={lists.ingredients} />
      {recipe.id !== undefined && <RecipeSummary recipe={recipe} />}
    </Form>
  )
}

function RecipeSummary({ recipe }: { recipe: CostedRecipe }) {
  const t = useT()
  const netLabel = t('restoran.maliyet_sum_net', { rate: formatRate(recipe.vat_rate) })
  const figures = figureKeys({ hasVat: recipe.vat_applied }).map(key => {
    const { text, tone } = showFigure(key, recipe)
    const label = key === 'net' ? netLabel : t(RECIPE_FIGURES[key].label)
    return { label, value: text, tone, isTotal: key === 'cost' }
  })
  return (
    <>
      {recipe.cost_error && <MessageLine error={`⚠ ${t('restoran.maliyet_cost_error')}`} />}
      <div className="wide">
        <Figures small figures={figures} />
      </div>
    </>
  )
}

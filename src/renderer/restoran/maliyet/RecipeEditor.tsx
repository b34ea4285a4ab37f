import { useEffect } from 'react'
import type { CostedRecipe } from '../../../shared/api/restoran'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { AddButton } from '../../kit/AddButton'
import { type Column, DataTable } from '../../kit/DataTable'
import { MessageLine } from '../../kit/MessageLine'
import { useRequest } from '../../kit/useRequest'
import { useVatSettings } from '../../kit/useVatSettings'
import { figureColumn, RecipeName } from './figures'
import { RecipeForm, type RecipeLists, type RecipeStart } from './RecipeForm'
import { useRecordView, ViewHead } from './recordView'

/** A recipe to open, or a menu item to begin one for. */
export type RecipeTarget = { recipeId: number } | { menuItemId: number }

const COLUMNS: Column<CostedRecipe>[] = [
  {
    key: 'name',
    header: 'restoran.maliyet_col_product',
    cell: recipe => <RecipeName recipe={recipe} note={recipe.linked ? undefined : t('restoran.maliyet_own_badge')} />,
    kind: 'grow',
  },
  { key: 'lines', header: 'restoran.maliyet_col_lines', cell: recipe => recipe.line_count, kind: 'number' },
  { ...figureColumn<CostedRecipe>('cost', recipe => recipe), header: 'restoran.maliyet_col_cost' },
]

/** The target counts once, when the view appears. */
export function RecipeEditor({ target }: { target?: RecipeTarget }) {
  const t = useT()
  const requests = api.restoran.maliyet.recipes
  const lists = useRequest(loadLists, [], 'restoran.load_error')
  const vat = useVatSettings()
  const view = useRecordView<RecipeStart>({ kind: 'recipe', reload: lists.reload, remove: requests.delete })
  const { action, form } = view

  const edit = (id: number) => action.run(async () => view.show(await requests.get(id)), 'restoran.load_error')
  const copy = (id: number) =>
    action.run(async () => {
      view.show(await requests.duplicate(id))
      return t('restoran.maliyet_duplicated')
    }, 'restoran.action_error')

  useEffect(() => {
    if (target && 'recipeId' in target) void edit(target.recipeId)
    else if (target) view.show({ menu_item_id: target.menuItemId })
  }, [])

  return (
    <>
      <ViewHead view="recipes">
        {/* Made anew, it takes the focus after a form whose opener has gone with the view of products. */}
        <AddButton
          key={form ? 'open' : 'closed'}
          label={t('restoran.maliyet_add_recipe')}
          onClick={() => view.open({})}
        />
      </ViewHead>
      <MessageLine error={action.error || lists.error || (form ? '' : vat?.error)} message={action.message} />
      {form && lists.data && vat && (
        <RecipeForm
          key={form.key}
          recipe={form.start}
          lists={lists.data}
          vat={vat}
          onSubmit={action.clear}
          onSaved={saved => {
            view.keep(saved)
            action.setMessage(t('restoran.maliyet_saved'))
            lists.reload()
          }}
          onClose={view.close}
        />
      )}
      <DataTable
        height="fill"
        isWhole
        label={t('restoran.maliyet_recipes_title')}
        columns={COLUMNS}
        rows={lists.data?.recipes}
        isLoading={lists.isLoading}
        emptyText={t('restoran.maliyet_recipes_empty')}
        actions={[
          { label: 'common.edit', onClick: ({ id }) => view.leaveForm(() => edit(id)) },
          { label: 'restoran.maliyet_duplicate', onClick: ({ id }) => view.leaveForm(() => copy(id)) },
          { label: 'common.delete', onClick: view.askToDelete, isDanger: true },
        ]}
      />
      {view.dialog}
    </>
  )
}

async function loadLists(): Promise<RecipeLists> {
  const { maliyet, menu } = api.restoran
  const [recipes, ingredients, menuItems] = await Promise.all([
    maliyet.recipes.list(),
    maliyet.ingredients.list(),
    menu.items.list({}),
  ])
  return { recipes, ingredients, menuItems }
}

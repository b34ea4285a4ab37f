import { useMemo, useState } from 'react'
import type { CostedRecipe } from '../../../shared/api/restoran'
import { foldText } from '../../../shared/textFold'
import { api } from '../../api'
import { useT } from '../../i18n'
import { type Column, DataTable } from '../../kit/DataTable'
import { MessageLine } from '../../kit/MessageLine'
import { SearchInput } from '../../kit/SearchInput'
import { useRequest } from '../../kit/useRequest'
import { formatCurrency } from '../../utils/money'
import { DASH, figureColumn, figureKeys, RecipeName } from './figures'
import type { RecipeTarget } from './RecipeEditor'
import { ViewHead } from './recordView'

/** A recipe, or a menu item that has none yet. */
interface ProductRow {
  name: string
  price_kurus: number | null
  recipe?: CostedRecipe
  target: RecipeTarget
}

/** What each dish costs and earns. */
export function CostProductsTable({ onOpen }: { onOpen: (target: RecipeTarget) => void }) {
  const t = useT()
  const products = useRequest(loadProducts, [], 'restoran.load_error')
  const [search, setSearch] = useState('')
  const rows = useMemo(
    () => products.data?.filter(row => foldText(row.name).includes(foldText(search))),
    [products.data, search],
  )
  const hasVat = products.data?.some(row => row.recipe?.vat_applied) ?? false
  const columns = useMemo(() => productColumns(hasVat), [hasVat])
  const open = (row: ProductRow) => onOpen(row.target)
  return (
    <>
      <ViewHead view="products" note={hasVat ? t('restoran.maliyet_net_hint') : undefined}>
        <SearchInput placeholder={t('restoran.prices_search')} value={search} onChange={setSearch} />
      </ViewHead>
      <MessageLine error={products.error} />
      <DataTable
        height="fill"
        isWhole
        label={t('restoran.maliyet_products_title')}
        columns={columns}
        rows={rows}
        filters={search}
        rowId={row => JSON.stringify(row.target)}
        rowState={row => !row.recipe && 'off'}
        isLoading={products.isLoading}
        emptyText={t('restoran.menu_empty')}
        actions={[
          { label: 'common.edit', onClick: open, isHidden: row => !row.recipe },
          { label: 'restoran.maliyet_add_recipe_short', onClick: open, isHidden: row => Boolean(row.recipe) },
        ]}
      />
    </>
  )
}

function productColumns(hasVat: boolean): Column<ProductRow>[] {
  const name: Column<ProductRow> = {
    key: 'name',
    header: 'restoran.maliyet_col_product',
    cell: ({ name, recipe }) => (recipe ? <RecipeName recipe={recipe} /> : name),
    kind: 'grow',
  }
  const priceCell = ({ price_kurus }: ProductRow) => (price_kurus === null ? DASH : formatCurrency(price_kurus))
  const figures = figureKeys({ hasVat }).map(key => ({
    ...figureColumn<ProductRow>(key, row => row.recipe),
    ...(key === 'price' && { cell: priceCell }),
  }))
  return [name, ...figures]
}

async function loadProducts(): Promise<ProductRow[]> {
  const [recipes, items] = await Promise.all([api.restoran.maliyet.recipes.list(), api.restoran.menu.items.list({})])
  const costedItemIds = new Set(recipes.map(recipe => recipe.menu_item_id))
  return [
    ...recipes.map(recipe => ({ ...recipe, recipe, target: { recipeId: recipe.id } })),
    ...items.filter(item => !costedItemIds.has(item.id)).map(item => ({ ...item, target: { menuItemId: item.id } })),
  ]
}

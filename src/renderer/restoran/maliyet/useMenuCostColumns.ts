import { useMemo } from 'react'
import { api } from '../../api'
import type { Column } from '../../kit/DataTable'
import { useRequest } from '../../kit/useRequest'
import { figureColumn } from './figures'

/** Cost and margin of menu items at their stored prices. Prices can be edited without them, so a failure is silent. */
export function useMenuCostColumns(): { columns: Column<{ id: number }>[]; reload: () => void } {
  const { data, error, reload } = useRequest(api.restoran.maliyet.recipes.list, [], 'restoran.load_error')
  const columns = useMemo(() => {
    const recipes = new Map(error ? [] : data?.map(recipe => [recipe.menu_item_id, recipe]))
    return (['cost', 'margin'] as const).map(key => figureColumn<{ id: number }>(key, item => recipes.get(item.id)))
  }, [data, error])
  return { columns, reload }
}

import { useMemo, useState } from 'react'
import type { IngredientListRow, IngredientPrice } from '../../../shared/api/restoran'
import { BP_PER_PERCENT } from '../../../shared/costRules'
import { api } from '../../api'
import { useT } from '../../i18n'
import { AddButton } from '../../kit/AddButton'
import { type Column, DataTable } from '../../kit/DataTable'
import { MessageLine } from '../../kit/MessageLine'
import { useRequest } from '../../kit/useRequest'
import { formatPercent } from '../../utils/parseNumber'
import { DASH, unitPriceText } from './figures'
import { IngredientForm } from './IngredientForm'
import { useRecordView, ViewHead } from './recordView'

/** An ingredient, or under it the row with its price history. */
type Row = IngredientListRow & { history?: IngredientPrice[] }

const COLUMNS: Column<Row>[] = [
  { key: 'name', header: 'restoran.maliyet_field_name', cell: row => row.name, kind: 'grow' },
  {
    key: 'price',
    header: 'restoran.maliyet_col_price',
    cell: row => unitPriceText(row.price_kurus, row.unit),
    kind: 'amount',
  },
  {
    key: 'waste',
    header: 'restoran.maliyet_field_waste',
    cell: row => (row.waste_bp ? formatPercent(row.waste_bp / BP_PER_PERCENT) : DASH),
    kind: 'number',
  },
  {
    key: 'change',
    header: 'restoran.maliyet_col_change',
    cell: row => changeText(row.last_change_pct),
    // A dearer ingredient is money going out.
    tone: ({ last_change_pct }) => (last_change_pct ? (last_change_pct > 0 ? 'out' : 'in') : undefined),
    kind: 'number',
  },
]

export function IngredientsManager() {
  const t = useT()
  const requests = api.restoran.maliyet.ingredients
  const ingredients = useRequest(requests.list, [], 'restoran.load_error')
  const view = useRecordView<Partial<IngredientListRow>>({
    kind: 'ingredient',
    reload: ingredients.reload,
    remove: requests.delete,
  })
  const { action, form } = view
  const [historyId, setHistoryId] = useState<number>()
  const history = useRequest(loadHistory, historyId ? [historyId] : null, 'restoran.load_error')

  const rows = useMemo(
    () =>
      ingredients.data?.flatMap<Row>(row =>
        row.id === history.data?.id ? [row, { ...row, history: history.data.prices }] : row,
      ),
    [ingredients.data, history.data],
  )
  return (
    <>
      <ViewHead view="ingredients">
        <AddButton label={t('restoran.maliyet_add_ingredient')} onClick={() => view.open({})} />
      </ViewHead>
      <MessageLine error={action.error || ingredients.error || history.error} />
      {form && (
        <IngredientForm key={form.key} ingredient={form.start} onSaved={view.closeAndReload} onCancel={view.close} />
      )}
      <DataTable
        height="fill"
        isWhole
        label={t('restoran.maliyet_ingredients_title')}
        columns={COLUMNS}
        rows={rows}
        rowId={row => (row.history ? 'history' : row.id)}
        rowNote={priceHistory}
        isLoading={ingredients.isLoading}
        emptyText={t('restoran.maliyet_ingredients_empty')}
        actions={[
          { label: 'common.edit', onClick: view.open },
          { label: 'restoran.maliyet_history', onClick: ({ id }) => setHistoryId(id === historyId ? undefined : id) },
          { label: 'common.delete', onClick: view.askToDelete, isDanger: true },
        ]}
      />
      {view.dialog}
    </>
  )
}

/** With the id, since an answer stays while that for the next ingredient is on its way. */
async function loadHistory(id: number) {
  return { id, prices: await api.restoran.maliyet.ingredients.history(id) }
}

function priceHistory({ history, unit }: Row) {
  return (
    history && (
      <ul className="cost-history">
        {history.map(price => (
          <li key={price.id}>{`${price.changed_on} — ${unitPriceText(price.price_kurus, unit)}`}</li>
        ))}
      </ul>
    )
  )
}

function changeText(percent: number | null): string {
  if (percent === null) return DASH
  const arrow = percent > 0 ? '▲' : '▼'
  return percent === 0 ? formatPercent(0) : `${arrow} ${formatPercent(Math.abs(percent))}`
}

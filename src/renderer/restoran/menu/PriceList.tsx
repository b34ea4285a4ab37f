import { type FormEvent, useId, useMemo, useState } from 'react'
import type { MenuItemRow, MenuPriceUpdate } from '../../../shared/api/restoran'
import { foldText } from '../../../shared/textFold'
import { api } from '../../api'
import { t, useT } from '../../i18n'
import { type Column, DataTable } from '../../kit/DataTable'
import { MoneyInput } from '../../kit/inputs'
import { MessageLine } from '../../kit/MessageLine'
import { SearchInput } from '../../kit/SearchInput'
import { useAction } from '../../kit/useAction'
import { useRequest } from '../../kit/useRequest'
import { useUnsavedChanges } from '../../kit/useUnsavedChanges'
import { formatCurrencyOrBlank, formatKurus, parseAmountToKurus } from '../../utils/money'
import { useMenuCostColumns } from '../maliyet/useMenuCostColumns'

/** The text in each item's box, by item id. */
type TypedPrices = Readonly<Record<number, string | undefined>>

/** New prices for many items, saved together. */
export function PriceList() {
  const t = useT()
  const formId = useId()
  const items = useRequest(api.restoran.menu.items.list, [{}], 'restoran.load_error')
  const costs = useMenuCostColumns()
  const action = useAction()
  const [search, setSearch] = useState('')
  const [typed, setTyped] = useState<TypedPrices>({})
  useUnsavedChanges(Object.values(typed).some(text => text?.trim()))
  const rows = useMemo(
    () => items.data?.filter(item => foldText(item.name).includes(foldText(search))),
    [items.data, search],
  )

  const save = (event: FormEvent) => {
    event.preventDefault()
    void action.run(async () => {
      const updates = readPriceUpdates(items.data ?? [], typed)
      if (updates.length === 0) return t('restoran.prices_none')
      const { count } = await api.restoran.menu.items.bulkUpdatePrices(updates)
      setTyped({})
      items.reload()
      costs.reload()
      return t('restoran.prices_saved', { count })
    }, 'restoran.action_error')
  }

  const columns: Column<MenuItemRow>[] = [
    { key: 'name', header: 'restoran.col_product', cell: item => item.name, kind: 'grow' },
    {
      key: 'price',
      header: 'restoran.price_current',
      cell: item => formatCurrencyOrBlank(item.price_kurus),
      kind: 'amount',
    },
    ...costs.columns,
    {
      key: 'newPrice',
      header: 'restoran.price_new',
      cell: item => (
        <MoneyInput
          form={formId}
          className="money new-price"
          aria-label={`${t('restoran.price_new')} ${item.name}`}
          placeholder={formatKurus(item.price_kurus)}
          readOnly={action.isBusy}
          value={typed[item.id] ?? ''}
          onChange={text => setTyped({ ...typed, [item.id]: text })}
        />
      ),
      kind: 'number',
    },
  ]

  return (
    <>
      <div>
        <h2>{t('restoran.prices_title')}</h2>
        <p className="hint">{t('restoran.prices_hint')}</p>
      </div>
      <div className="bar">
        <SearchInput placeholder={t('restoran.prices_search')} value={search} onChange={setSearch} />
        <form id={formId} className="push" onSubmit={save}>
          <button type="submit" className="btn primary" disabled={action.isBusy} aria-busy={action.isBusy}>
            {t('restoran.save_prices')}
          </button>
        </form>
      </div>
      <MessageLine error={action.error || items.error} message={action.message} />
      <DataTable
        height="fill"
        isWhole
        label={t('restoran.prices_title')}
        columns={columns}
        rows={rows}
        filters={search}
        isLoading={items.isLoading}
      />
    </>
  )
}

/** Of all items, also those that the search hides. One bad price stops them all. */
function readPriceUpdates(items: readonly MenuItemRow[], typed: TypedPrices): MenuPriceUpdate[] {
  return items.flatMap(({ id, name, price_kurus }) => {
    const text = typed[id]?.trim()
    if (!text) return []
    const kurus = parseAmountToKurus(text)
    if (kurus === null || kurus < 0) throw new Error(t('restoran.prices_invalid', { name }))
    return kurus === price_kurus ? [] : [{ id, price_kurus: kurus }]
  })
}

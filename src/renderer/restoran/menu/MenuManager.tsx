import { useMemo, useState } from 'react'
import type { MenuCategory, MenuItemRow } from '../../../shared/api/restoran'
import { api } from '../../api'
import { useT } from '../../i18n'
import { AddButton } from '../../kit/AddButton'
import { DataTable } from '../../kit/DataTable'
import { useOpener } from '../../kit/focus'
import { MessageLine } from '../../kit/MessageLine'
import { SearchInput } from '../../kit/SearchInput'
import { useAction } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { useLatest } from '../../kit/useLatest'
import { useRequest } from '../../kit/useRequest'
import { useVatSettings } from '../../kit/useVatSettings'
import { findMenuItems } from '../categories'
import { ExcelImportPanel } from '../excel/ExcelImportPanel'
import { CategoryBar } from './CategoryBar'
import { MenuItemForm } from './MenuItemForm'
import { menuColumns } from './menuColumns'
import { QuickNotesEditor } from './QuickNotesEditor'

export function MenuManager() {
  const t = useT()
  const menu = useRequest(loadMenu, [], 'restoran.load_error')
  const vat = useVatSettings()
  const action = useAction(menu.reload)
  const { confirm, leave, dialog } = useConfirm()
  const [filter, setFilter] = useState('all')
  const [search, setSearch] = useState('')
  /** Without an item the form makes a new one. Each opening starts afresh. */
  const [form, setForm] = useState<{ item?: MenuItemRow; opening: number }>()
  const latestForm = useLatest(form)
  const opener = useOpener()

  const { categories = [], items } = menu.data ?? {}
  const rows = useMemo(() => items && findMenuItems(items, { filter, search }), [items, filter, search])

  const openForm = (item?: MenuItemRow) => {
    opener.remember()
    const open = () => {
      action.clear()
      setForm({ item, opening: (form?.opening ?? 0) + 1 })
    }
    if (form) leave(open)
    else open()
  }
  const closeForm = () => {
    // An answer that arrives after its form was left must not close the one that has taken its place.
    if (latestForm.current !== form) return
    opener.giveFocusBack()
    setForm(undefined)
  }

  const columns = menuColumns(categories, vat, {
    isBusy: action.isBusy,
    move: (item, direction) =>
      action.run(() => api.restoran.menu.items.move(item.id, direction, filter), 'restoran.action_error'),
    edit: openForm,
    remove: item =>
      confirm({
        title: t('common.delete'),
        message: t('restoran.menu_delete_item_msg', { name: item.name }),
        confirmText: t('common.delete'),
        onConfirm: () => action.run(() => api.restoran.menu.items.delete(item.id), 'restoran.action_error'),
      }),
  })

  return (
    <>
      <div>
        <h2>{t('restoran.menu_items_title')}</h2>
        <p className="hint">{t('restoran.menu_hint')}</p>
      </div>
      <MessageLine error={action.error || menu.error || vat?.error} message={action.message} />
      <CategoryBar categories={categories} filter={filter} onFilter={setFilter} action={action} />
      <ExcelImportPanel
        workbook="menu"
        onImported={menu.reload}
        start={<SearchInput placeholder={t('restoran.menu_search')} value={search} onChange={setSearch} />}
      >
        <AddButton label={t('restoran.menu_add_item')} onClick={() => openForm()} />
      </ExcelImportPanel>
      {form && vat && (
        <MenuItemForm
          key={form.opening}
          item={form.item}
          categories={categories}
          startCategory={categories.find(category => String(category.id) === filter)}
          vat={vat}
          onSaved={menu.reload}
          onClose={closeForm}
        />
      )}
      <DataTable
        height="fill"
        isWhole
        label={t('restoran.menu_items_title')}
        columns={columns}
        rows={rows}
        filters={[filter, search]}
        rowState={item => !item.is_active && 'off'}
        isLoading={menu.isLoading}
        emptyText={t('restoran.menu_empty')}
      />
      <QuickNotesEditor />
      {dialog}
    </>
  )
}

async function loadMenu(): Promise<{ categories: MenuCategory[]; items: MenuItemRow[] }> {
  const [categories, items] = await Promise.all([api.restoran.menu.categories.list(), api.restoran.menu.items.list({})])
  return { categories, items }
}

import type { Product } from '../../shared/api/stok'
import { api } from '../api'
import { useT } from '../i18n'
import { AddButton } from '../kit/AddButton'
import { DataTable } from '../kit/DataTable'
import { CheckField } from '../kit/fields'
import { Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { SearchInput } from '../kit/SearchInput'
import { useAction } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useDebouncedValue } from '../kit/useDebouncedValue'
import { useRequest } from '../kit/useRequest'
import { useSelection } from '../kit/useSelection'
import { ACTIVE_FILTER_OPTIONS, type ActiveFilter } from '../utils/labels'
import { PRODUCT_COLUMNS } from './productColumns'
import { StokExcelMenu } from './StokExcelMenu'
import { toProductFilters, useStokListFilters } from './useStokListFilters'

interface StokListProps {
  onAdd: () => void
  onSelect: (productId: number) => void
  onEdit: (productId: number) => void
}

export function StokList({ onAdd, onSelect, onEdit }: StokListProps) {
  const t = useT()
  const { filters, change } = useStokListFilters()
  const settledFilters = toProductFilters({ ...filters, search: useDebouncedValue(filters.search) })
  const products = useRequest(api.stok.products.list, [settledFilters], 'stok.load_error')
  const selection = useSelection()
  const action = useAction(products.reload, products)
  const { confirm, dialog } = useConfirm()

  const switchActive = ({ id, is_active }: Product) =>
    action.run(() => api.stok.products.update(id, { is_active: !is_active }), 'stok.action_error')

  const remove = (product: Product) =>
    confirm({
      title: t('stok.delete_title'),
      message: t('stok.delete_confirm'),
      confirmText: t('common.delete'),
      onConfirm: () => action.run(() => api.stok.products.delete(product.id), 'stok.delete_error'),
    })

  const removeSelected = () =>
    confirm({
      title: t('stok.bulk_delete'),
      message: t('stok.bulk_delete_confirm', { count: selection.count }),
      warning: t('common.irreversible_warning'),
      confirmText: t('stok.bulk_delete'),
      onConfirm: () =>
        action.run(() => api.stok.products.bulkDelete([...selection.selected]), 'stok.bulk_delete_error'),
    })

  return (
    <>
      <div className="bar">
        <SearchInput
          placeholder={t('stok.search_placeholder')}
          style={{ '--min': '260px' }}
          value={filters.search}
          onChange={search => change({ search })}
        />
        <Select
          options={ACTIVE_FILTER_OPTIONS}
          aria-label={t('common.status')}
          value={filters.status}
          onChange={status => change({ status: status as ActiveFilter })}
        />
        <CheckField
          label={t('stok.critical_only')}
          value={filters.isCriticalOnly}
          onChange={isCriticalOnly => change({ isCriticalOnly })}
        />
        <div className="push">
          <StokExcelMenu filters={toProductFilters(filters)} action={action} onImported={products.reload} />
          <AddButton label={t('stok.add_title')} onClick={onAdd} />
        </div>
      </div>
      <MessageLine error={action.error || products.error} message={action.message} />
      <DataTable
        height="fill"
        columns={PRODUCT_COLUMNS}
        rows={products.data}
        isLoading={products.isLoading}
        rowState={product => !product.is_active && 'off'}
        filters={settledFilters}
        selection={selection}
        bulkAction={{ onClick: removeSelected }}
        actions={[
          { label: 'common.detail', onClick: product => onSelect(product.id) },
          { label: 'common.edit', onClick: product => onEdit(product.id) },
          { label: 'stok.deactivate_btn', onClick: switchActive, isHidden: product => !product.is_active },
          { label: 'stok.activate_btn', onClick: switchActive, isHidden: product => product.is_active === 1 },
          { label: 'common.delete', onClick: remove, isDanger: true },
        ]}
      />
      {dialog}
    </>
  )
}

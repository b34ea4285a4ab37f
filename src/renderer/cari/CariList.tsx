import type { AccountType, CariAccountWithBalance } from '../../shared/api/cari'
import { api } from '../api'
import { useT } from '../i18n'
import { AddButton } from '../kit/AddButton'
import { DataTable } from '../kit/DataTable'
import { ExcelMenu } from '../kit/ExcelMenu'
import { DateRangeInput, Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { SearchInput } from '../kit/SearchInput'
import { useAction } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useDebouncedValue } from '../kit/useDebouncedValue'
import { useExcelOperations } from '../kit/useExcelOperations'
import type { FilterState } from '../kit/useFilters'
import { useRequest } from '../kit/useRequest'
import { useSelection } from '../kit/useSelection'
import { ACCOUNT_TYPE_OPTIONS, ACTIVE_FILTER_OPTIONS } from '../utils/labels'
import { useAccountColumns } from './accountColumns'
import { type CariFilters, toAccountFilters } from './useCariFilters'

interface CariListProps {
  filterState: FilterState<CariFilters>
  onAdd: () => void
  onSelect: (accountId: number) => void
  onEdit: (accountId: number) => void
}

export function CariList({ filterState, onAdd, onSelect, onEdit }: CariListProps) {
  const t = useT()
  const { filters, change } = filterState
  const settledFilters = toAccountFilters({ ...filters, search: useDebouncedValue(filters.search) })
  const accounts = useRequest(api.cari.list, [settledFilters], 'cari.load_error')
  const columns = useAccountColumns()
  const selection = useSelection()
  const action = useAction(accounts.reload, accounts)
  const { confirm, dialog } = useConfirm()
  const excel = useExcelOperations(action)

  const setActive = (account: CariAccountWithBalance, isActive: boolean) =>
    action.run(() => api.cari.update(account.id, { is_active: isActive }), 'cari.action_error')

  const deactivate = (account: CariAccountWithBalance) =>
    confirm({
      title: t('cari.deactivate_title'),
      message: t('cari.deactivate_confirm'),
      confirmText: t('cari.deactivate_btn'),
      onConfirm: () => setActive(account, false),
    })

  const remove = (account: CariAccountWithBalance) =>
    confirm({
      title: t('cari.delete_title'),
      message: t('cari.delete_confirm'),
      confirmText: t('common.delete'),
      onConfirm: () => action.run(() => api.cari.delete(account.id), 'cari.delete_error'),
    })

  const removeSelected = () =>
    confirm({
      title: t('cari.bulk_delete'),
      message: t('cari.bulk_delete_confirm', { count: selection.count }),
      warning: t('common.irreversible_warning'),
      confirmText: t('cari.bulk_delete'),
      onConfirm: () => action.run(() => api.cari.bulkDelete([...selection.selected]), 'cari.bulk_delete_error'),
    })

  return (
    <>
      <div className="bar">
        <SearchInput
          placeholder={t('cari.search_placeholder')}
          value={filters.search}
          onChange={search => change({ search })}
        />
        <Select
          options={ACCOUNT_TYPE_OPTIONS}
          emptyLabel={t('cari.all_types')}
          aria-label={t('common.type')}
          value={filters.accountType}
          onChange={type => change({ accountType: type as AccountType | '' })}
        />
        <Select
          options={ACTIVE_FILTER_OPTIONS}
          aria-label={t('common.status')}
          value={filters.status}
          onChange={status => change({ status: status as CariFilters['status'] })}
        />
        <DateRangeInput
          from={filters.from}
          to={filters.to}
          onChange={(from, to) => change({ from, to })}
          fromLabel={`${t('cari.register_date')}: ${t('cari.start_date_aria')}`}
          toLabel={`${t('cari.register_date')}: ${t('cari.end_date_aria')}`}
        />
        <div className="push">
          <ExcelMenu
            isBusy={excel.loading}
            items={[
              excel.templateItem(api.cari.downloadTemplate),
              excel.importItem(api.cari, accounts.reload),
              excel.exportItem(() => api.cari.exportList(toAccountFilters(filters))),
              excel.folderItem,
            ]}
          />
          <AddButton label={t('cari.add_title')} onClick={onAdd} />
        </div>
      </div>
      <MessageLine error={action.error || accounts.error} message={action.message} />
      <DataTable
        height="fill"
        columns={columns}
        rows={accounts.data}
        isLoading={accounts.isLoading}
        rowState={account => !account.is_active && 'off'}
        startSort={{ column: 'registered', direction: 'descending' }}
        filters={settledFilters}
        selection={selection}
        bulkAction={{ onClick: removeSelected }}
        actions={[
          { label: 'common.detail', onClick: account => onSelect(account.id) },
          { label: 'common.edit', onClick: account => onEdit(account.id) },
          { label: 'cari.deactivate_btn', onClick: deactivate, isHidden: account => !account.is_active },
          {
            label: 'cari.activate_btn',
            onClick: account => setActive(account, true),
            isHidden: account => account.is_active === 1,
          },
          { label: 'common.delete', onClick: remove, isDanger: true },
        ]}
      />
      {dialog}
      {excel.dialog}
    </>
  )
}

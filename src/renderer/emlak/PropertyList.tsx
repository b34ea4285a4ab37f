import type { Property, PropertyFilters } from '../../shared/api/emlak'
import { api } from '../api'
import { useT } from '../i18n'
import { AddButton } from '../kit/AddButton'
import { DataTable } from '../kit/DataTable'
import { ExcelMenu } from '../kit/ExcelMenu'
import { Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { SearchInput } from '../kit/SearchInput'
import { useAction } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useDebouncedValue } from '../kit/useDebouncedValue'
import { useExcelOperations } from '../kit/useExcelOperations'
import { useFilters } from '../kit/useFilters'
import { useRequest } from '../kit/useRequest'
import { useSelection } from '../kit/useSelection'
import { optionList } from '../utils/labels'
import { DEAL_STATUS_OPTIONS, LISTING_TYPE_OPTIONS, PROPERTY_TYPE_OPTIONS } from './emlakLabels'
import { PROPERTY_COLUMNS } from './propertyColumns'

interface PropertyListProps {
  onAdd: () => void
  onSelect: (propertyId: number) => void
  onEdit: (propertyId: number) => void
}

const NO_FILTERS = { search: '', property_type: '', status: '', transaction_status: '', shared: '' }

const SELECTS = [
  ['property_type', 'emlak.field_property_type', 'emlak.filter_all_types', PROPERTY_TYPE_OPTIONS],
  ['status', 'emlak.field_listing_type', 'emlak.filter_all_listings', LISTING_TYPE_OPTIONS],
  ['transaction_status', 'emlak.field_transaction_status', 'emlak.filter_all_statuses', DEAL_STATUS_OPTIONS],
  ['shared', 'emlak.field_shared', 'emlak.filter_all_portfolio', optionList([['only', 'emlak.filter_shared_only']])],
] as const

export function PropertyList({ onAdd, onSelect, onEdit }: PropertyListProps) {
  const t = useT()
  const { filters: shown, change } = useFilters(NO_FILTERS)
  const filters = filtersInUse({ ...shown, search: useDebouncedValue(shown.search) })
  const properties = useRequest(api.emlak.properties.list, [filters], 'emlak.load_error')
  const action = useAction(properties.reload, properties)
  const excel = useExcelOperations(action, { exportCreated: 'emlak.export_success', exportError: 'emlak.export_error' })
  const selection = useSelection()
  const { confirm, dialog } = useConfirm()

  const remove = ({ id, title }: Property) =>
    confirm({
      title: t('emlak.delete_title'),
      message: t('emlak.delete_message', { title }),
      removes: { removal: 'property', ids: [id] },
      confirmText: t('common.delete'),
      onConfirm: () => action.run(() => api.emlak.properties.delete(id), 'emlak.delete_error'),
    })

  const removeSelected = () =>
    confirm({
      title: t('emlak.bulk_delete_title'),
      message: t('emlak.bulk_delete_message', { count: selection.count }),
      warning: t('common.irreversible_warning'),
      removes: { removal: 'property', ids: [...selection.selected] },
      confirmText: t('common.bulk_delete'),
      onConfirm: () =>
        action.run(() => api.emlak.properties.bulkDelete([...selection.selected]), 'emlak.bulk_delete_error'),
    })

  return (
    <>
      <div className="bar">
        <SearchInput
          placeholder={t('emlak.search_placeholder')}
          value={shown.search}
          onChange={search => change({ search })}
        />
        {SELECTS.map(([name, label, emptyLabel, options]) => (
          <Select
            key={name}
            options={options}
            emptyLabel={t(emptyLabel)}
            aria-label={t(label)}
            value={shown[name]}
            onChange={value => change({ [name]: value })}
          />
        ))}
        <div className="push">
          <ExcelMenu
            isBusy={excel.loading}
            items={[
              excel.templateItem(api.emlak.imports.properties.downloadTemplate),
              excel.importItem(api.emlak.imports.properties, properties.reload),
              excel.exportItem(() => api.rapor.exportExcel('emlakReport', filters)),
              excel.folderItem,
            ]}
          />
          <AddButton label={t('emlak.btn_add')} onClick={onAdd} />
        </div>
      </div>
      <MessageLine error={action.error || properties.error} message={action.message} />
      <DataTable
        height="fill"
        columns={PROPERTY_COLUMNS}
        rows={properties.data}
        isLoading={properties.isLoading}
        filters={filters}
        selection={selection}
        bulkAction={{ onClick: removeSelected }}
        emptyText={t('emlak.no_records')}
        actions={[
          { label: 'common.detail', onClick: property => onSelect(property.id) },
          { label: 'common.edit', onClick: property => onEdit(property.id) },
          { label: 'common.delete', onClick: remove, isDanger: true },
        ]}
      />
      {excel.dialog}
      {dialog}
    </>
  )
}

function filtersInUse({ search, shared, ...choices }: typeof NO_FILTERS): PropertyFilters {
  const filters = { ...choices, search: search.trim(), shared: shared !== '' }
  return Object.fromEntries(Object.entries(filters).filter(([, value]) => value))
}

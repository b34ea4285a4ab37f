import { type ReactNode, useState } from 'react'
import type { Removal } from '../../../shared/api/removal'
import { type TextKey, useT } from '../../i18n'
import { AddButton } from '../../kit/AddButton'
import { type Column, DataTable } from '../../kit/DataTable'
import { MessageLine } from '../../kit/MessageLine'
import { SearchInput } from '../../kit/SearchInput'
import { useAction } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { useDebouncedValue } from '../../kit/useDebouncedValue'
import type { RecordViews } from '../../kit/useRecordViews'
import { useRequest } from '../../kit/useRequest'
import { useSelection } from '../../kit/useSelection'

/** What the keys of a kind's texts begin with. */
export type TextPrefix = 'tur' | 'otel' | 'arac' | 'sigorta' | 'vize'

export const REMOVAL_BY_PREFIX: Record<TextPrefix, Removal> = {
  tur: 'tour',
  otel: 'hotel',
  arac: 'vehicle',
  sigorta: 'insurance',
  vize: 'visa',
}

interface RecordListProps<Row, Filters> {
  prefix: TextPrefix
  addLabel: TextKey
  loadError: TextKey
  requests: {
    list: (filters: Filters) => Promise<Row[]>
    delete: (id: number) => Promise<unknown>
    bulkDelete: (ids: number[]) => Promise<unknown>
  }
  /** Besides the search. */
  filters: Filters
  columns: readonly Column<Row>[]
  nameOf: (row: Row) => string
  isWhole?: boolean
  views: RecordViews
  /** Controls that stand beside the search. */
  children?: ReactNode
}

/** The list of tours and of every service: search, the way to form and detail, single and bulk delete. */
export function RecordList<Row extends { id: number }, Filters>(props: RecordListProps<Row, Filters>) {
  const { prefix, requests, views } = props
  const t = useT()
  const [search, setSearch] = useState('')
  const filters = { ...props.filters, search: useDebouncedValue(search.trim()) || undefined }
  const records = useRequest(requests.list, [filters], props.loadError)
  const action = useAction(records.reload, records)
  const selection = useSelection()
  const { confirm, dialog } = useConfirm()

  const remove = (row: Row) =>
    confirm({
      title: t(`turizm.${prefix}_delete_title`),
      message: t(`turizm.${prefix}_delete_message`, { name: props.nameOf(row) }),
      removes: { removal: REMOVAL_BY_PREFIX[prefix], ids: [row.id] },
      confirmText: t('common.delete'),
      onConfirm: () => action.run(() => requests.delete(row.id), `turizm.${prefix}_delete_error`),
    })

  const removeSelected = () =>
    confirm({
      title: t('common.bulk_delete'),
      message: t(`turizm.${prefix}_bulk_delete_message`, { count: selection.count }),
      warning: t('common.irreversible_warning'),
      removes: { removal: REMOVAL_BY_PREFIX[prefix], ids: [...selection.selected] },
      confirmText: t('common.bulk_delete'),
      onConfirm: () =>
        action.run(() => requests.bulkDelete([...selection.selected]), `turizm.${prefix}_bulk_delete_error`),
    })

  return (
    <>
      <div className="bar">
        <SearchInput
          style={{ '--min': '260px' }}
          placeholder={t(`turizm.${prefix}_list_search`)}
          value={search}
          onChange={setSearch}
        />
        {props.children}
        <div className="push">
          <AddButton label={t(props.addLabel)} onClick={() => views.showForm()} />
        </div>
      </div>
      <MessageLine error={action.error || records.error} />
      <DataTable
        height="fill"
        isWhole={props.isWhole}
        columns={props.columns}
        rows={records.data}
        isLoading={records.isLoading}
        filters={filters}
        selection={selection}
        bulkAction={{ onClick: removeSelected }}
        actions={[
          { label: 'common.detail', onClick: row => views.showDetail(row.id) },
          { label: 'common.edit', onClick: row => views.showForm(row.id) },
          { label: 'common.delete', onClick: remove, isDanger: true },
        ]}
      />
      {dialog}
    </>
  )
}

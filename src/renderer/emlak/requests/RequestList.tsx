/*
 * Lists customer requests with search, filters and row actions, and switches to the form when one
 * is added or edited. The outer component holds the state that has to survive that switch, while
 * the table component reads the data and is unmounted as long as the form is open. The request
 * being linked is read separately from the list, and a chosen property is passed up to the parent,
 * which carries out the link. Status changes and deletions share one path that first closes a link
 * panel open for the same row.
 */
import { useMemo, useState } from 'react'
import type { CustomerRequest, RequestFilters, RequestStatus } from '../../../shared/api/emlak'
import { REQUEST_STATUS_KEYS } from '../../../shared/labels'
import { api } from '../../api'
import { type TextKey, useT } from '../../i18n'
import { AddButton } from '../../kit/AddButton'
import { DataTable } from '../../kit/DataTable'
import { ExcelMenu } from '../../kit/ExcelMenu'
import { Select } from '../../kit/inputs'
import { MessageLine } from '../../kit/MessageLine'
import { SearchInput } from '../../kit/SearchInput'
import { useAction } from '../../kit/useAction'
import { useConfirm } from '../../kit/useConfirm'
import { useDebouncedValue } from '../../kit/useDebouncedValue'
import { useExcelOperations } from '../../kit/useExcelOperations'
import { type FilterState, useFilters } from '../../kit/useFilters'
import { useRequest } from '../../kit/useRequest'
import { optionList } from '../../utils/labels'
import { LISTING_TYPE_OPTIONS } from '../emlakLabels'
import { LinkPanel } from './LinkPanel'
import { RequestForm } from './RequestForm'
import { requestColumns } from './requestColumns'

interface RequestListProps {
  onLinkProperty: (request: CustomerRequest, propertyId: number) => void
  onOpenProperty: (propertyId: number) => void
}

interface RequestTableProps extends RequestListProps {
  filterState: FilterState<Required<RequestFilters>>
  /** The request for which a property is being chosen. */
  linkingId: number | null
  onLinking: (requestId: number | null) => void
  /** Null for a new request. */
  onEdit: (requestId: number | null) => void
}

const STATUS_OPTIONS = optionList(Object.entries(REQUEST_STATUS_KEYS))

/** What customers look for. The filters and an open choice of property outlast a visit to the form. */
export function RequestList(props: RequestListProps) {
  // Held here and not in RequestTable, which loses its own state whenever the form takes its
  // place. The list starts with active requests only.
  const filterState = useFilters({ search: '', request_type: '', status: 'aktif' })
  const [linkingId, setLinkingId] = useState<number | null>(null)
  // Wrapped in an object because there are three cases: null shows the table, { id: null } a form
  // for a new request, and { id: 3 } the form for request 3.
  const [edited, setEdited] = useState<{ id: number | null } | null>(null)
  if (edited) return <RequestForm id={edited.id} onDone={() => setEdited(null)} />
  return (
    <RequestTable
      {...props}
      filterState={filterState}
      linkingId={linkingId}
      onLinking={setLinkingId}
      onEdit={id => setEdited({ id })}
    />
  )
}

function RequestTable(props: RequestTableProps) {
  const { filterState, linkingId, onLinking, onEdit, onLinkProperty, onOpenProperty } = props
  const { filters: shown, change } = filterState
  const t = useT()
  // Only the search waits for a pause in typing; the two selects take effect at once. The input
  // itself shows the undelayed text, so typing stays fluent, and " ali " is sent as "ali".
  const filters = { ...shown, search: useDebouncedValue(shown.search).trim() }
  const requests = useRequest(api.emlak.requests.list, [filters], 'emlak.req_load_error')
  const action = useAction(requests.reload, requests)
  const excel = useExcelOperations(action)
  const { confirm, dialog } = useConfirm()
  // Keeps the same column array until the callback changes, which works only if the parent passes
  // a stable onOpenProperty.
  const columns = useMemo(() => requestColumns(onOpenProperty), [onOpenProperty])
  // Read by itself, so that it follows an edit and stays whatever the filters hide.
  const linked = useRequest(api.emlak.requests.get, linkingId ? [linkingId] : null, 'emlak.req_load_error')
  // The id must match, so a record read for an earlier choice is not offered under the new one. A
  // request that is no longer active gives null as well, which hides the panel even though
  // linkingId is still set.
  const linking = linked.data?.id === linkingId && isOpen(linked.data) ? linked.data : null

  // Closes the panel before the work starts, since the request may be given up or gone afterwards.
  // It stays closed if the work fails. Other rows leave an open panel untouched.
  const changeRow = (id: number, work: () => Promise<unknown>, failureText: TextKey) => {
    if (id === linkingId) onLinking(null)
    return action.run(work, failureText)
  }

  // Takes the status first and returns the row handler, so one function serves both giving up and
  // reopening. Only the status is sent; a note is written through the form.
  const setStatus =
    (status: RequestStatus) =>
    ({ id }: CustomerRequest) =>
      changeRow(id, () => api.emlak.requests.update(id, { status }), 'common.save_error')

  const remove = ({ id, customer_name: name }: CustomerRequest) =>
    confirm({
      title: t('emlak.req_delete_title'),
      message: t('emlak.req_delete_message', { name }),
      confirmText: t('common.delete'),
      // The deletion is started from the dialog's confirmation, so pressing the row action alone
      // removes nothing.
      onConfirm: () => changeRow(id, () => api.emlak.requests.delete(id), 'emlak.req_delete_error'),
    })

  return (
    <>
      <div className="bar">
        <SearchInput
          placeholder={t('emlak.req_search_placeholder')}
          value={shown.search}
          onChange={search => change({ search })}
        />
        <Select
          options={LISTING_TYPE_OPTIONS}
          emptyLabel={t('emlak.req_filter_all_listings')}
          aria-label={t('emlak.req_field_type')}
          value={shown.request_type}
          onChange={type => change({ request_type: type })}
        />
        <Select
          options={STATUS_OPTIONS}
          emptyLabel={t('emlak.req_filter_all_statuses')}
          aria-label={t('common.status')}
          value={shown.status}
          onChange={status => change({ status })}
        />
        <div className="push">
          <ExcelMenu
            isBusy={excel.loading}
            items={[
              excel.templateItem(api.emlak.imports.requests.downloadTemplate),
              excel.importItem(api.emlak.imports.requests, requests.reload),
            ]}
          />
          <AddButton label={t('emlak.req_btn_add')} onClick={() => onEdit(null)} />
        </div>
      </div>
      <MessageLine error={action.error || requests.error || linked.error} message={action.message} />
      {linking && (
        <LinkPanel
          key={linking.id}
          request={linking}
          onChoose={propertyId => onLinkProperty(linking, propertyId)}
          onCancel={() => onLinking(null)}
        />
      )}
      <DataTable
        isWhole
        height="fill"
        columns={columns}
        rows={requests.data}
        isLoading={requests.isLoading}
        filters={filters}
        emptyText={t('emlak.req_no_records')}
        actions={[
          { label: 'emlak.req_btn_link', onClick: request => onLinking(request.id), isHidden: isClosed },
          { label: 'emlak.req_btn_giveup', onClick: setStatus('vazgecti'), isHidden: isClosed },
          { label: 'emlak.req_btn_reopen', onClick: setStatus('aktif'), isHidden: isOpen },
          { label: 'common.edit', onClick: request => onEdit(request.id) },
          { label: 'common.delete', onClick: remove, isDanger: true },
        ]}
      />
      {excel.dialog}
      {dialog}
    </>
  )
}

/**
 * The one test that decides which row actions appear: linking and giving up need an active
 * request, reopening needs any other.
 */
function isOpen(request: CustomerRequest): boolean {
  return request.status === 'aktif'
}

/**
 * Covers fulfilled requests as well as given-up ones.
 */
function isClosed(request: CustomerRequest): boolean {
  return !isOpen(request)
}

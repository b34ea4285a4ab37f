import { useMemo } from 'react'
import { type DocumentListRow, documentDate, documentNo, type PaymentType } from '../../shared/api/trade'
import { useT } from '../i18n'
import { AddButton } from '../kit/AddButton'
import { type Column, DataTable } from '../kit/DataTable'
import { ExcelMenu } from '../kit/ExcelMenu'
import { DateRangeInput, Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { SearchInput } from '../kit/SearchInput'
import { CancelledBadge } from '../kit/StatusBadge'
import { useAction } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useDebouncedValue } from '../kit/useDebouncedValue'
import { useExcelOperations } from '../kit/useExcelOperations'
import { useFilters } from '../kit/useFilters'
import { usePagedList } from '../kit/usePagedList'
import { useSelection } from '../kit/useSelection'
import { formatDate } from '../utils/dates'
import { optionList } from '../utils/labels'
import { formatCurrency } from '../utils/money'
import type { OrderKind } from './kinds'
import { ORDER_PAYMENT_OPTIONS, PaymentBadge, summarizeProductNames } from './orderLabels'

interface OrderListProps {
  kind: OrderKind
  onAdd: () => void
  onOpen: (order: DocumentListRow) => void
  onEdit: (order: DocumentListRow) => void
}

const START_FILTERS = { search: '', payment_type: '' as PaymentType | '', status: 'active', date_from: '', date_to: '' }
const STATUS_OPTIONS = optionList([
  ['active', 'common.active'],
  ['cancelled', 'common.cancelled'],
  ['all', 'common.all'],
])

export function OrderList({ kind, onAdd, onOpen, onEdit }: OrderListProps) {
  const t = useT()
  const { name, requests } = kind
  const { filters, change } = useFilters(START_FILTERS)
  const search = filters.search.trim()
  const orders = usePagedList(requests.list, { ...filters, search: useDebouncedValue(search) }, `${name}.load_error`)
  const columns = useMemo(() => orderColumns(kind), [kind])
  const selection = useSelection()
  const action = useAction(() => {
    selection.clear()
    orders.reload()
  }, orders)
  const { confirm, dialog } = useConfirm()
  const excel = useExcelOperations(action, { exportError: `${name}.export_error` })

  const cancel = (order: DocumentListRow) =>
    confirm({
      title: t('common.cancel_title'),
      message: t(`${name}.cancel_confirm`),
      warning: isFromTab(order) ? t('satis.restoran_cancel_warning') : undefined,
      confirmText: t('common.cancel_action'),
      onConfirm: () =>
        action.run(() => requests.cancel(order.id).then(() => t('common.record_cancelled')), `${name}.cancel_error`),
    })

  const cancelSelected = () =>
    confirm({
      title: t('common.bulk_cancel_title'),
      message: t('common.bulk_cancel_message', { count: selection.count, label: t(`${name}.record_label`) }),
      warning: t('common.irreversible_warning'),
      confirmText: t('common.bulk_cancel_btn'),
      onConfirm: () => action.run(() => requests.bulkCancel([...selection.selected]), `${name}.bulk_cancel_error`),
    })

  return (
    <>
      <div className="bar">
        <SearchInput
          style={{ '--min': '280px' }}
          placeholder={t(`${name}.search_placeholder`)}
          value={filters.search}
          onChange={search => change({ search })}
        />
        <Select
          style={{ '--min': '162px' }}
          options={ORDER_PAYMENT_OPTIONS}
          emptyLabel={t(`${name}.all_payment_types`)}
          aria-label={t('kasa.payment_type')}
          value={filters.payment_type}
          onChange={(payment_type: PaymentType | '') => change({ payment_type })}
        />
        <Select
          options={STATUS_OPTIONS}
          aria-label={t('common.status')}
          value={filters.status}
          onChange={status => change({ status })}
        />
        <DateRangeInput
          from={filters.date_from}
          to={filters.date_to}
          onChange={(date_from, date_to) => change({ date_from, date_to })}
          fromLabel={t('common.start_date')}
          toLabel={t('common.end_date')}
        />
        <div className="push">
          <ExcelMenu
            isBusy={excel.loading}
            items={[excel.exportItem(() => requests.exportList({ ...filters, search })), excel.folderItem]}
          />
          <AddButton label={t(`${name}.add_title`)} onClick={onAdd} />
        </div>
      </div>
      <MessageLine error={action.error || orders.error} message={action.message} />
      <DataTable
        height="fill"
        columns={columns}
        rows={orders.rows}
        paging={orders.paging}
        isLoading={orders.isLoading}
        rowState={order => isCancelled(order) && 'cancelled'}
        onOpen={onOpen}
        selection={selection}
        bulkAction={{ label: t(`${name}.bulk_cancel`), onClick: cancelSelected }}
        actions={[
          { label: 'common.detail', onClick: onOpen },
          {
            label: 'common.edit',
            onClick: onEdit,
            isHidden: isCancelled,
            isDisabled: isFromTab,
            title: order => (isFromTab(order) ? t('satis.restoran_edit_disabled_hint') : undefined),
          },
          { label: 'common.cancel_action', onClick: cancel, isHidden: isCancelled, isDanger: true },
        ]}
      />
      {dialog}
    </>
  )
}

const isCancelled = (order: DocumentListRow) => order.is_cancelled === 1
const isFromTab = (order: DocumentListRow) => 'from_tab' in order && order.from_tab === 1

function orderColumns({ name }: OrderKind): Column<DocumentListRow>[] {
  return [
    {
      key: 'number',
      header: 'common.invoice_no',
      cell: documentNo,
      below: { key: 'date', header: 'common.date', cell: row => formatDate(documentDate(row)), sortBy: documentDate },
    },
    {
      key: 'products',
      header: `${name}.products_title`,
      cell: row => summarizeProductNames(row.product_names),
      kind: 'grow',
      below: { key: 'account', header: 'menu.accounts', cell: row => row.cari_account_name, kind: 'grow' },
    },
    {
      key: 'payment',
      header: 'kasa.payment_type',
      cell: row => <PaymentBadge type={row.payment_type} />,
      below: { key: 'status', header: 'common.status', cell: row => <CancelledBadge isCancelled={isCancelled(row)} /> },
    },
    {
      key: 'total',
      header: 'common.total',
      cell: row => formatCurrency(row.total_kurus),
      kind: 'amount',
      isOverActions: true,
    },
  ]
}

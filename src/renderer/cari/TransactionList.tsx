import type { CariTransaction, CariTransactionFilters } from '../../shared/api/cari'
import { api } from '../api'
import { useT } from '../i18n'
import { Block } from '../kit/Block'
import { type Column, DataTable } from '../kit/DataTable'
import { DateRangeInput, Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { CancelledBadge } from '../kit/StatusBadge'
import type { ActionState } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useFilters } from '../kit/useFilters'
import { useRequest } from '../kit/useRequest'
import { dateBounds } from '../utils/dateRangePresets'
import { formatDate } from '../utils/dates'
import { CARI_TRANSACTION_TYPE_LABELS, optionList } from '../utils/labels'
import { formatCurrency } from '../utils/money'

const COLUMNS: Column<CariTransaction>[] = [
  {
    key: 'date',
    header: 'common.date',
    cell: movement => formatDate(movement.transaction_date),
    sortBy: movement => movement.transaction_date,
  },
  {
    key: 'type',
    header: 'cari.transaction_type',
    cell: ({ transaction_type }) => CARI_TRANSACTION_TYPE_LABELS[transaction_type] ?? transaction_type,
  },
  { key: 'amount', header: 'common.amount', kind: 'amount', cell: movement => formatCurrency(movement.amount_kurus) },
  { key: 'due', header: 'common.due_date', cell: movement => formatDate(movement.due_date) },
  { key: 'description', header: 'common.description', kind: 'grow', cell: movement => movement.description },
  {
    key: 'status',
    header: 'common.status',
    cell: movement => <CancelledBadge isCancelled={movement.is_cancelled === 1} />,
  },
]

type Status = 'active' | 'cancelled' | 'all'

const STATUS_OPTIONS = optionList<Status>([
  ['active', 'cari.filter_active'],
  ['cancelled', 'cari.filter_cancelled'],
  ['all', 'cari.filter_all'],
])

const START_FILTERS = { from: '', to: '', status: 'active' as Status }

interface TransactionListProps {
  accountId: number
  /** Grows with every change of the account's movements. */
  changeCount: number
  /** Runs the cancels. */
  action: ActionState
}

/** Every movement of an account, however many there are. */
export function TransactionList({ accountId, changeCount, action }: TransactionListProps) {
  const t = useT()
  const { filters, change, reset } = useFilters(START_FILTERS)
  const { from, to, status } = filters
  const asked = { status, ...dateBounds(from, to) }
  const movements = useRequest(listTransactions, [accountId, asked, changeCount], 'cari.detail_load_error')
  const { confirm, dialog } = useConfirm()

  const cancel = (movement: CariTransaction) =>
    confirm({
      title: t('cari.transaction_cancel_title'),
      message: t('cari.transaction_cancel_confirm'),
      confirmText: t('common.cancel_action'),
      onConfirm: () =>
        action.run(async () => {
          await api.cari.cancelTransaction(movement.id)
          return t('cari.transaction_cancelled')
        }, 'cari.transaction_cancel_error'),
    })

  return (
    <Block title={t('cari.transactions_title')}>
      <div className="bar">
        <DateRangeInput
          from={from}
          to={to}
          onChange={(from, to) => change({ from, to })}
          fromLabel={t('cari.filter_start')}
          toLabel={t('cari.filter_end')}
        />
        <Select
          options={STATUS_OPTIONS}
          aria-label={t('common.status')}
          value={status}
          onChange={status => change({ status: status as Status })}
        />
        {(from || to || status !== 'active') && (
          <button type="button" className="btn quiet" onClick={reset}>
            {t('cari.filter_clear')}
          </button>
        )}
      </div>
      <MessageLine error={action.error || movements.error} message={action.message} />
      <DataTable
        isWhole
        height="fill"
        columns={COLUMNS}
        rows={movements.data}
        filters={filters}
        isLoading={movements.isLoading}
        rowState={movement => movement.is_cancelled === 1 && 'cancelled'}
        startSort={{ column: 'date', direction: 'descending' }}
        emptyText={t('cari.no_transactions')}
        label={t('cari.transactions_title')}
        actions={[
          {
            label: 'common.cancel_action',
            onClick: cancel,
            isHidden: movement => movement.is_cancelled === 1,
            isDanger: true,
          },
        ]}
      />
      {dialog}
    </Block>
  )
}

/** The count isn't sent: a new one asks again. */
function listTransactions(accountId: number, filters: CariTransactionFilters, _changeCount: number) {
  return api.cari.listTransactions(accountId, filters)
}

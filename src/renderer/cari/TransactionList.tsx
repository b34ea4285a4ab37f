import type { CariTransaction, CariTransactionFilters } from '../../shared/api/cari'
import { api } from '../api'
import { useT } from '../i18n'
import { Block } from '../kit/Block'
import { DataTable } from '../kit/DataTable'
import { DateRangeInput, Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import type { ActionState } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useFilters } from '../kit/useFilters'
import { useRequest } from '../kit/useRequest'
import { dateBounds } from '../utils/dateRangePresets'
import { optionList } from '../utils/labels'
import { useTransactionColumns } from './transactionColumns'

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
  const columns = useTransactionColumns()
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
        columns={columns}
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
            // The opening balance is changed in the account's form.
            isHidden: movement => movement.is_cancelled === 1 || movement.transaction_type === 'opening',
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

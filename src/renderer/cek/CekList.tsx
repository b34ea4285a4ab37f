import type { Check, CheckFilters, CheckStatus, CheckType } from '../../shared/api/cek'
import type { Removal } from '../../shared/api/removal'
import { sumOf } from '../../shared/arithmetic'
import { api } from '../api'
import { useT } from '../i18n'
import { AddButton } from '../kit/AddButton'
import { DataTable } from '../kit/DataTable'
import { Select } from '../kit/inputs'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { useConfirm } from '../kit/useConfirm'
import { useFilters } from '../kit/useFilters'
import { useRequest } from '../kit/useRequest'
import { formatCurrency } from '../utils/money'
import { CHECK_COLUMNS } from './checkColumns'
import { CHECK_STATUS_LABELS, CHECK_STATUS_OPTIONS, CHECK_TYPE_OPTIONS } from './checkLabels'

interface CekListProps {
  onAdd: () => void
  onEdit: (checkId: number) => void
}

export function CekList({ onAdd, onEdit }: CekListProps) {
  const t = useT()
  const { filters, change } = useFilters<CheckFilters>({ check_type: '', status: 'pending' })
  const checks = useRequest(api.cek.list, [filters], 'cek.load_error')
  const action = useAction(checks.reload, checks)
  const { confirm, dialog } = useConfirm()
  const pendingKurus = filters.status === 'pending' ? sumOfPending(checks.data ?? []) : 0

  const changeStatus = (check: Check, status: CheckStatus) =>
    confirm({
      title: t('cek.update_status'),
      message: t('cek.update_status_confirm', { label: CHECK_STATUS_LABELS[status]! }),
      warning: leavesOrderUnpaid(check, status) ? t('cek.cancel_order_warning') : undefined,
      removes: REMOVAL_BY_STATUS[status] && { removal: REMOVAL_BY_STATUS[status], ids: [check.id] },
      confirmText: t('common.yes'),
      onConfirm: () => action.run(() => api.cek.updateStatus(check.id, status), 'cek.update_status_error'),
    })

  const remove = (check: Check) =>
    confirm({
      title: t('cek.delete_title'),
      message: t('cek.delete_confirm', { amount: formatCurrency(check.amount_kurus) }),
      warning: isOfOrder(check) ? t('cek.delete_order_warning') : undefined,
      removes: { removal: 'check', ids: [check.id] },
      confirmText: t('common.yes_delete'),
      onConfirm: () => action.run(() => api.cek.delete(check.id), 'cek.delete_error'),
    })

  return (
    <>
      <div className="bar">
        <Select
          options={CHECK_TYPE_OPTIONS}
          emptyLabel={t('cek.all_types')}
          aria-label={t('cek.check_type')}
          value={filters.check_type ?? ''}
          onChange={type => change({ check_type: type as CheckType | '' })}
        />
        <Select
          options={CHECK_STATUS_OPTIONS}
          emptyLabel={t('cek.all_statuses')}
          aria-label={t('common.status')}
          value={filters.status ?? ''}
          onChange={status => change({ status: status as CheckStatus | '' })}
        />
        <button type="button" className="btn" onClick={checks.reload}>
          {t('common.refresh')}
        </button>
        {pendingKurus > 0 && (
          <p>
            {t('cek.pending_total')} <b>{formatCurrency(pendingKurus)}</b>
          </p>
        )}
        <div className="push">
          <AddButton label={t('cek.add_new')} onClick={onAdd} />
        </div>
      </div>
      <MessageLine error={action.error || checks.error} />
      <DataTable
        height="fill"
        columns={CHECK_COLUMNS}
        rows={checks.data}
        isLoading={checks.isLoading}
        filters={filters}
        actions={[
          { label: 'common.edit', onClick: check => onEdit(check.id) },
          { label: 'cek.collect', onClick: check => changeStatus(check, 'cleared'), isHidden: isSettled },
          { label: 'cek.bounced_btn', onClick: check => changeStatus(check, 'bounced'), isHidden: isSettled },
          {
            label: 'common.cancel',
            onClick: check => changeStatus(check, 'cancelled'),
            isHidden: isSettled,
            isDanger: true,
          },
          // A pending cheque is cancelled first.
          { label: 'common.delete', onClick: remove, isHidden: isPending, isDanger: true },
        ]}
      />
      {dialog}
    </>
  )
}

const REMOVAL_BY_STATUS: { readonly [status in CheckStatus]?: Removal } = {
  cancelled: 'checkCancelled',
  bounced: 'checkBounced',
}

const isPending = (check: Check) => check.status === 'pending'
const isSettled = (check: Check) => !isPending(check)

/** The rows may still be those of the filter before. */
function sumOfPending(checks: readonly Check[]): number {
  return sumOf(checks.filter(isPending), check => check.amount_kurus)
}

/** Only a bounced cheque of a known customer comes back as a debt. */
function leavesOrderUnpaid(check: Check, status: CheckStatus): boolean {
  const becomesDebt = status === 'bounced' && check.check_type === 'received' && check.cari_account_id !== null
  return isOfOrder(check) && status !== 'cleared' && !becomesDebt
}

function isOfOrder({ related_sale_id, related_purchase_id }: Check): boolean {
  return Boolean(related_sale_id || related_purchase_id)
}
